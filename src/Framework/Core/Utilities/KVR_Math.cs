namespace quillmoor.bridge.runtime;

/// <summary>Numbers, curves and angles that several packages share. Angles are in degrees.</summary>
public static partial class KVR_Math
{
    public static class Constants
    {
        public const float Tau = 6.2831855f;
        public const float HalfPi = 1.5707964f;
        public const float QuarterPi = 0.7853982f;
        public const float Sqrt2 = 1.4142135f;
        public const float Sqrt3 = 1.7320508f;
        public const float GoldenRatio = 1.618034f;
    }

    const float Degree = 0.017453292f;

    static (float Sin, float Cos) SinCos(float degrees) => MathF.SinCos(degrees * Degree);

    static bool IsZero(Vector3 v) => v.LengthSquared() < 1e-10f;

    static Vector3 Direction(Vector3 v) => v.Length() is > 1e-5f and var length ? v / length : Vector3.Zero;

    static float Clamp01(float t) => Math.Clamp(t, 0, 1);

    // ---- Mapping

    /// <summary>Moves a value from one range to another, also beyond the ends.</summary>
    public static float Remap(float from, float fromMin, float fromMax, float toMin, float toMax) =>
        (from - fromMin) / (fromMax - fromMin) * (toMax - toMin) + toMin;

    public static float Percentage(float value, float min, float max) =>
        Math.Abs(max - min) < float.Epsilon ? 0 : Clamp01((value - min) / (max - min));

    public static float PercentageToValue(float percent, float min, float max) =>
        min + (max - min) * Clamp01(percent);

    public static float EaseInOut(float t, bool easeIn)
    {
        t = Clamp01(t);
        return easeIn ? t * t : 1 - (1 - t) * (1 - t);
    }

    // ---- Curves

    /// <summary>An arc from start to end. Beyond the end it stays there and goes on falling.</summary>
    public static Vector3 Parabola(Vector3 start, Vector3 end, float height, float t) =>
        Vector3.Lerp(start, end, Clamp01(t)) + new Vector3(0, 4 * height * t * (1 - t), 0);

    public static Vector2 Parabola(Vector2 start, Vector2 end, float height, float t) =>
        Vector2.Lerp(start, end, Clamp01(t)) + new Vector2(0, 4 * height * t * (1 - t));

    public static Vector3 QuadraticBezier(Vector3 p0, Vector3 p1, Vector3 p2, float t)
    {
        t = Clamp01(t);
        float u = 1 - t;
        return u * u * p0 + 2 * u * t * p1 + t * t * p2;
    }

    public static Vector3 CubicBezier(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t)
    {
        t = Clamp01(t);
        float u = 1 - t;
        return u * u * u * p0 + 3 * u * u * t * p1 + 3 * u * t * t * p2 + t * t * t * p3;
    }

    // ---- Vectors and angles

    public static Vector3 RotateVectorX(Vector3 v, float angle)
    {
        var (sin, cos) = SinCos(angle);
        return new(v.X, v.Y * cos - v.Z * sin, v.Y * sin + v.Z * cos);
    }

    public static Vector3 RotateVectorY(Vector3 v, float angle)
    {
        var (sin, cos) = SinCos(angle);
        return new(v.X * cos - v.Z * sin, v.Y, v.X * sin + v.Z * cos);
    }

    public static Vector3 RotateVectorZ(Vector3 v, float angle)
    {
        var (sin, cos) = SinCos(angle);
        return new(v.X * cos - v.Y * sin, v.X * sin + v.Y * cos, v.Z);
    }

    public static Vector3 ProjectVector(Vector3 v, Vector3 onto)
    {
        float size = onto.LengthSquared();
        return size < float.Epsilon ? Vector3.Zero : onto * Vector3.Dot(v, onto) / size;
    }

    public static Vector3 SmoothMoveVector(Vector3 current, Vector3 target, float maxDistance)
    {
        var way = target - current;
        return way.Length() < maxDistance ? target : current + Direction(way) * maxDistance;
    }

    /// <summary>The same angle within 0 to 360.</summary>
    public static float NormalizeAngle(float angle)
    {
        angle %= 360;
        return angle < 0 ? angle + 360 : angle;
    }

    public static float ClampAngle(float angle) => NormalizeAngle(angle);

    /// <summary>The shortest turn from the first angle to the second.</summary>
    public static float AngleDifference(float angle1, float angle2)
    {
        float turn = (angle2 - angle1) % 360;
        if (turn > 180)
            turn -= 360;
        return turn < -180 ? turn + 360 : turn;
    }

    public static Vector3 AngleToDirection(float angle)
    {
        var (sin, cos) = SinCos(angle);
        return new(cos, 0, sin);
    }

    public static Vector3 AngleToDirection3D(float angle, float elevation)
    {
        var (sin, cos) = SinCos(angle);
        var (up, flat) = SinCos(elevation);
        return new(cos * flat, up, sin * flat);
    }

    /// <summary>Distance over the ground; heights do not count.</summary>
    public static float Distance2D(Vector3 a, Vector3 b) => MathF.Sqrt(SqrDistance2D(a, b));

    public static float SqrDistance2D(Vector3 a, Vector3 b) =>
        (a.X - b.X) * (a.X - b.X) + (a.Z - b.Z) * (a.Z - b.Z);

    public static bool PointInCircle(Vector3 point, Vector3 circleCenter, float radius) =>
        Vector3.Distance(point, circleCenter) <= radius;

    /// <summary>Whether two segments cross. Touching at an end is no crossing.</summary>
    public static bool LineSegmentsIntersect(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4)
    {
        var first = p1 - p2;
        var second = p3 - p4;
        var between = p1 - p3;
        float den = first.X * second.Y - first.Y * second.X;
        if (Math.Abs(den) < float.Epsilon)
            return false;
        float t = (between.X * second.Y - between.Y * second.X) / den;
        float u = -(first.X * between.Y - first.Y * between.X) / den;
        return t is > 0 and < 1 && u is > 0 and < 1;
    }
}
