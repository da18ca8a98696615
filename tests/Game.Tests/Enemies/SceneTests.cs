using System.Numerics;
using Duskline.Framework;
using Duskline.Game.Tests.Levels;

namespace Duskline.Game.Tests.Enemies;

/// <summary>The small scenes under content/scenes/soldiers, played without a window.</summary>
public class SceneTests
{
    static EnemyController Soldier(string name) =>
        World
            .Find<EnemyLevelManager>()!
            .Object.FindBelow(name)!
            .GetInChildren<EnemyController>(inactive: true)!;

    [Fact]
    public void Five_enemies_run_to_cover_aim_shoot_and_reload()
    {
        using var game = new TestHost();
        game.Load("soldiers/fight");
        string[] names = ["Enemy 1", "Enemy 2", "Enemy 3", "Enemy 4", "Enemy 5"];
        EnemyController[] enemies = [.. names.Select(Soldier)];
        game.Until(() => enemies.All(enemy => enemy._goPointAndShot!.ReachedDestination), 8);

        var fired = new HashSet<EnemyController>();
        var reloaded = new HashSet<EnemyController>();
        foreach (var enemy in enemies)
        {
            enemy.CurrentGun!.onBulletsChanged += (left, _) => fired.Add(enemy);
            enemy.CurrentGun.onReloadEnded += _ => reloaded.Add(enemy);
        }
        game.Until(() => fired.Count == 5, 10);
        game.Until(() => reloaded.Count == 5, 60);
        Assert.Contains(
            World.Find<EnemyLevelManager>()!._allFriendlyList,
            ally => ally._health!.CurrentHealth < 100
        );
        // Whoever fires looks where he shoots.
        foreach (
            var enemy in enemies.Where(enemy => enemy._animator!.State().EndsWith("Fire") && !enemy.Reloading)
        )
            Assert.True(
                Maths.Angle(
                    enemy.SpawnBulletPoint!.Forward,
                    enemy.shootTransform!.Position - enemy.SpawnBulletPoint.Position
                ) < 6
            );
    }

    [Fact]
    public void One_finger_clears_a_stop_of_five_and_saves_the_hostage()
    {
        using var game = new TestHost();
        var stop = game.StandAt("five", 0).CurrentPlayerTrigger!;
        game.Until(() => stop.enemySpawningDone, 5);
        Assert.Equal(5, stop.DeadList.Count);
        var outfits = stop
            .DeadList.Select(enemy => enemy.Get<EnemyCostumizer>()!.readyEnemyCharacter)
            .Distinct();
        Assert.True(outfits.Count() >= 3);
        var patroller = stop.DeadList.Single(enemy => enemy._patrol.Alive());
        game.Run(4);
        Assert.True(patroller._patrol!.Enabled && patroller._patrol.destPoint > 0);

        var hostage = World.Find<HostageController>()!;
        var player = new ScriptedPlayer(game);
        player.Until(() => !patroller._patrol.Enabled, 20);
        player.Until(() => stop.DeadList.Count == 0, 120);
        player.Until(() => hostage.Rescued, 2);
    }

    [Fact]
    public void One_shot_sets_off_three_barrels_and_kills_only_who_stands_near()
    {
        using var game = new TestHost();
        game.Load("soldiers/barrels");
        var bursts = new List<string>();
        var barrels = new List<ExplosiveBarrel>();
        World.FindAll(barrels);
        foreach (var barrel in barrels)
            barrel.OnExplode.Add(() => bursts.Add(barrel.Object.Name));
        var (left, right, far) = (Soldier("Left"), Soldier("Right"), Soldier("Far"));

        game.Run(3);
        Assert.Equal(["First", "Second", "Third"], bursts.Order());
        Assert.True(left._isDead && right._isDead && !far._isDead);
        Assert.True(left.Ragdoll!.Bodies[0].Object.Position.Y < 3);
        Assert.Equal([far], World.Find<EnemyLevelManager>()!._allEnemyList);
        game.Run(20);
        Assert.False(left.Alive());
        Assert.DoesNotContain(barrels, barrel => barrel.Alive());
    }

    [Fact]
    public void Patroller_walks_his_round_until_he_finds_a_body()
    {
        using var game = new TestHost();
        game.Load("soldiers/patrol");
        var patroller = Soldier("Patroller");
        var surprise = patroller.Get<GoBodyAndSuprise>()!;
        game.Until(() => patroller._patrol!.destPoint == 2, 15);
        Assert.False(surprise.Enabled);

        game.Until(() => surprise.Enabled, 30);
        Assert.True(Soldier("Comrade")._isDead && !patroller._patrol!.Enabled);
        game.Until(() => surprise.ReachedDestination, 15);
        Assert.True(patroller.AttentionImage!.Active);
        game.Until(() => patroller._goPointAndShot!.Enabled, 5);
    }

    [Fact]
    public void Pickup_brings_one_who_shoots_over_its_roof_and_one_who_runs_for_cover()
    {
        using var game = new TestHost();
        game.Load("soldiers/pickup");
        var (gunner, jumper) = (Soldier("Gunner"), Soldier("Jumper"));
        var from = gunner.Object.Position;
        game.Run(2);
        Assert.False(jumper.Object.Active);
        game.Until(() => jumper.Get<GoPointAndShot>()!.ReachedDestination, 10);
        Assert.InRange(Vector3.Distance(from, gunner.Object.Position), 11, 13);
        game.Until(() => gunner.aimActive, 6);

        var fire = gunner._autoAssigner!.Object.Parent!.FindBelow("Fire")!;
        gunner._health!.Kill();
        game.Run(2);
        Assert.False(fire.Active);
        jumper._health!.Kill();
        game.Run(2);
        Assert.True(fire.Active);
    }

