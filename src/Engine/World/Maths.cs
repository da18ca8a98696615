namespace Duskline.Engine;

/// <summary>Small sums with fixed edges, so that the game feels the same whatever goes in.</summary>
public static partial class Maths
{
    public const float DegreesToRadians = MathF.PI / 180;
    public const float RadiansToDegrees = 180 / MathF.PI;

    /// <summary>Equal but for rounding.</summary>
    public static bool Near(float a, float b) =>
        Math.Abs(b - a) < Math.Max(1e-6f * Math.Max(Math.Abs(a), Math.Abs(b)), 8 * float.Epsilon);

    public static float Clamp01(float value) => Math.Clamp(value, 0, 1);

    /// <summary>Between the two, never outside.</summary>
    public static float Lerp(float from, float to, float share) => from + (to - from) * Clamp01(share);

    /// <summary>From one range to another, going on outside both.</summary>
    public static float Remap(float value, float fromA, float fromB, float toA, float toB) =>
        fromA == fromB ? toA : toA + (value - fromA) / (fromB - fromA) * (toB - toA);

    /// <summary>The rest after whole lengths, never negative.</summary>
    public static float Repeat(float value, float length) =>
        Math.Clamp(value - MathF.Floor(value / length) * length, 0, length);

    /// <summary>Up to the length, back to 0, and so on.</summary>
    public static float PingPong(float value, float length) =>
        length - Math.Abs(Repeat(value, length * 2) - length);

    /// <summary>A step towards the target that never passes it.</summary>
    public static float MoveTowards(float current, float target, float most) =>
        Math.Abs(target - current) <= most ? target : current + Math.Sign(target - current) * most;

    /// <summary>The shorter way round, −180 to 180 degrees.</summary>
    public static float DeltaAngle(float from, float to)
    {
        float delta = Repeat(to - from, 360);
        return delta > 180 ? delta - 360 : delta;
    }

    /// <summary>Follows a target like a damped spring that never swings over.</summary>
    /// <param name="velocity">Kept by the caller from one call to the next.</param>
    /// <param name="time">About how long it takes to arrive.</param>
    public static float SmoothDamp(
        float current,
        float target,
        ref float velocity,
        float time,
        float delta,
        float maxSpeed = float.PositiveInfinity
    )
    {
        if (delta <= 0)
            return current;
        var (omega, decay) = Damping(ref time, delta);
        float change = Math.Clamp(current - target, -maxSpeed * time, maxSpeed * time);
        float step = (velocity + omega * change) * delta;
        velocity = (velocity - omega * step) * decay;
        float result = current - change + (change + step) * decay;
        if (target - current > 0 != result > target)
            return result;
        velocity = 0;
        return target;
    }

    static (float Omega, float Decay) Damping(ref float time, float delta)
    {
        time = Math.Max(time, 0.0001f);
        float omega = 2 / time;
        float x = omega * delta;
        return (omega, 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x));
    }
}
