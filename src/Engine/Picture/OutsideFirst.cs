namespace Duskline.Engine;

/// <summary>
/// Puts the triangles on a mesh's outside before those within its folds. Seen from anywhere, the former then hide the
/// latter before these are painted: a soldier's pack his back, a press its own inside.
/// </summary>
static class OutsideFirst
{
    /// <summary>Few enough to keep neighbours together: they share corners that need to be reckoned only once.</summary>
    const int Shells = 16;

    /// <summary>Less has no folds.</summary>
    const int Fewest = 60;

    public static void Sort(Vertex[] vertices, uint[] indices, Vector3 centre, float radius)
    {
        int count = indices.Length / 3;
        if (count < Fewest)
            return;
        var shells = new byte[count];
        Span<int> next = stackalloc int[Shells + 1];
        next.Clear();
        for (int i = 0; i < count; i++)
            next[(shells[i] = (byte)Shell(i)) + 1]++;
        for (int i = 1; i < Shells; i++)
            next[i] += next[i - 1];
        uint[] old = [.. indices];
        for (int i = 0; i < count; i++)
            old.AsSpan(i * 3, 3).CopyTo(indices.AsSpan(next[shells[i]]++ * 3, 3));

        int Shell(int triangle)
        {
            Vector3 a = vertices[indices[triangle * 3]].Position,
                b = vertices[indices[triangle * 3 + 1]].Position,
                c = vertices[indices[triangle * 3 + 2]].Position;
            var normal = Vector3.Cross(b - a, c - a);
            float outwards = Vector3.Dot(normal, (a + b + c) / 3 - centre) / Math.Max(normal.Length() * radius, 1e-12f);
            return Math.Clamp((int)((1 - outwards) / 2 * Shells), 0, Shells - 1);
        }
    }
}
