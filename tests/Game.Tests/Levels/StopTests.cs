using System.Numerics;

namespace Duskline.Game.Tests.Levels;

/// <summary>
/// Plays every segment of the road with real soldiers. A failure names the stop, then what is wrong there and
/// which object is in the way: <c>Bus: Street 1/Things/Pickup hides the one at Barrier/Post</c> means that
/// from the stop "Bus" the player cannot see whoever fights from there. To look for yourself:
/// <c>tools/stops.sh /tmp/street.png street_1</c>.
/// </summary>
public class StopTests
{
    /// <summary>Enough to run 25 m, and to rise from behind a cover once.</summary>
    const float TimeToCome = 16;
    const float TimeToRise = 12;

    /// <summary>Enough for waves of enemies and their leader.</summary>
    const float TimeToClear = 60;

    /// <summary>Frames from the order to rise until he stands: his gun is up before he is.</summary>
    const int Rising = 30;
    static readonly Layers walls = Layers.Of("Default", "Ground", "Obstacle");
    static readonly Layers wallsAndHostages = Layers.Of("Default", "Ground", "Obstacle", "Hostage");

    static PlayerManager Soldier => GameManager.Instance!._playerManager!;

    public static TheoryData<string> Segments()
    {
        using var game = new TestHost();
        var road = World.SceneSource("Main")!.GetInChildren<EnvironmentManager>(inactive: true)!;
        return [.. road.levelList.Select(segment => segment.EnvironmentPrefabRef.Key)];
    }

    /// <summary>
    /// Somebody who shoots at the player, and where his head and his gun are while he does.
    /// </summary>
    sealed record Shooter(string Post, Vector3 Head, Vector3 Muzzle);

