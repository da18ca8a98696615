using static System.MathF;

namespace Duskline.Game;

/// <summary>
/// Stones, bricks and papers strewn over an area, thicker at its right and left edges. They are drawn as one
/// mesh, and not at all far away on simple machines.
/// </summary>
public sealed class Rubble : BuiltPiece
{
    /// <summary>Half the area, in metres.</summary>
    public Vector2 Area = new(6.6f, 10);
    public int Stones = 60;
    public int Bricks = 20;
    public int Papers = 15;
    public float Size = 0.2f;

    /// <summary>
    /// So far from the middle of the road the pavement begins, and all lies higher. 0 = level ground.
    /// </summary>
    public float Kerb;

    protected override void Build(MeshBuilder b)
    {
        Vector3 Somewhere(float edge)
        {
            float x = b.Between(-1, 1);
            return new(Sign(x) * Pow(Abs(x), edge) * Area.X, 0, b.Between(-1, 1) * Area.Y);
        }
        for (int i = 0; i < Stones; i++)
        {
            float size = Size * b.Between(0.4f, 1.6f);
            var at = Somewhere(0.45f);
            b.Turned(at + new Vector3(0, size * 0.15f + Step(at), 0), b.Between(0, 6), 0, 0, () =>
                b.Rock(default, new Vector3(1, 0.75f, 0.9f) * size, 0xA0958A));
        }
        for (int i = 0; i < Bricks; i++)
        {
            var at = Somewhere(0.6f);
            b.Turned(at + new Vector3(0, 0.06f + Step(at), 0), b.Between(0, 6), 0, 0, () =>
                b.Box(default, new(0.24f, 0.1f, 0.12f), 0x9A5A45, 0, 0.1f, Sides.Bottom));
        }
        for (int i = 0; i < Papers; i++)
        {
            var at = Somewhere(1);
            b.Turned(
                at + new Vector3(0, 0.07f + Step(at), 0),
                b.Between(0, 6),
                b.Between(-0.1f, 0.1f),
                0,
                () =>
                    b.Quad(
                        new(-0.1f, 0, -0.14f),
                        new(-0.1f, 0.01f, 0.14f),
                        new(0.1f, 0.03f, 0.14f),
                        new(0.1f, 0, -0.14f),
                        Vector3.UnitY,
                        Vertex.PackColour(0xE6DCC8, 0.9f)
                    )
            );
        }
    }

    // Where the kerb runs through it depends on its place.
    protected override string Numbers() => $"{base.Numbers()}|{Object.Position.X:0.0}|{Object.Euler.Y:0}";

    // The pavement lies higher than the road.
    float Step(Vector3 at) => Kerb > 0 && Abs(Object.ToWorld(at).X) > Kerb ? 0.12f : 0;
}
