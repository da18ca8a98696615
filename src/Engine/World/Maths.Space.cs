namespace Duskline.Engine;

/// <remarks>Left-handed: y up, +z forward, +x right. Euler angles are pitch, yaw, roll in degrees.</remarks>
public static partial class Maths
{
    /// <summary>The same place but for rounding.</summary>
    public static bool Same(Vector3 a, Vector3 b) => Vector3.DistanceSquared(a, b) < 1e-10f;

    /// <summary>Length 1, or zero for what is too short to have a direction.</summary>
    public static Vector3 Normalize(Vector3 vector)
    {
        float length = vector.Length();
        return length > 1e-5f ? vector / length : Vector3.Zero;
    }

    /// <summary>Degrees between two directions, 0 to 180.</summary>
    public static float Angle(Vector3 a, Vector3 b)
    {
        float lengths = MathF.Sqrt(a.LengthSquared() * b.LengthSquared());
        return lengths < 1e-15f
            ? 0
            : MathF.Acos(Math.Clamp(Vector3.Dot(a, b) / lengths, -1, 1)) * RadiansToDegrees;
    }

    /// <summary>Degrees between two turns.</summary>
    public static float Angle(Quaternion a, Quaternion b)
    {
        float dot = Math.Min(Math.Abs(Quaternion.Dot(a, b)), 1);
        return dot > 1 - 1e-6f ? 0 : 2 * MathF.Acos(dot) * RadiansToDegrees;
    }

    public static Vector3 Lerp(Vector3 from, Vector3 to, float share) =>
        Vector3.Lerp(from, to, Clamp01(share));

    public static Quaternion Slerp(Quaternion from, Quaternion to, float share) =>
        Quaternion.Slerp(from, to, Clamp01(share));

    public static Vector3 MoveTowards(Vector3 current, Vector3 target, float most)
    {
        var way = target - current;
        float length = way.Length();
        return length <= most || length == 0 ? target : current + way / length * most;
    }

    public static Quaternion RotateTowards(Quaternion current, Quaternion target, float mostDegrees)
    {
        float angle = Angle(current, target);
        return angle <= mostDegrees ? target : Quaternion.Slerp(current, target, mostDegrees / angle);
    }

    /// <summary>Roll first, then pitch, then yaw.</summary>
    public static Quaternion FromEuler(Vector3 degrees)
    {
        var radians = degrees * DegreesToRadians;
        return Quaternion.CreateFromYawPitchRoll(radians.Y, radians.X, radians.Z);
    }

    public static Quaternion FromEuler(float pitch, float yaw, float roll) =>
        FromEuler(new(pitch, yaw, roll));

    /// <summary>
    /// Each angle in 0..360. Straight up or down, all turning about the vertical counts as yaw.
    /// </summary>
    public static Vector3 ToEuler(Quaternion rotation)
    {
        var forward = Vector3.Transform(Vector3.UnitZ, rotation);
        var right = Vector3.Transform(Vector3.UnitX, rotation);
        float level = MathF.Sqrt(forward.X * forward.X + forward.Z * forward.Z);
        float pitch = MathF.Atan2(-forward.Y, level);
        if (level < 1e-4f)
            return InCircle(new(pitch, MathF.Atan2(-right.Z, right.X), 0));
        var up = Vector3.Transform(Vector3.UnitY, rotation);
        return InCircle(new(pitch, MathF.Atan2(forward.X, forward.Z), MathF.Atan2(right.Y, up.Y)));
    }

    /// <summary>The turn that makes +z look along the direction.</summary>
    public static Quaternion LookRotation(Vector3 forward, Vector3? up = null)
    {
        var z = Normalize(forward);
        if (z == Vector3.Zero)
            return Quaternion.Identity;
        var x = Normalize(Vector3.Cross(up ?? Vector3.UnitY, z));
        if (x == Vector3.Zero)
            return FromTo(Vector3.UnitZ, z);
        var y = Vector3.Cross(z, x);
        var axes = new Matrix4x4(x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1);
        return Quaternion.CreateFromRotationMatrix(axes);
    }

    /// <summary>The shortest turn from one direction to another.</summary>
    public static Quaternion FromTo(Vector3 from, Vector3 to)
    {
        var (a, b) = (Normalize(from), Normalize(to));
        if (a == Vector3.Zero || b == Vector3.Zero)
            return Quaternion.Identity;
        float dot = Vector3.Dot(a, b);
        if (dot > -1 + 1e-6f)
            return Quaternion.Normalize(new Quaternion(Vector3.Cross(a, b), 1 + dot));
        // Straight back: any axis across will do.
        var across = Math.Abs(a.X) < 0.9f ? Vector3.Cross(Vector3.UnitX, a) : Vector3.Cross(Vector3.UnitY, a);
        return Quaternion.CreateFromAxisAngle(Vector3.Normalize(across), MathF.PI);
    }

    /// <summary>Part by part; what is divided by 0 stays.</summary>
    internal static Vector3 Divide(Vector3 value, Vector3 by) =>
        value / new Vector3(by.X == 0 ? 1 : by.X, by.Y == 0 ? 1 : by.Y, by.Z == 0 ? 1 : by.Z);

    static Vector3 InCircle(Vector3 radians)
    {
        var degrees = radians * RadiansToDegrees;
        return new(Positive(degrees.X), Positive(degrees.Y), Positive(degrees.Z));

        // A hair below 0 is 0, not 359.9999.
        static float Positive(float angle) =>
            angle >= 0 ? angle
            : angle > -1e-4f ? 0
            : angle + 360;
    }
}
