namespace Duskline.Game.Tests.Levels;

/// <summary>A rifle reaches further than the fight: those of a later stop can fall long before the soldier comes.</summary>
public class LongShotTests
{
    static (TestHost Game, PlayerManager Soldier) Begin(string segment, int stop)
    {
        var game = new TestHost();
        game.StandAt(segment, stop, onHisWay: true);
        return (game, GameManager.Instance!._playerManager!);
    }

    static void Kill(EnemyController[] enemies)
    {
        foreach (var enemy in enemies)
            enemy._health!.Kill();
        Assert.All(enemies, enemy => Assert.True(enemy._isDead));
    }

    [Fact]
    public void Who_falls_far_ahead_does_not_call_the_soldier_away_from_his_fight()
    {
        var (game, soldier) = Begin("street_2", 2);
        using var _ = game;
        game.Until(() => soldier.isInTrigger, 20);
        var here = soldier.CurrentPlayerTrigger!;
        game.Until(() => EnvironmentManager.Instance!.GetNextEnvironment().Alive(), 10);
        game.Run(1);
        Kill(EnvironmentManager.Instance!.GetNextEnvironment()!.EnemyLevelManager!._playerTrigger[0].Enemies);
        game.Run(4);
        Assert.True(soldier.isInTrigger && soldier.CurrentPlayerTrigger == here && !here.IsPlayerExit);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void Who_waits_for_the_first_shot_comes_when_the_others_fell_without_one(bool beforeHeCame)
    {
        var (game, soldier) = Begin("street_2", 0);
        using var _ = game;
        var stops = soldier._enemyLevelManager!._playerTrigger;
        if (!beforeHeCame)
        {
            game.Until(() => soldier.isInTrigger, 20);
            game.Run(1);
        }
        Assert.NotEqual(beforeHeCame, stops[0].IsPlayerEnter);
        Kill(stops[0].Enemies);
        game.Until(() => stops[0].DeadList is [{ Object.Active: true }], 10);
        Kill([.. stops[0].DeadList]);
        game.Until(() => soldier.CurrentPlayerTrigger == stops[1] && soldier.isInTrigger, 20);
    }

    [Fact]
    public void The_crosshair_leaves_those_alone_who_wait_further_down_the_road()
    {
        var (game, soldier) = Begin("street_1", 0);
        using var _ = game;
        var raiders = soldier._enemyLevelManager!._playerTrigger[2].Enemies;
        game.Until(() => soldier.Reticle!.currentTargetable.Alive(), 10);
        Assert.DoesNotContain(raiders, enemy => enemy.targetable == soldier.Reticle!.currentTargetable);
    }
}
