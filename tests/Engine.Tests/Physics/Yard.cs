namespace Duskline.Engine.Tests;

/// <summary>A world of its own with even frames of 1/60 s, and short ways to put things into it.</summary>
sealed class Yard
{
    sealed class EvenTime : TimeProvider
    {
        public long Ticks;

        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        public override long GetTimestamp() => Ticks;
    }

    readonly EvenTime time = new();

    public World World { get; }

    public Yard() => World = new World(new Clock(time), seed: 1);

    public void Frames(int number)
    {
        for (int i = 0; i < number; i++)
        {
            time.Ticks += TimeSpan.TicksPerSecond / 60 + 1;
            World.Frame();
        }
    }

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
        Physics.Raycast(from, Vector3.UnitZ, max, Layers.Default, out var hit, triggers) ? hit.Collider : null;
}
