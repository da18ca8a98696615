namespace Duskline.Engine;

/// <summary>A smooth way through some points, for what drives or flies along it.</summary>
/// <remarks>
/// Each stretch between two points takes the same share of the way: who follows it brakes where they lie closer.
/// </remarks>
public sealed class Spline : Component
{
    /// <summary>As this object sees them.</summary>
    public List<Vector3> Points = [];

    /// <summary>The place in the world at 0 (the first point) to 1 (the last).</summary>
    public Vector3 At(float t)
    {
        if (Points.Count < 2)
            return Points.Count == 0 ? Object.Position : Object.ToWorld(Points[0]);
        var (from, share) = Stretch(t);
        var (a, b) = (Points[from], Points[from + 1]);
        float s2 = share * share;
        float s3 = s2 * share;
        return Object.ToWorld(
            (2 * s3 - 3 * s2 + 1) * a
                + (s3 - 2 * s2 + share) * Slope(from)
                + (3 * s2 - 2 * s3) * b
                + (s3 - s2) * Slope(from + 1)
        );
    }

    /// <summary>Where it leads there, in the world; longer where the points lie further apart.</summary>
    public Vector3 Direction(float t)
    {
        if (Points.Count < 2)
            return Vector3.Zero;
        var (from, share) = Stretch(t);
        float s2 = share * share;
        var local =
            6 * (share - s2) * (Points[from + 1] - Points[from])
            + (3 * s2 - 4 * share + 1) * Slope(from)
            + (3 * s2 - 2 * share) * Slope(from + 1);
        return Object.ToWorld(local) - Object.Position;
    }

    (int From, float Share) Stretch(float t)
    {
        float at = Maths.Clamp01(t) * (Points.Count - 1);
        int from = Math.Min((int)at, Points.Count - 2);
        return (from, at - from);
    }

    /// <summary>At a point the way runs as from the one before it to the one after it.</summary>
    Vector3 Slope(int point)
    {
        int before = Math.Max(point - 1, 0);
        int after = Math.Min(point + 1, Points.Count - 1);
        return (Points[after] - Points[before]) / (after - before);
    }
}
