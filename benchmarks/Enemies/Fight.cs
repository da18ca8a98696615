using Duskline.Engine;
using Duskline.Game;

namespace Duskline.Benchmarks;

/// <summary>Twelve enemies behind the cover of a street, and two allies who keep them busy.</summary>
abstract class Fight : Figure
{
    protected readonly List<EnemyController> Soldiers = [];

    public override void Prepare()
    {
        World.LoadScene("soldiers/twelve");
        for (int i = 0; i < 600; i++)
            Frame();
        Soldiers.Clear();
        World.FindAll(Soldiers);
    }

    public override void Run()
    {
        Frame();
        // The fight must not end while it is measured.
        foreach (var soldier in Soldiers)
            soldier._health!.CurrentHealth = soldier._health.MaxHealth;
    }
}

sealed class SlowestFramesOfAFight : Fight
{
    public override string Name => "12 soldiers fight: all but the slowest 1 % of frames";
    public override double GoalMicroseconds => 1000;
    public override double Share => 0.99;
}

sealed class QuietFramesOfAFight : Fight
{
    public override string Name => "12 soldiers between two shots";
    public override double GoalMicroseconds => 500;
    public override double GoalBytes => 0;

    public override void Run()
    {
        // Up and down, aiming, but the guns are silent.
        foreach (var soldier in Soldiers)
            soldier.Reloading = true;
        base.Run();
    }
}
