namespace Duskline.Game;

/// <summary>
/// The end of a factory hall: a brick front with a gate, three high windows and a gear as sign. Stands like a
/// house: the object at the middle of its foot, the side with the sign towards −z.
/// </summary>
public sealed class HallGable : BuiltPiece
{
    public float HalfWidth = 11.3f;
    public float GateAt;
    public float GateHalf = 3.6f;
    public float GateHeight = 4.6f;
    public Color Wall = new(0.79f, 0.51f, 0.39f);
    public Color Inside = new(0.796f, 0.694f, 0.576f);
    public Color Trim = new(0.937f, 0.886f, 0.8f);

    const float Thick = 0.4f;

    float Roof(float x) => HallWall.Eaves + 0.5f + HallRoof.Rise * (1 - MathF.Abs(x) / HalfWidth);

    protected override void Build(MeshBuilder b)
    {
        float left = GateAt - GateHalf,
            right = GateAt + GateHalf;
        const float sill = 5.6f,
            head = 9.1f;
        Part(b, -HalfWidth, left, 0, sill);
        Part(b, right, HalfWidth, 0, sill);
        Part(b, left, right, GateHeight, sill);
        // Three windows, the middle one higher; what is between and above them.
        float x = -HalfWidth;
        foreach (
            var (from, to, top) in ((float, float, float)[])
                [(-7.4f, -4.2f, head - 0.8f), (-2.1f, 2.1f, head + 0.7f), (4.2f, 7.4f, head - 0.8f)]
        )
        {
            Pier(b, x, from, sill);
            Pier(b, from, to, top);
            Bars(b, from, to, sill, top);
            b.Box(
                new((from + to) / 2, sill, -0.06f),
                new(to - from + 0.4f, 0.18f, 0.3f),
                Rgb(Trim),
                0.03f,
                0.02f,
                Sides.Back
            );
            x = to;
        }
        Pier(b, x, HalfWidth, sill);
        Gate(b, left, right);
        Ornament(b);
    }

    void Part(MeshBuilder b, float x0, float x1, float y0, float y1)
    {
        if (x1 - x0 < 0.01f)
            return;
        Solid(b, new(x0, y0, 0), new(x1, y1, Thick));
        b.Quad(
            new(x0, y0, 0),
            new(x1, y0, 0),
            new(x1, y1, 0),
            new(x0, y1, 0),
            -Vector3.UnitZ,
            Vertex.PackColour(Rgb(Wall))
        );
        b.Quad(
            new(x0, y0, Thick),
            new(x1, y0, Thick),
            new(x1, y1, Thick),
            new(x0, y1, Thick),
            Vector3.UnitZ,
            Vertex.PackColour(Rgb(Inside))
        );
        uint edge = Vertex.PackColour(Rgb(Trim), 0.94f);
        foreach (var (x, way) in ((float, float)[])[(x0, -1), (x1, 1)])
            b.Quad(new(x, y0, 0), new(x, y1, 0), new(x, y1, Thick), new(x, y0, Thick), new(way, 0, 0), edge);
        if (y0 > 0)
            b.Quad(
                new(x0, y0, 0),
                new(x1, y0, 0),
                new(x1, y0, Thick),
                new(x0, y0, Thick),
                -Vector3.UnitY,
                edge
            );
    }

    /// <summary>From a height up to the slope of the roof, which may turn at the ridge.</summary>
    void Pier(MeshBuilder b, float x0, float x1, float from)
    {
        if (x0 < 0 && x1 > 0)
        {
            Pier(b, x0, 0, from);
            Pier(b, 0, x1, from);
            return;
        }
        Solid(b, new(x0, from, 0), new(x1, (Roof(x0) + Roof(x1)) / 2, Thick));
        foreach (var (z, way, colour) in ((float, float, Color)[])[(0, -1, Wall), (Thick, 1, Inside)])
            b.Quad(
                new(x0, from, z),
                new(x1, from, z),
                new(x1, Roof(x1), z),
                new(x0, Roof(x0), z),
                new(0, 0, way),
                Vertex.PackColour(Rgb(colour))
            );
        uint edge = Vertex.PackColour(Rgb(Trim), 0.94f);
        foreach (var (x, way) in ((float, float)[])[(x0, -1), (x1, 1)])
            b.Quad(
                new(x, from, 0),
                new(x, Roof(x), 0),
                new(x, Roof(x), Thick),
                new(x, from, Thick),
                new(way, 0, 0),
                edge
            );
        b.Quad(
            new(x0, from, 0),
            new(x1, from, 0),
            new(x1, from, Thick),
            new(x0, from, Thick),
            -Vector3.UnitY,
            edge
        );
    }

