using static System.MathF;

namespace Duskline.Game;

/// <summary>
/// Rails on sleepers, from its object forwards. One that swings aside over its length makes a set of points
/// with a straight one. Wheels stand 0.07 m lower than elsewhere: the rails lie in the ground.
/// </summary>
public sealed class Track : BuiltPiece
{
    public float Length = 60;

    /// <summary>Metres to the right at its end.</summary>
    public float Aside;

    const float Gauge = 0.75f;
    const float SleeperGap = 0.66f;
    const uint Wood = 0x5E4C40,
        Steel = 0x7E7676,
        Bright = 0xC9BCB0,
        Ballast = 0x8C8078;

    float At(float z)
    {
        float t = z / Length;
        return Aside * t * t * (3 - 2 * t);
    }

    // Its shadow would fall below itself.
    public Track() => CastsShadow = false;

    protected override void Build(MeshBuilder b)
    {
        Bed(b);
        for (float z = SleeperGap / 2; z < Length; z += SleeperGap)
            if (b.Between(0, 1) > 0.04f) // here and there one is gone
                b.Turned(
                    new(At(z), 0.045f, z),
                    b.Between(-0.03f, 0.03f),
                    0,
                    0,
                    () =>
                        b.Box(
                            default,
                            new(2.3f, 0.06f, 0.24f),
                            Wood,
                            0,
                            0.16f,
                            Sides.Bottom | Sides.Left | Sides.Right | Sides.Back
                        )
                );
        Rails(b);
    }

    /// <summary>It is as near as it is far away: sleepers would vanish under his feet.</summary>
    protected override void Lighten(Mesh mesh) { }

    int Parts => Aside == 0 ? 1 : 12;

    void Bed(MeshBuilder b)
    {
        for (int i = 0; i < Parts; i++)
        {
            float z = i * Length / Parts,
                end = (i + 1) * Length / Parts;
            b.Quad(
                new(At(z) - 1.5f, 0.036f, z),
                new(At(end) - 1.5f, 0.036f, end),
                new(At(end) + 1.5f, 0.036f, end),
                new(At(z) + 1.5f, 0.036f, z),
                Vector3.UnitY,
                Vertex.PackColour(Ballast, b.Between(0.97f, 1.03f))
            );
        }
    }

    void Rails(MeshBuilder b)
    {
        for (int i = 0; i < Parts; i++)
            foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            {
                float z = i * Length / Parts,
                    end = (i + 1) * Length / Parts;
                Vector3 a = new(At(z) + side * Gauge, 0.13f, z),
                    c = new(At(end) + side * Gauge, 0.13f, end),
                    half = new(0.035f, 0, 0),
                    down = new(0, -0.1f, 0);
                b.Gloss = 0.5f;
                b.Quad(a - half, c - half, c + half, a + half, Vector3.UnitY, Vertex.PackColour(Bright));
                b.Gloss = 0;
                b.Quad(
                    a - half,
                    c - half,
                    c - half + down,
                    a - half + down,
                    -Vector3.UnitX,
                    Vertex.PackColour(Steel)
                );
                b.Quad(
                    a + half,
                    c + half,
                    c + half + down,
                    a + half + down,
                    Vector3.UnitX,
                    Vertex.PackColour(Steel)
                );
            }
    }
}
