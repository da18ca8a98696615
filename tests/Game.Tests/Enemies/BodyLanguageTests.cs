using System.Numerics;
using Duskline.Framework;

namespace Duskline.Game.Tests.Enemies;

/// <summary>What bodies show: where they were hit, and who holds whom.</summary>
public class BodyLanguageTests
{
    static EnemyController Soldier(TestHost game)
    {
        World.Clone(Assets.Load<Template>("services/toolkit")!);
        var soldier = World.Clone(Assets.Load<Template>("people/soldier")!).GetInChildren<EnemyController>()!;
        game.Run(0.3f);
        return soldier;
    }

    [Fact]
    public void Shoulder_that_is_hit_flies_back_and_a_hit_leg_bends_him()
    {
        using var game = new TestHost();
        var soldier = Soldier(game);
        var chest = soldier.Object.FindBelow("spine3")!;
        (float Turn, float Bend) Hit(string bone)
        {
            var struck = soldier.Object.FindBelow(bone)!;
            var (before, up) = (chest.Forward, chest.Up);
            soldier.Flinch(new Hit { Collider = struck.Get<Collider>()!, Point = struck.Position });
            game.Run(0.1f);
            float turn = Vector3.Dot(chest.Forward - before, soldier.Object.Right);
            float bend = Vector3.Dot(chest.Up - up, soldier.Object.Forward);
            game.Run(1);
            return (turn, bend);
        }

        Assert.True(Hit("upperarm.R").Turn > 0.2f);
        Assert.True(Hit("upperarm.L").Turn < -0.2f);
        Assert.True(Hit("shin.L").Bend > 0.2f && Hit("spine2").Bend < -0.1f);
    }

    [Fact]
    public void Each_step_sounds_like_the_ground_it_falls_on()
    {
        using var game = new TestHost();
        var soldier = Soldier(game);
        var ground = World.New("Ground");
        (ground.Tag, ground.Layer) = ("Gravel", 6);
        ground.Add<BoxCollider>().Size = new(9, 0.1f, 9);
        var feet = soldier.Object.FindBelow("Feet")!;
        var heard = new List<string>();
        feet.Get<KVR_GroundChecker>()!.Stepped.Add(() => heard.Add(feet.Get<AudioSource>()!.Clip!.Name));
        void Run(float seconds)
        {
            heard.Clear();
            game.Until(() => { soldier._animator!.Set("Move", 3.8f); return heard.Count >= 6; }, seconds);
        }

        Run(3);
        Assert.All(heard, clip => Assert.StartsWith("step_dirt", clip));
        Assert.True(heard.Distinct().Count() > 1);
        ground.Tag = "Steel";
        Run(3);
        Assert.All(heard, clip => Assert.StartsWith("step_metal", clip));
    }

    [Fact]
    public void Two_thrusts_of_the_knife_kill_whom_he_holds()
    {
        using var game = new TestHost();
        var soldier = Soldier(game);
        var player = World.New("Player").Add<PlayerManager>();
        World.Clone(Assets.Load<Template>("people/Player")!, player.Object);
        player.KnifeSelectedEnemyController = soldier;
        player._animator!.SetTrigger("HoldEnemy");
        soldier._animator!.SetTrigger("HoldMan");
        game.Run(0.4f);
        Assert.True(player.Knife!.ActiveSelf);

        player.KnifeButtonFunc();
        game.Run(1);
        Assert.False(soldier._isDead);
        player.KnifeButtonFunc();
        game.Until(() => soldier._isDead, 1);
        game.Run(0.3f);
        Assert.False(player.Knife.ActiveSelf);
        Assert.True(soldier.Ragdoll!.IsReleased);
    }
}
