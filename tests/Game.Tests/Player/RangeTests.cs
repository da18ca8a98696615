using System.Numerics;

namespace Duskline.Game.Tests.Player;

/// <summary>The player holds a finger on a range with one low cover and two corners.</summary>
public class RangeTests
{
    static PlayerManager Soldier => GameManager.Instance!._playerManager!;

    static TestHost Begin()
    {
        var game = new TestHost();
        game.Load("range");
        game.Until(() => World.Find<PlayerManager>().OrNull() is { IsPlayerSpawned: true }, 20);
        return game;
    }

    [Fact]
    public void He_runs_to_his_cover_leans_out_while_held_and_shoots()
    {
        using var game = Begin();
        game.Until(() => Soldier.isInTrigger, 20);
        Console.WriteLine($"settled at {World.Clock.Now:F2} {Soldier.Object.Position} {Soldier._animator!.State()}");
        game.Run(3);
        var finger = game.Press(960, 540);
        for (int i = 0; i < 20; i++)
        {
            game.Run(0.1f);
            Console.WriteLine(
                $"{World.Clock.Now:F2} zoom {Soldier.IsZoomedIn} aim {Soldier.IsAiming} state {Soldier._animator!.State()}/{Soldier._animator.State(2)} bullets {Soldier.CurrentGun!.currentBullets} shots {Soldier._TotalShot} miss {Soldier._TotalMiss} kills {Soldier._TotalKills} reticle {Soldier.Reticle!.Object.Position} target {Soldier.Reticle.currentTargetable}"
            );
        }
        finger.Lift();
    }
}
