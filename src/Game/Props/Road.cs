namespace Duskline.Game;

/// <summary>
/// A straight street along z with kerbs and paving stones on both sides, from its object forwards.
/// </summary>
public sealed class Road : BuiltPiece
{
    public float Length = 60;
    public float HalfWidth = 4.5f;
    public float Pavement = 2.3f;

    // Its shadow would fall below itself.
    public Road() => CastsShadow = false;

    protected override void Build(MeshBuilder b)
    {
        var hidden = Sides.Bottom | Sides.Front | Sides.Back;
        for (float z = 0; z < Length; z += 4)
            foreach (int side in (ReadOnlySpan<int>)[-1, 1])
                b.Quad(
                    new(side * HalfWidth, 0, z),
                    new(side * HalfWidth, 0, z + 4),
                    new(0, 0.05f, z + 4),
                    new(0, 0.05f, z),
                    Vector3.UnitY,
                    Vertex.PackColour(0x6B6769, b.Between(0.97f, 1.03f))
                );
        for (float z = 0; z < Length; z += 2)
            foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            {
                b.Box(
                    new(side * (HalfWidth + 0.12f), 0.07f, z + 1),
                    new(0.26f, 0.2f, 2),
                    0xA9A198,
                    0.03f,
                    0.06f,
                    hidden
                );
                float stone = Pavement / 2;
                for (int i = 0; i < 2; i++)
                    b.Quad(
                        new(side * (HalfWidth + 0.25f + i * stone), 0.14f, z),
                        new(side * (HalfWidth + 0.25f + i * stone), 0.14f, z + 1.97f),
                        new(side * (HalfWidth + 0.23f + (i + 1) * stone), 0.14f, z + 1.97f),
                        new(side * (HalfWidth + 0.23f + (i + 1) * stone), 0.14f, z),
                        Vector3.UnitY,
                        Vertex.PackColour(0x94897F, b.Between(0.91f, 1.09f))
                    );
            }
        // Dark joints between the stones, and under the houses.
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            b.Quad(
                new(side * HalfWidth, 0.12f, 0),
                new(side * HalfWidth, 0.12f, Length),
                new(side * (HalfWidth + Pavement + 8), 0.12f, Length),
                new(side * (HalfWidth + Pavement + 8), 0.12f, 0),
                Vector3.UnitY,
                Vertex.PackColour(0x5F564F)
            );
    }
}
