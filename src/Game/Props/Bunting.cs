namespace Duskline.Game;

/// <summary>
/// A cable across the street with little flags, or with washing. It hangs from its object to <see
/// cref="End"/>.
/// </summary>
public sealed class Bunting : BuiltPiece
{
    public Vector3 End = new(14, -1.5f, 2.5f);
    public float Sag = 1.4f;
    public bool Washing;

    static readonly uint[] cloths = [0xD8553A, 0xE9DCC2, 0x2F7F86, 0xE3A93F, 0x6F7F9C];

    const int Parts = 20;
    const uint Cable = 0x25222A;
    const float Thickness = 0.03f;

    Vector3 At(float t) => End * t - new Vector3(0, Sag * 4 * t * (1 - t), 0);

    protected override void Build(MeshBuilder b) => Hang(b, Thickness);

    /// <summary>With a thicker cable, or it would be a row of dots.</summary>
    protected override void Lighten(Mesh mesh) => mesh.Tiny = Shape(b => Hang(b, Thickness * 1.4f));

    void Hang(MeshBuilder b, float thickness)
    {
        HangCloths(b);
        for (int i = 0; i < Parts; i++)
            b.Bar(At(i / (float)Parts), At((i + 1f) / Parts), thickness, thickness, 3, Cable, false);
    }

    void HangCloths(MeshBuilder b)
    {
        for (int i = 0; i < Parts; i++)
        {
            if (i % 2 == 0 || b.Between(0, 1) > 0.85f)
                continue;
            Vector3 a = At(i / (float)Parts),
                c = At((i + 0.9f) / Parts);
            var down = new Vector3(0, Washing ? -b.Between(0.7f, 1.1f) : -0.5f, b.Between(0.05f, 0.3f));
            uint colour = Vertex.PackColour(cloths[b.Pick(cloths.Length)]);
            foreach (int side in (ReadOnlySpan<int>)[-1, 1])
                if (Washing)
                    b.Quad(a, c, c + down, a + down, new(0, 0, side), colour);
                else
                    b.Triangle(a, c, (a + c) / 2 + down, new(0, 0, side), colour);
        }
    }
}
