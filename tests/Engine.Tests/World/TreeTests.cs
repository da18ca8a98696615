namespace Duskline.Engine.Tests;

public sealed class TreeTests : IDisposable
{
    readonly TestHost game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Turning_a_limb_back_to_where_it_is_never_wears_it_out()
    {
        var bones = new List<SceneObject> { World.New("Body") };
        for (int i = 0; i < 6; i++)
        {
            // Rounding leaves every turn a little too short.
            bones[^1].LocalRotation = Quaternion.CreateFromYawPitchRoll(i, 0.3f, 1) * 0.99999f;
            bones.Add(World.New($"Bone {i}", bones[^1]));
        }
        for (int frame = 0; frame < 2000; frame++)
            foreach (var bone in bones)
                bone.Rotation = bone.Rotation;
        Assert.InRange(bones[^1].Rotation.Length(), 0.99f, 1.01f);
    }

    [Fact]
    public void Looking_up_goes_self_first_depth_first_and_by_sibling()
    {
        var hud = World.New("HUD");
        var first = World.New("Controls", hud);
        var second = World.New("Status", hud);
        var deep = World.New("Deep", first);
        var found = second.Add<Quiet>();
        Assert.Same(found, hud.GetInChildren<Quiet>());
        var deeper = deep.Add<Quiet>();
        Assert.Same(deeper, hud.GetInChildren<Quiet>());
        Assert.Same(deeper, World.Find<Quiet>());
        second.SiblingIndex = -3;
        Assert.Same(found, hud.GetInChildren<Quiet>());
        second.SiblingIndex = 99;

        first.SetActive(false);
        Assert.Same(found, World.Find<Quiet>());
        Assert.Same(deeper, World.Find<Quiet>(inactive: true));
        Assert.Same(deep, hud.FindBelow("Deep"));
        Assert.Null(hud.Child("Deep"));

        var own = hud.GetOrAdd<Quiet>();
        Assert.Same(own, hud.GetOrAdd<Quiet>());
        Assert.Same(own, second.Parent!.Get<Quiet>());
        Assert.Same(deeper, deep.GetInParents<Quiet>());
        var all = new List<Component>();
        World.FindAll(all);
        Assert.Equal([own, found], all);
        World.Destroy(own);
        Assert.Same(found, hud.GetInChildren<Quiet>());

        second.Tag = "MainCamera";
        Assert.Same(second, World.FindTag("MainCamera"));
        Assert.Null(World.FindTag("maincamera"));
    }

    [Fact]
    public void World_places_follow_every_change_at_once()
    {
        var ship = World.New("Ship");
        var gun = World.New("Gun", ship);
        gun.LocalPosition = new Vector3(0, 0, 2);
        ship.Position = new Vector3(1, 0, 0);
        ship.Euler = new Vector3(0, 90, 0);
        Near(new Vector3(3, 0, 0), gun.Position);
        Near(Vector3.UnitX, gun.Forward);
        Near(-Vector3.UnitZ, gun.Right);
        Near(new Vector3(0, 0, 2), ship.ToLocal(gun.Position));

        ship.LocalScale = new Vector3(2);
        Near(new Vector3(5, 0, 0), gun.Position);
        gun.SetParent(null);
        Near(new Vector3(5, 0, 0), gun.Position);
        Near(new Vector3(2), gun.LocalScale);
        Near(Vector3.UnitX, gun.Forward);
        gun.SetParent(ship, keepWorld: false);
        Near(new Vector3(1, 0, -10), gun.Position);

        gun.LookAt(gun.Position + Vector3.UnitZ * 3);
        Near(Vector3.UnitZ, gun.Forward);
        gun.LookAt(gun.Position);
        Near(Vector3.UnitZ, gun.Forward);
        gun.Translate(new Vector3(1, 0, 0));
        Near(new Vector3(2, 0, -10), gun.Position);
        Assert.Throws<InvalidOperationException>(() => ship.SetParent(gun));

        // A panel that pops up from nothing must not turn its children's places into "not a number".
        ship.LocalScale = Vector3.Zero;
        gun.Position = new Vector3(4, 5, 6);
        Assert.True(float.IsFinite(gun.LocalPosition.Length()));
    }

    static void Near(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-4f, $"{expected} expected, but it is {actual}");
}
