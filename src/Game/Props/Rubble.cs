using static System.MathF;

namespace Duskline.Game;

/// <summary>
/// Stones, bricks and papers strewn over an area, thicker at its right and left edges. They are drawn as one mesh.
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
    /// So far from its middle, which is that of the road, the pavement begins, and all lies higher. 0 = level ground.
    /// </summary>
    public float Kerb;

    protected override void Build(MeshBuilder b)
    {
        var stones = Places(b, Stones, edge: 0.45f, high: 0.15f * Size);
        var bricks = Places(b, Bricks, edge: 0.6f, high: 0.06f);
        var papers = Places(b, Papers, edge: 1, high: 0.07f);
        foreach (var (at, turn, part) in stones)
            b.Turned(at, turn, 0, 0, () =>
                b.Rock(default, new Vector3(1, 0.75f, 0.9f) * Size * (0.4f + 1.2f * part), 0xA0958A));
        foreach (var (at, turn, _) in bricks)
            b.Turned(at, turn, 0, 0, () =>
                b.Box(default, new(0.24f, 0.1f, 0.12f), 0x96695A, 0, 0.1f, Sides.Bottom));
        foreach (var (at, turn, part) in papers)
            b.Turned(at, turn, 0.2f * part - 0.1f, 0, () => Paper(b));
    }

    static void Paper(MeshBuilder b) =>
        b.Quad(
            new(-0.1f, 0, -0.14f),
            new(-0.1f, 0.01f, 0.14f),
            new(0.1f, 0.03f, 0.14f),
            new(0.1f, 0, -0.14f),
            Vector3.UnitY,
            Vertex.PackColour(0xE6DCC8, 0.9f)
        );

    /// <summary>
    /// Where things lie, how they are turned, and a number from 0 to 1 that tells each from the others.
    /// </summary>
    (Vector3 At, float Turn, float Part)[] Places(MeshBuilder b, int count, float edge, float high)
    {
        var places = new (Vector3, float, float)[count];
        foreach (ref var place in places.AsSpan())
        {
            float x = b.Between(-1, 1);
            var at = new Vector3(Sign(x) * Pow(Abs(x), edge) * Area.X, 0, b.Between(-1, 1) * Area.Y);
            place = (at with { Y = high + Step(at) }, b.Between(0, 6), b.Between(0, 1));
        }
        return places;
    }

    // The pavement lies higher than the road.
    float Step(Vector3 at) => Kerb > 0 && Abs(at.X) > Kerb ? 0.12f : 0;
}
