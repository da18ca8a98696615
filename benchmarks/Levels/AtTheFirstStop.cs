using Duskline.Engine;
using Duskline.Framework;
using Duskline.Game;

namespace Duskline.Benchmarks;

/// <summary>The whole game but its drawing: soldiers at their cover, HUD, crosshair, two streets.</summary>
abstract class AtTheFirstStop : Figure
{
    public override void Prepare()
    {
        Files.Use(new MemoryStore());
        KVR_DataUsage.SetUserConsent(UserResponse.Yes);
        World.Begin("Main");
        // Long enough for everybody to have come to his place.
        for (int i = 0; i < 900; i++)
            Frame();
        if (GameManager.Instance!._enemyLevelManager!._allEnemyList.Count == 0)
            throw new InvalidOperationException("Nobody is there to fight.");
    }

    public override void Run() => Frame();

    public override void CleanUp() => World.Current.Close();
}

sealed class Waiting : AtTheFirstStop
{
    public override string Name => "A frame at a stop while nobody shoots";
    public override double GoalMicroseconds => 1000;

    /// <summary>Once a second hunger and thirst move their bars; other frames allocate nothing.</summary>
    public override double GoalBytes => 100;

    public override void Prepare()
    {
        base.Prepare();
        GameManager.Instance!.IsInCheckPoint = true;
        for (int i = 0; i < 120; i++)
            Frame();
    }
}

sealed class UnderFire : AtTheFirstStop
{
    public override string Name => "A frame at a stop under fire";
    public override double GoalMicroseconds => 1500;
}