    static void Bars(MeshBuilder b, float x0, float x1, float y0, float y1)
    {
        for (int i = 1; i < 3; i++)
            b.Box(
                new(x0 + (x1 - x0) * i / 3, (y0 + y1) / 2, Thick / 2),
                new(0.08f, y1 - y0, 0.06f),
                0x3E4650,
                0,
                0,
                Sides.Top | Sides.Bottom
            );
        for (float y = y0 + 1.1f; y < y1 - 0.4f; y += 1.1f)
            b.Box(
                new((x0 + x1) / 2, y, Thick / 2),
                new(x1 - x0, 0.08f, 0.06f),
                0x3E4650,
                0,
                0,
                Sides.Left | Sides.Right
            );
    }

    void Gate(MeshBuilder b, float left, float right)
    {
        uint trim = Rgb(Trim);
        foreach (float x in (ReadOnlySpan<float>)[left - 0.22f, right + 0.22f])
        {
            b.Box(
                new(x, GateHeight / 2, Thick / 2),
                new(0.5f, GateHeight, Thick + 0.24f),
                trim,
                0.04f,
                0.02f,
                Sides.Bottom | Sides.Top
            );
            for (int i = 0; i < 5; i++)
                b.Box(
                    new(x, 0.18f + i * 0.3f, Thick / 2),
                    new(0.54f, 0.3f, Thick + 0.28f),
                    i % 2 == 0 ? 0xD8AE45u : 0x34363Cu,
                    0,
                    0.03f,
                    Sides.Bottom | Sides.Top
                );
        }
        b.Box(
            new(GateAt, GateHeight + 0.2f, Thick / 2),
            new(GateHalf * 2 + 1.1f, 0.44f, Thick + 0.3f),
            trim,
            0.05f,
            0.02f
        );
        // Sliding doors, pushed aside for good.
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            float x = GateAt + side * (GateHalf + 1.9f);
            b.Box(new(x, 2.2f, -0.14f), new(3, 4.3f, 0.1f), 0x7F9A9A, 0.03f, 0.04f, Sides.Bottom);
            for (int i = -1; i <= 1; i++)
                b.Box(
                    new(x + i * 1.2f, 2.2f, -0.21f),
                    new(0.16f, 4.1f, 0.06f),
                    0x6C8588,
                    0,
                    0.03f,
                    Sides.Bottom | Sides.Back
                );
        }
        b.Box(new(GateAt, 4.5f, -0.2f), new(GateHalf * 2 + 7.4f, 0.16f, 0.16f), 0x454A51, 0, 0.03f);
    }

    void Ornament(MeshBuilder b)
    {
        uint trim = Rgb(Trim);
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            Vector3 low = new(side * HalfWidth, Roof(HalfWidth) + 0.1f, Thick / 2),
                high = new(0, Roof(0) + 0.1f, Thick / 2);
            b.Bar(low, high, 0.32f, 0.32f, 4, trim, false);
            b.Box(
                new(side * (HalfWidth - 0.3f), 5, Thick / 2),
                new(0.7f, 10, Thick + 0.2f),
                Rgb(Wall),
                0.04f,
                0.02f,
                Sides.Bottom
            );
        }
        var hub = new Vector3(0, Roof(0) + 0.9f, Thick / 2);
        for (int i = 0; i < 8; i++)
            b.Turned(
                hub,
                0,
                0,
                i * MathF.PI / 4,
                () => b.Box(new(0, 0.85f, 0), new(0.34f, 0.4f, 0.3f), 0xD8AE45, 0.03f, 0.02f)
            );
        b.Bar(hub - new Vector3(0, 0, 0.14f), hub + new Vector3(0, 0, 0.14f), 0.72f, 0.72f, 12, 0xD8AE45);
        b.Bar(hub - new Vector3(0, 0, 0.18f), hub + new Vector3(0, 0, 0.18f), 0.34f, 0.34f, 10, trim);
    }
}
