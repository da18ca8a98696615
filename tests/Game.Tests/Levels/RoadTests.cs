using System.Numerics;
using Duskline.Framework;

namespace Duskline.Game.Tests.Levels;

public class RoadTests
{
    const string Saved = "ENV_SPAWN_INDEX_GLOBAL_SECURE";

    /// <summary>The scene's road, and somebody who is only moved along it.</summary>
    static (TestHost Game, EnvironmentManager Road, SceneObject Walker) Begin(int saved = 0)
    {
        var game = new TestHost();
        PlayerPrefsKVR.SetInt(Saved, saved);
        game.Load("Main");
        var road = EnvironmentManager.Instance!;
        road.levelList.RemoveRange(3, road.levelList.Count - 3); // the road grows, its rules don't
        road.restartMinLevel = 0;
        World.Find<PlayerManager>()!.Enabled = false;
        var walker = World.New("Walker");
        walker.Tag = "Player";
        walker.Add<Body>().IsKinematic = true;
        walker.Add<SphereCollider>().IsTrigger = true;
        walker.Position = new(0, 1, 2);
        game.Until(() => road.GetNextEnvironment().Alive(), 5);
        game.Frames(3);
        return (game, road, walker);
    }

    static List<string> Standing()
    {
        var segments = new List<Environment>();
        World.FindAll(segments);
        return [.. segments.OrderBy(one => one.Object.Position.Z).Select(one => one.ID)];
    }

    static void WalkTo(TestHost game, SceneObject walker, float z)
    {
        while (walker.Position.Z < z)
        {
            walker.Position += new Vector3(0, 0, 2);
            game.Frames(2);
        }
    }

    [Fact]
    public void Segments_come_ahead_and_go_behind_for_ever()
    {
        var (game, road, walker) = Begin();
        using var _ = game;
        Assert.Equal(["street_1", "street_2"], Standing());

        for (int segment = 0; segment < 5; segment++)
        {
            WalkTo(game, walker, segment * 60 + 54);
            road.EnsureNextEnvironmentSpawnedForCurrent();
            road.EnsureNextEnvironmentSpawnedForCurrent();
            game.Frames(20);
            Assert.Equal(2, Standing().Count - Math.Min(segment, road.destroyBehindLevel) - 1);
            WalkTo(game, walker, segment * 60 + 64);
            Assert.Equal(segment + 1, PlayerPrefsKVR.GetInt(Saved, -1));
        }
        Assert.Equal(["street_1", "street_2", "street_3", "street_1"], Standing());
    }

    [Fact]
    public void The_next_day_begins_in_the_segment_he_was_in()
    {
        var (game, road, _) = Begin(saved: 7);
        using var _ = game;
        Assert.Equal(["street_2", "street_3"], Standing());
        Assert.Equal(1, PlayerPrefsKVR.GetInt(Saved, -1));
        Assert.Equal("street_2", road.GetCurrentEnvironment()!.ID);
    }

    [Fact]
    public void Beginning_anew_while_the_road_is_built_leaves_nothing_of_the_old_one()
    {
        var (game, road, _) = Begin();
        using var _ = game;
        road.SpawnNextEnvironment();
        road.DestroyAll();
        int ready = 0;
        road.StartSpawn(() => ready++);
        road.StartSpawn(() => ready++);
        game.Frames(30);
        Assert.Equal(["street_1", "street_2"], Standing());
        Assert.Equal(1, ready);
    }

    [Fact]
    public void A_segment_that_cannot_be_built_is_passed_over()
    {
        using var game = new TestHost();
        game.Log.Expect("Environment spawn failed");
        game.Load("Main");
        var road = EnvironmentManager.Instance!;
        road.DestroyAll();
        road.levelList[0].EnvironmentPrefabRef = new("nothing");
        bool ready = false;
        road.StartSpawn(() => ready = true);
        game.Until(() => ready, 5);
        Assert.Equal("street_2", road.GetCurrentEnvironment()!.ID);
    }
}
