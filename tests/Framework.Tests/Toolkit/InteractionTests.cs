using Duskline.Framework;

namespace Duskline.Tests.Toolkit;

public class InteractionTests
{
    /// <summary>Everything that was told, in order; things are named by a letter.</summary>
    readonly List<string> told = [];

    sealed class Plate : Component, IDamageble<SceneObject, Vector3, Vector3>
    {
        public int Hits;

        public void Damage(SceneObject source, Vector3 hitPoint, Vector3 hitNormal)
        {
            Assert.Equal(("Eye", -Vector3.UnitZ), (source.Name, hitNormal));
            Hits++;
        }
    }

    KVR_Selected Target(string name, Vector3 place)
    {
        var target = World.New(name);
        target.Position = place;
        target.Add<BoxCollider>();
        var selected = target.Add<KVR_Selected>();
        selected.SelectedEvent.Add(by => told.Add($"+{name} by {by.Name}"));
        selected.NotSelectedEvent.Add(by => told.Add($"-{name}"));
        return selected;
    }

    KVR_Raycast Eye()
    {
        var ray = World.New("Eye").Add<KVR_Raycast>();
        (ray.Direction, ray._LayerMask, ray.MaxDistance) = (Vector3.UnitZ, Layers.All, 10);
        ray.HitThis.Add(_ => told.Add("straight on"));
        ray.NotHit.Add(() => told.Add("nothing"));
        return ray;
    }

    [Fact]
    public void A_ray_selects_what_it_meets_and_lets_go_of_what_it_leaves()
    {
        using var game = new TestHost();
        Target("A", new(0, 0, 5));
        Target("B", new(5, 0, 0));
        var ray = Eye();
        foreach (int yaw in (int[])[0, 0, 45, 45, 0, 90])
        {
            ray.Object.Euler = new(0, yaw, 0);
            ray.RayCastIt();
        }
        Assert.Equal(["+A by Eye", "-A", "nothing", "+A by Eye", "-A", "straight on", "+B by Eye"], told);

        told.Clear();
        World.Destroy(((KVR_Selected)ray._HitObject!).Object);
        ray.RayCastIt();
        ray.MaxDistance = 0;
        ray.Object.Euler = default;
        ray.RayCastIt();
        Assert.Empty(told);
    }

    [Fact]
    public void A_ray_damages_each_time_but_never_what_its_policy_passes_over()
    {
        using var game = new TestHost();
        var target = Target("A", new(0, 0, 5));
        var plate = target.Object.Add<Plate>();
        var ray = Eye();
        ray.RayCastIt();
        ray.RayCastIt();
        Assert.Equal(2, plate.Hits);

        ray.Policy = ray.Object.Add<KVR_Policy>();
        Assert.False(KVR_Policy.Check(World.New("Stranger"), ray.Policy)); // as it is made: nothing is ignored
        ray.Policy.identifiers = ["Friend"];
        var friend = Target("F", new(0, 0, 3));
        friend.Object.Tag = "Friend";
        ray.RayCastIt();
        ray.RayCastIt();
        Assert.Equal(["+A by Eye", "-A"], told);

        // Without selecting it keeps what it met last, whatever stands there now.
        ray.RaycastSelect = false;
        World.Destroy(friend.Object);
        ray.RayCastIt();
        World.Destroy(target);
        ray.RayCastIt();
        Assert.Equal((4, 2), (plate.Hits, told.Count));
    }

    [Fact]
    public void The_thing_straight_ahead_is_chosen_not_the_nearest_nor_one_behind_a_wall()
    {
        using var game = new TestHost();
        // He looks along +x; turning that direction a second time would be −z.
        var ahead = Target("Ahead", new(9, 0, 0));
        Target("Nearest", new(3, 0, 1));
        Target("Behind", new(-3, 0, 0));
        Target("Wrong", new(0, 0, -3));
        var man = World.New("Man");
        man.Euler = new(0, 90, 0);
        var (near, selector) = (man.Add<KVR_OverlapSphere>(), man.Add<KVR_RaycastAreaSelector>());
        near.SelectedColliders.Add(selector.Check);
        near.Radius = 20;
        near.SelectRadius(man);
        near.OnlyCollideThisLayers = selector.lineCastMask = Layers.All;
        near.SelectRadius(man); // nobody's head yet
        Assert.Empty(told);

        selector._SelectSourceObject = selector._SelectHeadObject = man;
        near.SelectRadius(man);
        near.SelectRadius(man);
        Assert.Equal(ahead.Object, selector.SelectedObject);

        var wall = World.New("Wall");
        wall.Position = new(6, 0, 0);
        wall.Add<BoxCollider>();
        near.SelectRadius(man);
        selector.DisableComponent = true;
        near.SelectRadius(man);
        Assert.Equal(["+Ahead by Man", "-Ahead", "+Nearest by Man", "-Nearest"], told);
        Assert.Null(selector.SelectedObject);
    }
}
