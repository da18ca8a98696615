using System.Numerics;

namespace Duskline.Game.Tests.Levels;

public class YardTests
{
    [Fact]
    public void One_finger_saves_the_hostage_between_the_trains()
    {
        using var game = new TestHost();
        PlaysAtOnce.From("yard_2", 0);
        game.Load("range");
        game.Until(() => World.Find<PlayerManager>().OrNull() is { IsPlayerSpawned: true }, 20);
        var soldier = GameManager.Instance!._playerManager!;
        var hostage = World.Find<HostageController>()!;
        var chest = soldier._enemyLevelManager!._playerTrigger[^1].Object.Position;

        var player = new ScriptedPlayer(game);
        player.Until(() => hostage.Rescued, 240);
        player.Until(() => !hostage.Alive(), 15);
        player.Until(() => Vector3.Distance(soldier.Object.Position, chest) < 2, 120);
    }
}