    [Fact]
    public void Runner_shoots_from_one_place_and_then_from_another()
    {
        using var game = new TestHost();
        PlaysAtOnce.From("yard_1", 0);
        game.Load("range");
        ShotInTwoPoint? runner = null;
        game.Until(
            () => (runner = World.Find<ShotInTwoPoint>()).OrNull() is { Enabled: true, ShotNow: true },
            40
        );
        var first = runner!.Object.Position;
        game.Until(() => !runner.ShotNow, 10);
        game.Until(() => runner.ShotNow, 10);
        Assert.True(Vector3.Distance(first, runner.Object.Position) > 2);
    }

    /// <summary>They sit and stroll; who shoots wakes them all, and their friend round the corner.</summary>
    [Fact]
    public void Raiders_who_rest_notice_nobody_until_the_first_shot()
    {
        using var game = new TestHost();
        var stop = game.StandAt("street_2", 0).CurrentPlayerTrigger!;
        game.Run(4);
        Assert.Equal(3, stop.DeadList.Count);
        Assert.All(stop.DeadList, raider => Assert.False(raider._goPointAndShot!.Enabled));
        var sitter = stop.DeadList.Single(raider => raider.IsSeated);
        var baker = World.Find<Hide>()!;

        stop.ShootEvent.Raise();
        game.Until(() => baker.HelpWarning!.Active, 6);
        Assert.True(Vector3.Distance(baker.Object.Position, baker.HidePoint!.Position) < 0.5f);
        game.Until(() => stop.DeadList.All(raider => raider._goPointAndShot!.ReachedDestination), 15);
        Assert.False(sitter.IsSeated);
        Assert.True(sitter.CurrentGun!.Object.Active);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void Captor_shoots_his_hostage_unless_he_dies_first(bool stopped)
    {
        using var game = new TestHost();
        game.Load("soldiers/captor");
        var captor = Soldier("Captor");
        var hostage = World.Find<HostageController>()!;
        game.Run(2);
        var ahead = captor.Object.Position + captor.Object.Forward * 0.35f;
        Assert.True(Vector3.Distance(ahead, hostage.Object.Position) < 0.02f);
        Assert.Equal("Seized", hostage._animator!.State());

        if (stopped)
            captor.GetDamage(Vector3.UnitZ, captor._headBone!.Position, 1000);
        game.Run(9);
        Assert.Equal(stopped, captor._isDead);
        Assert.Equal(!stopped, hostage._isDead);
        Assert.Equal(stopped, hostage.Rescued);
    }

    [Fact]
    public void Boss_gives_way_from_place_to_place_and_cannot_be_hurt_while_he_runs()
    {
        using var game = new TestHost();
        game.Load("soldiers/boss");
        var boss = Soldier("Boss");
        var health = boss._health!;
        var flights = boss.Get<RunAway>()!;
        game.Until(() => flights.IsFleeing, 2);
        void Arrive() => game.Until(() => !flights.IsFleeing, 14);
        int Hit()
        {
            boss.GetDamage(Vector3.UnitZ, boss.Object.Position, health.Max * 0.9f);
            return (int)(health.HealthPercentage * 100);
        }

        Assert.Equal(100, Hit());
        Arrive();
        Assert.Equal(50, Hit());
        Assert.True(flights.IsFleeing && boss._healthBar!.Get<CanvasGroup>()!.Alpha < 1);
        Assert.Equal(50, Hit());
        Arrive();
        Assert.Equal(1, boss._healthBar!.Get<CanvasGroup>()!.Alpha);
        Assert.Equal(20, Hit());
        Arrive();
        Assert.InRange(Hit(), 9, 10);
        Arrive();
        Assert.True(boss._isDead);
        Assert.Empty(World.Find<EnemyLevelManager>()!._allEnemyList);
    }

    [Fact]
    public void Man_with_the_telephone_runs_when_shot_at_and_the_level_is_lost_if_he_gets_away()
    {
        using var game = new TestHost();
        game.Load("soldiers/caller");
        var caller = Soldier("Caller");
        var plan = caller.Get<BossAi>()!;
        var phone = plan.PhoneModel!;
        game.Until(() => phone.Active, 10);
        var corner = caller.Object.Position;
        game.Until(() => !phone.Active, 6);
        game.Until(() => Vector3.Distance(corner, caller.Object.Position) > 1, 4);
        Assert.InRange(caller._agent!.Velocity.Length(), 0.5f, 1.5f);

        caller.GetDamage(Vector3.UnitZ, caller._headBone!.Position, 5);
        game.Run(0.5f);
        Assert.Equal(0, caller._agent.Velocity.Length());
        Assert.True(caller.AttentionImage!.Active);
        game.Until(() => caller._agent.Velocity.Length() > 4, 4);
        Assert.False(GameManager.Instance!.IsLevelFailed);
        game.Until(() => GameManager.Instance.IsLevelFailed, 8);
    }

    [Fact]
    public void Planes_come_only_where_the_player_looks_and_drop_their_bombs_there()
    {
        using var game = new TestHost();
        game.Load("soldiers/planes");
        PlaneFlight? plane = null;
        game.Until(() => (plane = World.Find<PlaneFlight>()).Alive(), 15);
        game.Until(() => !plane!.Bombs[0].ActiveSelf, 6);
        Assert.Contains(
            KVR_ObjectPooler.Instance!.pooledObjects,
            thing => thing.Active && thing.Name.StartsWith("FX_explosion") && thing.Position.Z > 40
        );
        Camera.Main!.Object.Euler = new(0, 180, 0);
        game.Until(() => !plane.Alive() || !plane!.Object.Active, 10);
        Assert.Empty(PlaneBombManager.Instance!.VisibleBombPoints);
        game.Run(20);
        Assert.False(World.Find<PlaneFlight>().Alive());
    }
}
