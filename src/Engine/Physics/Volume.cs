using Jitter2.LinearMath;

namespace Duskline.Engine;

/// <summary>The form of a <see cref="Volume"/>.</summary>
enum VolumeKind : byte
{
    Sphere,
    Box,
    Capsule,
}

/// <summary>A collider's shape in the world, and the exact tests on it.</summary>
partial struct Volume
{
    public VolumeKind Kind;
    public Vector3 Centre;
    public Quaternion Turn;

    /// <summary>Box: half of each edge.</summary>
    public Vector3 Half;

    /// <summary>Sphere and capsule.</summary>
    public float Radius;

    /// <summary>Capsule: half of the inner line, which runs along its own y axis.</summary>
    public float HalfLength;

    /// <summary>The upright box around it, as of the last <see cref="Enclose"/>.</summary>
    public Vector3 Min;
    public Vector3 Max;

    public static Volume Sphere(Vector3 centre, float radius) =>
        new()
        {
            Kind = VolumeKind.Sphere,
            Centre = centre,
            Turn = Quaternion.Identity,
            Radius = radius,
        };

    public static Volume Box(Vector3 centre, Vector3 half, Quaternion turn) =>
        new()
        {
            Kind = VolumeKind.Box,
            Centre = centre,
            Turn = turn,
            Half = half,
        };

    public static Volume Capsule(Vector3 centre, Quaternion turn, float halfLength, float radius) =>
        new()
        {
            Kind = VolumeKind.Capsule,
            Centre = centre,
            Turn = turn,
            HalfLength = halfLength,
            Radius = radius,
        };

    public static Volume Capsule(Vector3 a, Vector3 b, float radius)
    {
        var line = b - a;
        float length = line.Length();
        if (length < 1e-6f)
            return Sphere((a + b) / 2, radius);
        line /= length;
        // The turn that takes "up" to the line; straight down has no single one.
        var turn =
            line.Y < -0.99999f
                ? new Quaternion(1, 0, 0, 0)
                : Quaternion.Normalize(new(line.Z, 0, -line.X, 1 + line.Y));
        return Capsule((a + b) / 2, turn, length / 2, radius);
    }

    /// <summary>Capsule: from the centre to the upper end of the inner line.</summary>
    public readonly Vector3 Arm => Vector3.Transform(new Vector3(0, HalfLength, 0), Turn);

    /// <summary>Works out <see cref="Min"/> and <see cref="Max"/>.</summary>
    public void Enclose()
    {
        var reach = Kind switch
        {
            VolumeKind.Sphere => new Vector3(Radius),
            VolumeKind.Capsule => Vector3.Abs(Arm) + new Vector3(Radius),
            _ => Reach(Half, Turn),
        };
        Min = Centre - reach;
        Max = Centre + reach;
    }

    static Vector3 Reach(Vector3 half, Quaternion turn) =>
        Vector3.Abs(Vector3.Transform(new Vector3(half.X, 0, 0), turn))
        + Vector3.Abs(Vector3.Transform(new Vector3(0, half.Y, 0), turn))
        + Vector3.Abs(Vector3.Transform(new Vector3(0, 0, half.Z), turn));

    /// <summary>The point of the volume nearest to this one; the point itself when it lies inside.</summary>
    public readonly Vector3 ClosestPoint(Vector3 point)
    {
        if (Kind == VolumeKind.Box)
        {
            var local = Vector3.Transform(point - Centre, Quaternion.Conjugate(Turn));
            return Centre + Vector3.Transform(Vector3.Clamp(local, -Half, Half), Turn);
        }
        var core = Centre;
        if (Kind == VolumeKind.Capsule)
        {
            var arm = Arm;
            core += arm * Math.Clamp(Vector3.Dot(point - Centre, arm) / arm.LengthSquared(), -1, 1);
        }
        var away = point - core;
        float distance = away.Length();
        return distance <= Radius ? point : core + away * (Radius / distance);
    }

    public readonly float Size() =>
        Kind switch
        {
            VolumeKind.Box => 8 * Half.X * Half.Y * Half.Z,
            VolumeKind.Sphere => 4 / 3f * MathF.PI * Radius * Radius * Radius,
            _ => MathF.PI * Radius * Radius * (2 * HalfLength + 4 / 3f * Radius),
        };
}

/// <summary>Between our vectors and those of the simulation package.</summary>
static class PackageVectors
{
    public static JVector Package(this Vector3 v) => new(v.X, v.Y, v.Z);

    public static Vector3 Ours(this JVector v) => new(v.X, v.Y, v.Z);

    public static JQuaternion Package(this Quaternion q) => new(q.X, q.Y, q.Z, q.W);

    public static Quaternion Ours(this JQuaternion q) => new(q.X, q.Y, q.Z, q.W);
}
