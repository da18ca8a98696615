using Duskline.Framework;

namespace Duskline.Game.Tests.Levels;

public class HostageTests
{
    static HostageController Place(TestHost game)
    {
        World.New("Game").Add<GameManager>();
        var hostage = World.Clone(Assets.Load<Template>("people/hostage")!).Get<HostageController>()!;
        game.Frames(2);
        return hostage;
    }

    [Fact]
    public void The_death_of_his_captor_frees_him_in_real_time_even_while_everything_is_slow()
    {
        using var game = new TestHost();
        var hostage = Place(game);
        var captor = World.New("Captor", null).Add<EnemyController>();
        captor.Enabled = false;
        hostage.EnemyRegister(captor);
        GameManager.Instance!.SlowMotionMultiplier = 0.4f;
        hostage._agent!.MaxSpeed = 4;
        hostage.SlowMotionStart();
        Assert.Equal(1.6f, hostage._agent.MaxSpeed, 3);
        Assert.Equal(0.25f, hostage._animator!.Speed);

        captor.EnemyDeadEvent.Raise();
        game.Run(0.25f);
        Assert.False(hostage.Rescued);
        game.Run(0.1f);
        Assert.True(hostage.Rescued);
        Assert.Equal(1.6f, hostage._agent.MaxSpeed, 3);

        hostage.SlowMotionFinish();
        Assert.Equal(4, hostage._agent.MaxSpeed);
        Assert.Equal(1, hostage._animator.Speed);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void His_death_loses_the_level_only_if_it_shall(bool fails)
    {
        using var game = new TestHost();
        var hostage = Place(game);
        hostage.FailedWhenDead = fails;
        hostage.GetDamage(default, default, hostage._health!.Max / 2);
        Assert.False(GameManager.Instance!.IsLevelFailed);
        hostage.GetDamage(default, default, hostage._health.Max);
        Assert.True(hostage._isDead);
        Assert.Equal(fails, GameManager.Instance.IsLevelFailed);
        Assert.True(hostage.Ragdoll!.IsReleased);
    }

    [Fact]
    public void Neighbours_cower_during_the_last_fight_and_cheer_after_it()
    {
        using var game = new TestHost();
        var soldier = game.StandAt("street_1", 2);
        var neighbours = new List<HostageController>();
        soldier._enemyLevelManager!.Object.GetAllInChildren(neighbours);
        Assert.All(neighbours, one => Assert.Equal("Cowers", one._animator!.State()));

        soldier.CurrentPlayerTrigger!.PlayerExit();
        game.Run(1);
        Assert.Equal(["Claps", "Dances"], neighbours.Select(one => one._animator!.State()));
    }
}