    [Theory, MemberData(nameof(Segments))]
    public void Walls_protect_him_until_he_leans_out_and_hide_nobody_then(string segment)
    {
        using var game = new TestHost();
        game.StandAt(segment, 0, onHisWay: true);
        var stops = Soldier._enemyLevelManager!._playerTrigger;
        var faults = new List<string>();
        for (int i = 0; i < stops.Count && !stops[i].Chest; i++)
        {
            var stop = stops[i];
            if (stop.Knife || stop.Mission)
                continue; // left out by whoever shoots, or nobody shoots there
            if (!Plays(game, () => Soldier.isInTrigger && Soldier.CurrentPlayerTrigger == stop, TimeToCome))
            {
                faults.Add($"{stop.Object.Name}: he never gets there, only to {Soldier.Object.Position}");
                break;
            }
            Visit(game, stop, fault => faults.Add($"{stop.Object.Name}: {fault}"));
        }
        var chest = stops.FindLast(stop => stop.Chest)!.Object.Position;
        if (
            faults.Count == 0
            && !Plays(game, () => Vector3.Distance(Soldier.Object.Position, chest) < 2, TimeToCome)
        )
            faults.Add($"he never gets to the chest, only to {Soldier.Object.Position}");
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    static void Visit(TestHost game, PlayerTrigger stop, Action<string> fault)
    {
        var enemies = stop.DeadList;
        stop.ShootEvent.Raise(); // some wait for the first shot
        foreach (var enemy in enemies)
            enemy.Get<Decisions>().OrNull()?.AlarmStarted(); // or he would look away for ever
        bool HasCome(EnemyController enemy) =>
            IsCaptor(enemy)
            || IsCalledLater(enemy)
            || enemy.Object.Active
                && (
                    enemy.Get<ShotInTwoPoint>().OrNull() is { Enabled: true }
                        ? enemy.aimActive
                        : !enemy._goPointAndShot!.Enabled || enemy._goPointAndShot.ReachedDestination
                );
        if (!Plays(game, () => stop.enemySpawningDone && enemies.All(HasCome), TimeToCome))
            foreach (var late in enemies.Where(enemy => !HasCome(enemy)))
                fault($"the one for {PostOf(stop, late)} gets no further than {late.Object.Position}");

        var shooters = Watch(game, stop, fault);
        LeanOut(game);
        var eye = Soldier._mainCamera!.Object;
        var head = Soldier.characterAssigner!.characterReferences!.head!.Position;
        foreach (var captor in enemies.Where(IsCaptor))
            if (
                WallBetween(
                    eye.Position + eye.Forward * 0.5f,
                    captor._headBone!.Position,
                    wallsAndHostages
                ) is
                { } hiding
            )
                fault($"{hiding} hides {captor}, who holds a hostage");
        foreach (var shooter in shooters)
        {
            if (WallBetween(eye.Position + eye.Forward * 0.5f, shooter.Head) is { } hiding)
                fault($"{hiding} hides the one at {shooter.Post}");
            if (WallBetween(shooter.Muzzle, head) is { } shield)
                fault($"{shield} protects him from the one at {shooter.Post} even when he leans out");
        }
        Soldier.SetPressing(false);
        Soldier.ZoomOut();
        // A boss on the run cannot be hurt until he stands again, and more may come.
        Plays(
            game,
            () =>
            {
                foreach (var enemy in enemies.Where(enemy => enemy.isInitialized).ToArray())
                    enemy.Kill();
                return enemies.Count == 0;
            },
            TimeToClear
        );
    }

    static bool WantsToShoot(EnemyController enemy) =>
        enemy._goPointAndShot!.ShotNow || enemy.Get<ShotInTwoPoint>().OrNull() is { ShotNow: true };

    /// <summary>Stays in cover until everybody has risen to shoot at him once.</summary>
    static List<Shooter> Watch(TestHost game, PlayerTrigger stop, Action<string> fault)
    {
        var enemies = stop.DeadList.FindAll(enemy => !IsCaptor(enemy) && !IsCalledLater(enemy));
        var seen = new Dictionary<EnemyController, Shooter>();
        var rising = new Dictionary<EnemyController, int>();
        Plays(
            game,
            () =>
            {
                foreach (var enemy in enemies)
                {
                    bool isUp = enemy.aimActive && WantsToShoot(enemy);
                    int frames = rising[enemy] = isUp ? rising.GetValueOrDefault(enemy) + 1 : 0;
                    if (
                        frames > Rising
                        && enemy.CurrentGun.OrNull()?.muzzle.OrNull() is { } muzzle
                        && !seen.ContainsKey(enemy)
                    )
                    {
                        seen[enemy] = new(PostOf(stop, enemy), enemy._headBone!.Position, muzzle.Position);
                        if (
                            stop.Cover // in a doorway his speed protects him
                            && WallBetween(
                                muzzle.Position,
                                Soldier.characterAssigner!.characterReferences!.head!.Position
                            )
                            is null
                        )
                            fault($"nothing protects him from the one at {PostOf(stop, enemy)}");
                    }
                }
                return seen.Count == enemies.Count;
            },
            TimeToRise
        );
        foreach (var enemy in enemies.Where(enemy => !seen.ContainsKey(enemy)))
            fault($"the one at {PostOf(stop, enemy)} never rises to shoot");
        return [.. seen.Values];
    }

    /// <summary>He stands where he is and shoots at nobody but his hostage.</summary>
    static bool IsCaptor(EnemyController enemy) => enemy.Object.Active && !enemy._goPointAndShot.Alive();

    /// <summary>He sleeps until others have fallen; they are killed at the end of the visit.</summary>
    static bool IsCalledLater(EnemyController enemy) =>
        !enemy.Object.Active && !enemy._goPointAndShot.Alive();

    static void LeanOut(TestHost game)
    {
        Soldier.SetPressing(true);
        game.Until(() => Soldier.IsAiming && !Soldier._cameraBrain!.IsBlending, 4);
    }

    static bool Plays(TestHost game, Func<bool> test, float seconds)
    {
        for (int left = (int)(seconds * 60); !test(); left--)
        {
            if (left == 0)
                return false;
            game.Frames(1);
        }
        return true;
    }

    /// <summary>What the level calls the place he fights from.</summary>
    static string PostOf(PlayerTrigger stop, EnemyController enemy)
    {
        var place = enemy._goPointAndShot!.GoPoint.OrNull()?.Position ?? enemy.Object.Position;
        var posts = stop._enemySpawnerDatas.Select(enemy => enemy.CoverPoint!);
        var post = posts.MinBy(post => Vector3.Distance(post.Position, place));
        return post.Alive() ? $"{post!.Parent!.Name}/{post.Name}" : enemy.Object.Name;
    }

    static string? WallBetween(Vector3 from, Vector3 to, Layers? mask = null) =>
        Physics.Linecast(from, to, mask ?? walls, out var hit, triggers: false)
            ? hit.Collider.Object.ToString()
            : null;
}
