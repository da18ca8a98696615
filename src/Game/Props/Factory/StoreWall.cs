namespace Duskline.Game;

/// <summary>
/// A wall across a hall with one doorway. The object lies at the middle of its foot; −z is the outside.
/// </summary>
public sealed class StoreWall : BuiltPiece
{
    public float HalfWidth = 11;
    public float Height = 5.2f;
    public float DoorAt;
    public float DoorHalf = 1.5f;
    public float DoorHeight = 2.7f;
    public Color Wall = new(0.62f, 0.64f, 0.6f);
    const float Thick = 0.24f;
    const uint Frame = 0x454A51;
    const uint Warning = 0xD8AE45;

    protected override void Build(MeshBuilder b)
    {
        float left = DoorAt - DoorHalf,
            right = DoorAt + DoorHalf;
        Part(b, -HalfWidth, left, 0, Height);
        Part(b, right, HalfWidth, 0, Height);
        Part(b, left, right, DoorHeight, Height);
        for (float x = -HalfWidth + 0.9f; x < HalfWidth; x += 2.2f)
            if (x < left - 0.4f || x > right + 0.4f)
                Post(b, x, 0.16f, Height, Frame);
        foreach (float x in (ReadOnlySpan<float>)[left - 0.09f, right + 0.09f])
            Post(b, x, 0.18f, DoorHeight, Warning);
        var lintel = new Vector3(DoorHalf * 2 + 0.36f, 0.2f, Thick + 0.14f);
        b.Box(new(DoorAt, DoorHeight + 0.1f, 0), lintel, Warning, 0.03f, 0.02f);
    }

    static void Post(MeshBuilder b, float x, float width, float height, uint colour) =>
        b.Box(new(x, height / 2, 0), new(width, height, Thick + 0.14f), colour, 0.02f, 0.03f, Sides.Bottom);

    void Part(MeshBuilder b, float from, float to, float bottom, float top)
    {
        b.Box(
            new((from + to) / 2, (bottom + top) / 2, 0),
            new(to - from, top - bottom, Thick),
            Rgb(Wall),
            0.03f,
            0.03f,
            Sides.Bottom
        );
        Solid(b, new(from, bottom, -Thick / 2), new(to, top, Thick / 2));
    }
}
