namespace Duskline.Game;

/// <summary>
/// Cool slabs of concrete with joints, a lane edged in yellow, and rails sunk into it; from its object
/// forwards.
/// </summary>
public sealed class HallFloor : BuiltPiece
{
    public float Length = 60;
    public float HalfWidth = 11;
    public Color Slab = new(0.45f, 0.445f, 0.47f);

    /// <summary>Half the width of the lane for people; 0 = none.</summary>
    public float Lane = 3.4f;

    /// <summary>Where rails cross the hall.</summary>
    public float[] Rails = [];

    // Its shadow would fall below itself.
    public HallFloor() => CastsShadow = false;

    protected override void Build(MeshBuilder b)
    {
        const float top = 0.04f;
        Flat(b, 0, Length / 2, HalfWidth, Length / 2, 0.02f, Vertex.PackColour(0x4B4C55));
        int across = (int)MathF.Round(HalfWidth * 2 / 3.7f);
        float wide = HalfWidth * 2 / across;
        for (float z = 0; z < Length; z += 4)
        for (int i = 0; i < across; i++)
        {
            float x = -HalfWidth + (i + 0.5f) * wide;
            b.Gloss = b.Between(0.1f, 0.35f); // polished by a hundred years of boots
            Flat(
                b, x, z + 2, wide / 2 - 0.025f, 1.975f, top,
                Vertex.PackColour(Rgb(Slab), b.Between(0.88f, 1.1f))
            );
        }
        b.Gloss = 0;
        foreach (float z in Rails)
            foreach (float side in (ReadOnlySpan<float>)[-0.7f, 0.7f])
            {
                Flat(b, 0, z + side, HalfWidth, 0.11f, top + 0.004f, Vertex.PackColour(0x37383F));
                b.Gloss = 0.8f;
                Flat(b, 0, z + side, HalfWidth, 0.04f, top + 0.012f, Vertex.PackColour(0x9AA2A8));
                b.Gloss = 0;
            }
        for (float z = 0.4f; z < Length && Lane > 0; z += 2)
            foreach (int side in (ReadOnlySpan<int>)[-1, 1])
                if (b.Between(0, 1) < 0.86f)
                    Flat(
                        b, side * Lane, z + b.Between(0.8f, 1), 0.07f, b.Between(0.7f, 0.98f), top + 0.006f,
                        Vertex.PackColour(0xCDA648, b.Between(0.85f, 1))
                    );
    }

    static void Flat(MeshBuilder b, float x, float z, float halfX, float halfZ, float y, uint colour) =>
        b.Quad(
            new(x - halfX, y, z - halfZ),
            new(x - halfX, y, z + halfZ),
            new(x + halfX, y, z + halfZ),
            new(x + halfX, y, z - halfZ),
            Vector3.UnitY,
            colour
        );
}
