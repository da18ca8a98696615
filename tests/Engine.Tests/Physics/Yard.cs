namespace Duskline.Engine.Tests;

/// <summary>An empty game, and short ways to put things into it.</summary>
sealed class Yard : IDisposable
{
    public TestHost Game { get; } = new();

    public void Frames(int number) => Game.Frames(number);

    public void Dispose() => Game.Dispose();

    public static SceneObject At(Vector3 place, SceneObject? parent = null, int layer = 0)
    {
        var o = World.New("Thing", parent);
        o.LocalPosition = place;
        o.Layer = layer;
        return o;
    }

    public static BoxCollider Box(Vector3 place, Vector3 size, int layer = 0, float yaw = 0)
    {
        var o = At(place, layer: layer);
        o.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, yaw);
        var box = o.Add<BoxCollider>();
        box.Size = size;
        return box;
    }

    public static SphereCollider Ball(Vector3 place, float radius = 0.5f, int layer = 0)
    {
        var ball = At(place, layer: layer).Add<SphereCollider>();
        ball.Radius = radius;
        return ball;
    }

    public static BoxCollider Floor() => Box(new(0, -0.5f, 0), new(100, 1, 100), layer: 6);

    /// <summary>What a ray along +z finds.</summary>
    public static Collider? Ahead(float max = 100, Vector3 from = default, bool triggers = true) =>
        Physics.Raycast(from, Vector3.UnitZ, max, Layers.Default, out var hit, triggers)
            ? hit.Collider
            : null;
}
