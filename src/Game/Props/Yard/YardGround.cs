namespace Duskline.Game;

/// <summary>Gravel with a paved way through it, from its object forwards; the way may wind.</summary>
public sealed class YardGround : BuiltPiece
{
    public float Length = 60;
    public float HalfWidth = 24;

    /// <summary>Half of the paved way's width.</summary>
    public float Way = 3.4f;

    /// <summary>Where the middle of the way lies: x and z, from near to far.</summary>
    public Vector2[] Along = [];

    const float Slab = 2;

    // Its shadow would fall below itself.
    public YardGround() => CastsShadow = false;

    protected override void Build(MeshBuilder b)
    {
        const float field = 8;
        for (float z = 0; z < Length; z += field)
        for (float x = -HalfWidth; x < HalfWidth; x += field)
            Face(
                b, x, z, MathF.Min(field, HalfWidth - x), MathF.Min(field, Length - z), 0.03f, 0x7C716B, 0.03f
            );
        for (float z = 0; z < Length; z += Slab)
        for (int i = 0; i < 3; i++)
        {
            float width = Way * 2 / 3;
            if (b.Between(0, 1) > 0.05f) // a slab is missing here and there
                Face(
                    b, MiddleAt(z + Slab / 2) - Way + i * width, z, width - 0.05f, Slab - 0.05f, 0.05f,
                    0x8E8580, 0.07f
                );
        }
    }

    static void Face(
        MeshBuilder b, float x, float z, float wide, float deep, float y, uint rgb, float jitter
    ) =>
        b.Quad(
            new(x, y, z),
            new(x, y, z + deep),
            new(x + wide, y, z + deep),
            new(x + wide, y, z),
            Vector3.UnitY,
            Vertex.PackColour(rgb, b.Between(1 - jitter, 1 + jitter))
        );

    float MiddleAt(float z)
    {
        for (int i = 1; i < Along.Length; i++)
            if (z <= Along[i].Y)
                return Maths.Remap(z, Along[i - 1].Y, Along[i].Y, Along[i - 1].X, Along[i].X);
        return Along.Length == 0 ? 0 : Along[^1].X;
    }
}
