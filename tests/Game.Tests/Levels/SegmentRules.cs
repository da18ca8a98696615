using System.Numerics;

namespace Duskline.Game.Tests.Levels;

/// <summary>
/// What every built segment must keep, or the soldier sees a wall, shoots into one, or stands still.
/// </summary>
public class SegmentRules
{
    /// <summary>How far a head comes round a corner.</summary>
    const float Leaning = 0.35f;

    /// <summary>Metres; a little less than a soldier's width.</summary>
    const float Shoulders = 0.38f;

    /// <summary>Half the width of somebody who kneels.</summary>
    const float Ducked = 0.25f;
    static readonly Collider?[] within = new Collider?[1];
    static readonly Layers walls = Layers.Of("Default", "Ground", "Obstacle");

    public static TheoryData<string> Segments()
    {
        using var game = new TestHost();
        var keys = new TheoryData<string>();
        foreach (var template in Assets.All<Template>("levels"))
            if (World.Clone(template).Get<Environment>().Alive())
                keys.Add(template.Key);
        return keys;
    }

    [Theory, MemberData(nameof(Segments))]
    public void Stops_can_be_walked_and_show_their_enemies(string key)
    {
        using var game = new TestHost();
        var segment = World.Clone(Assets.Load<Template>(key)!).Get<Environment>()!;
        if (segment.EnemyLevelManager!.Object.Children.Count == 0)
            return; // only a base for others
        game.Frames(2);
        var stops = new List<PlayerTrigger>();
        segment.EnemyLevelManager!.Object.GetAllInChildren(stops);
        var faults = new List<string>();

        if (!(stops[^1].MissionDone ? stops[^2] : stops[^1]).Chest)
            faults.Add("no chest at the end: nothing would build the road behind it");
        if (!(segment.GetSelectedSpawnPointByDirection()?.Point).Alive())
            faults.Add("there is no exit");
        foreach (var stop in stops)
            Check(stop, text => faults.Add($"{stop.Object.Name}: {text}"));

        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>A pennant before the lens would hide the street.</summary>
    [Theory, MemberData(nameof(Segments))]
    public void Nothing_hangs_before_the_view_that_follows_him(string key)
    {
        const float view = 3.8f, // metres above the ground, with some room
            aside = 2;
        using var game = new TestHost();
        var segment = World.Clone(Assets.Load<Template>(key)!).Get<Environment>()!;
        var stops = new List<PlayerTrigger>();
        segment.Object.GetAllInChildren(stops);
        var way = stops.Select(stop => stop.Object.Position).Prepend(segment.Object.Position).ToArray();
        var pieces = new List<BuiltPiece>();
        segment.Object.GetAllInChildren(pieces);
        foreach (var piece in pieces.Where(piece => piece is Bunting or Wire))
        foreach (var corner in piece.Get<MeshView>()!.Mesh!.Vertices)
        {
            var at = piece.Object.ToWorld(corner.Position);
            for (int i = 1; i < way.Length && at.Y < view; i++)
            {
                var leg = way[i] - way[i - 1];
                float part = Math.Clamp(Vector3.Dot(at - way[i - 1], leg) / leg.LengthSquared(), 0, 1);
                var apart = (at - way[i - 1] - leg * part) with { Y = 0 };
                Assert.True(apart.Length() > aside, $"{piece.Object} hangs at {at}");
            }
        }
    }

    static void Check(PlayerTrigger stop, Action<string> fault)
    {
        if (!stop.MovePoint.Alive() || !stop.CameraPivotPoint.Alive() || stop.CameraPivotPoint!.ActiveSelf)
            fault("needs a MovePoint, and views that are off until he comes");
        if (stop.EnemyDeadCheck && stop.Enemies.Length == 0)
            fault("waits for the death of nobody");
        if (
            !stop.Chest
            && !IsForKnife(stop)
            && stop is not ({ Mission: true, MissionWaitTime: > 0 } or { Mission: true, MissionDone: true })
            && stop._enemySpawnerDatas.Count + stop.Enemies.Length == 0
        )
            fault("has no enemies and no mission that ends by itself, so nothing ever sends him on");

        foreach (var height in new[] { 0.3f, 1.5f })
            if (
                FindWall(stop.CoverCamera!.Object.Position, stop.Object.Position + new Vector3(0, height, 0))
                is { } inTheWay
            )
                fault($"{inTheWay} stands between him and the camera");
        if (
            FindWall(stop.Object.Position + new Vector3(0, 1.5f, 0), stop.RifleCamera!.Object.Position) is
            { } near
        )
            fault($"{near} is where he looks from");

        var waves = new List<WaveCoverPoint>();
        stop.Object.GetAllInChildren(waves);
        foreach (var enemy in stop._enemySpawnerDatas)
        {
            if (enemy.SpawnPoint.Alive())
                CheckRoom(enemy.SpawnPoint, fault);
            float aside = enemy.Right ? Leaning : enemy.Left ? -Leaning : 0;
            CheckPost(stop, enemy.CoverPoint!, aside, enemy.Crouch, fault);
        }
        for (int one = 0; one < stop._enemySpawnerDatas.Count; one++)
            for (int other = 0; other < one; other++)
                CheckApart(stop, stop._enemySpawnerDatas[one], stop._enemySpawnerDatas[other], fault);
        foreach (var post in waves)
            if (!stop._friendlyWaveSpawnDatas.Exists(ours => ours.CoverPoint == post.Object))
                CheckPost(stop, post.Object, 0, post.Crouch, fault);
    }

    static void CheckRoom(SceneObject place, Action<string> fault)
    {
        if (Physics.OverlapSphere(place.Position + Vector3.UnitY, 0.3f, walls, within) > 0)
            fault($"{place} lies in {within[0]!.Object}");
    }

    /// <summary>Whoever fights from there must be seen.</summary>
    static void CheckPost(PlayerTrigger stop, SceneObject post, float aside, bool crouch, Action<string> fault)
    {
        CheckRoom(post, fault);
        var eye = stop.RifleCamera!.Object;
        var head = post.Position + post.Right * aside + new Vector3(0, crouch ? 1.27f : 1.6f, 0);
        var seen = eye.ToLocal(head);
        float angle = MathF.Abs(MathF.Atan2(seen.X, seen.Z)) * Maths.RadiansToDegrees;
        // 45 degrees high on a wide screen is 36 to each side; the view turns a little further.
        if (angle > 34)
            fault($"the one at {post} is {angle:0} degrees off to the side");
        if (seen.Z < 6.5f)
            fault($"the one at {post} is only {seen.Z:0.0} m away");
        if (FindWall(eye.Position + eye.Forward, head) is { } wall)
            fault($"{wall} hides the one at {post}");
        // He kneels between his shots, and only his head may look out.
        foreach (float side in (float[])[-Ducked, Ducked])
            if (crouch && FindWall(eye.Position, post.Position + eye.Right * side + new Vector3(0, 0.6f, 0)) is null)
                fault($"the one who ducks at {post} is seen beside his cover");
    }

    /// <summary>One who shoots from behind another can't be seen, nor hit.</summary>
    static void CheckApart(PlayerTrigger stop, EnemySpawnerData one, EnemySpawnerData other, Action<string> fault)
    {
        var (first, second) = (Seen(one), Seen(other));
        float apart = MathF.Abs(first.X / first.Z - second.X / second.Z) * MathF.Min(first.Z, second.Z);
        if (apart < Shoulders)
            fault($"{one.CoverPoint} and {other.CoverPoint} hide each other");

        Vector3 Seen(EnemySpawnerData enemy)
        {
            float aside = enemy.Right ? Leaning : enemy.Left ? -Leaning : 0;
            return stop.RifleCamera!.Object.ToLocal(enemy.CoverPoint!.Position + enemy.CoverPoint.Right * aside);
        }
    }

    /// <summary>He stabs somebody here, or sees that one from here.</summary>
    static bool IsForKnife(PlayerTrigger stop)
    {
        var stops = stop.Object.GetInParents<EnemyLevelManager>()!._playerTrigger;
        int next = stops.IndexOf(stop) + 1;
        return stop.EnemyController.Alive() || next < stops.Count && stops[next].EnemyController.Alive();
    }

    static string? FindWall(Vector3 from, Vector3 to) =>
        Physics.Linecast(from, to, walls, out var hit, triggers: false)
            ? hit.Collider.Object.ToString()
            : null;
}
