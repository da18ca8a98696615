namespace Duskline.Game;

/// <summary>Worn paint on a road: dashes along the middle and zebra crossings.</summary>
public sealed class RoadMarks : Component
{
    public float Length = 60;
    public float Gap = 5;

    /// <summary>Metres from the object where people cross.</summary>
    public float[] Crossings = [];

    protected override void Awake()
    {
        for (float z = Gap / 2; z < Length; z += Gap)
            Mark(new(0, 0.055f, z), new(0.16f, 2.2f));
        foreach (float z in Crossings)
            for (int i = -4; i <= 4; i++)
                Mark(new(i, 0.055f - MathF.Abs(i) * 0.01f, z), new(0.5f, 2.6f));
    }

    void Mark(Vector3 at, Vector2 size)
    {
        var mark = World.New("Mark", Object);
        mark.LocalPosition = at;
        var paint = mark.Add<Decal>();
        (paint.Kind, paint.Size, paint.Color) = (DecalKind.Paint, size, new(0.85f, 0.81f, 0.75f));
    }
}
