namespace Duskline.Game;

/// <summary>
/// Trusses and what is left of the sheets on them, from its object forwards. Seen from below only, so that
/// the ground under it keeps its light from everywhere; the sun comes in where sheets are gone.
/// </summary>
public sealed class HallRoof : BuiltPiece
{
    public float Length = 12;
    public float HalfWidth = 11;
    public Color Steel = new(0.36f, 0.43f, 0.46f);
    public Color Sheet = new(0.70f, 0.62f, 0.60f);

    /// <summary>Share of the sheets that are gone, left and right of the ridge.</summary>
    public Vector2 Gone = new(0.25f, 0.6f);

    public const float Rise = 3.2f;
    const float Step = 6,
        Skylight = 2.6f;

    float Height(float x) => HallWall.Eaves + Rise * (1 - MathF.Abs(x) / HalfWidth);

    Vector3 On(float x, float z) => new(x, Height(x), z);

    protected override void Build(MeshBuilder b)
    {
        for (float z = 0; z < Length - 0.1f; z += Step)
            Truss(b, z);
        uint steel = Rgb(Steel);
        for (int i = -3; i <= 3; i++)
        {
            float x = i * HalfWidth / 3 * 0.98f;
            b.Box(
                On(x, Length / 2) - new Vector3(0, 0.1f, 0),
                new(0.12f, 0.18f, Length),
                steel,
                0,
                0.03f,
                Sides.Top | Sides.Front | Sides.Back
            );
        }
        Sheets(b);
    }

    void Truss(MeshBuilder b, float z)
    {
        uint steel = Rgb(Steel);
        var hidden = Sides.Top | Sides.Left | Sides.Right;
        float low = HallWall.Eaves + 0.15f;
        b.Box(new(0, low, z), new(HalfWidth * 2, 0.2f, 0.2f), steel, 0, 0.03f, hidden);
        for (int side = -1; side <= 1; side += 2)
        {
            Beam(b, On(side * HalfWidth, z), On(0, z), 0.2f, steel);
            for (int i = 1; i < 4; i++)
            {
                float x = side * HalfWidth * i / 4;
                Beam(b, new(x, low, z), On(x, z), 0.1f, steel);
                Beam(b, new(x, low, z), On(side * HalfWidth * (i - 1) / 4, z), 0.1f, steel);
            }
        }
    }

    // Two faces to see from the front and the back, one from below.
    static void Beam(MeshBuilder b, Vector3 from, Vector3 to, float thick, uint rgb)
    {
        var along = Vector3.Normalize(to - from);
        var across = Vector3.Cross(along, Vector3.UnitZ) * thick / 2;
        var deep = new Vector3(0, 0, thick / 2);
        uint colour = Vertex.PackColour(rgb);
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            var z = deep * side;
            b.Quad(from - across + z, to - across + z, to + across + z, from + across + z, z, colour);
        }
        var under = across.Y > 0 ? -across : across;
        b.Quad(
            from + under - deep,
            to + under - deep,
            to + under + deep,
            from + under + deep,
            under,
            Vertex.PackColour(rgb, 0.9f)
        );
    }

    void Sheets(MeshBuilder b)
    {
        uint sheet = Rgb(Sheet);
        const int rows = 3;
        const float piece = 3;
        float wide = (HalfWidth + 0.5f - Skylight) / rows;
        for (float z = 0; z < Length - 0.1f; z += piece)
            foreach (int side in (ReadOnlySpan<int>)[-1, 1])
                for (int i = 0; i < rows; i++)
                {
                    float torn = b.Between(0, 1),
                        tone = b.Between(0.86f, 1.08f),
                        bent = b.Between(0, 1) < 0.2f ? -0.5f : 0;
                    if (torn < (side < 0 ? Gone.X : Gone.Y))
                        continue;
                    float near = side * (Skylight + i * wide),
                        far = side * (Skylight + (i + 1) * wide);
                    var hang = new Vector3(0, bent, 0);
                    b.Quad(
                        On(near, z) + hang,
                        On(near, z + piece),
                        On(far, z + piece),
                        On(far, z),
                        -Vector3.UnitY,
                        Vertex.PackColour(sheet, tone)
                    );
                }
    }
}
