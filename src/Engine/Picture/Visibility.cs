using System.Runtime.CompilerServices;

namespace Duskline.Engine;

/// <summary>
/// Finds out which triangles of a mesh can be seen from outside: it is drawn from all around, very small.
/// </summary>
sealed class Visibility
{
    /// <summary>Pixels.</summary>
    const int Size = 32;

    /// <summary>Parts of the mesh's size: how far a triangle may lie behind what was drawn at its middle.</summary>
    const float Slack = 0.03f;

    /// <summary>From so many directions on a triangle counts fully.</summary>
    const float Enough = 4;

    // Most of what stands in the world is seen from eye level, also below porches, and from above.
    static readonly Vector3[] directions =
    [
        .. Enumerable.Range(0, 8).Select(i => Towards(i * MathF.PI / 4 + 0.2f, 0.1f)),
        .. Enumerable.Range(0, 4).Select(i => Towards(i * MathF.PI / 2 + 0.6f, -1)),
        Towards(0.5f, 4),
        Towards(2.4f, 1),
    ];

    readonly Mesh mesh;
    readonly Vector3[] corners;
    readonly float[] depths = new float[Size * Size];

    static Vector3 Towards(float turn, float rise) =>
        Vector3.Normalize(new(MathF.Sin(turn), rise, MathF.Cos(turn)));

    /// <summary>For each triangle, 0 to 1.</summary>
    public static float[] Of(Mesh mesh)
    {
        var looks = new Visibility(mesh);
        var seen = new float[mesh.Indices.Length / 3];
        foreach (var direction in directions)
            looks.From(direction, seen);
        return seen;
    }

    Visibility(Mesh mesh)
    {
        this.mesh = mesh;
        corners = new Vector3[mesh.Vertices.Length];
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void From(Vector3 direction, float[] seen)
    {
        var right = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, direction));
        var up = Vector3.Cross(direction, right);
        float scale = Size / (mesh.Radius * 2.02f);
        for (int i = 0; i < corners.Length; i++)
        {
            var at = (mesh.Vertices[i].Position - mesh.Centre) * scale;
            corners[i] = new(
                Vector3.Dot(at, right) + Size / 2f,
                Size / 2f - Vector3.Dot(at, up),
                Vector3.Dot(at, direction)
            );
        }
        Array.Fill(depths, float.MaxValue);
        for (int t = 0; t < seen.Length; t++)
            Draw(t);
        for (int t = 0; t < seen.Length; t++)
        {
            var (a, b, c) = Corners(t);
            if (Facing(a, b, c) <= 0)
                continue;
            var middle = (a + b + c) / 3;
            // A wall's foot may be hidden, and its middle with it.
            if (IsSeen(middle) || IsSeen((middle + a) / 2) || IsSeen((middle + b) / 2) || IsSeen((middle + c) / 2))
                seen[t] = Math.Min(1, seen[t] + 1 / Enough);
        }
    }

    bool IsSeen(Vector3 at) => at.Z <= depths[(int)at.Y * Size + (int)at.X] + Slack * Size / 2;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    (Vector3, Vector3, Vector3) Corners(int t) =>
        (corners[mesh.Indices[t * 3]], corners[mesh.Indices[t * 3 + 1]], corners[mesh.Indices[t * 3 + 2]]);

    /// <summary>Twice its area on the picture; below 0 it shows its back.</summary>
    static float Facing(Vector3 a, Vector3 b, Vector3 c) =>
        (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void Draw(int t)
    {
        var (a, b, c) = Corners(t);
        float area = Facing(a, b, c);
        if (area <= 1e-6f)
            return;
        var low = Vector3.Min(a, Vector3.Min(b, c));
        var high = Vector3.Max(a, Vector3.Max(b, c));
        for (int y = (int)MathF.Ceiling(low.Y - 0.5f); y < high.Y - 0.5f; y++)
        for (int x = (int)MathF.Ceiling(low.X - 0.5f); x < high.X - 0.5f; x++)
        {
            var at = new Vector3(x + 0.5f, y + 0.5f, 0);
            float shareA = Facing(at, b, c) / area,
                shareB = Facing(a, at, c) / area,
                shareC = 1 - shareA - shareB;
            if (shareA < 0 || shareB < 0 || shareC < 0)
                continue;
            ref float depth = ref depths[y * Size + x];
            depth = Math.Min(depth, shareA * a.Z + shareB * b.Z + shareC * c.Z);
        }
    }
}
