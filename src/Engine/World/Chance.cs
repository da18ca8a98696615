namespace Duskline.Engine;

/// <summary>Random draws that can be repeated: the same seed gives the same game.</summary>
public sealed class Chance(int seed)
{
    const int Steps = 1 << 24;

    readonly Random source = new(seed);
    readonly Queue<float> scripted = new();

    /// <summary>0 to 1, both included.</summary>
    public float Value =>
        scripted.TryDequeue(out float next) ? next : source.Next(Steps + 1) / (float)Steps;

    /// <summary>Both ends included.</summary>
    public float Range(float from, float to) => from + (to - from) * Value;

    /// <summary>
    /// The second end is left out, so a list's count fits. Gives the first when both are equal.
    /// </summary>
    public int Range(int from, int to)
    {
        long count = Math.Abs((long)to - from);
        if (count == 0)
            return from;
        long drawn = Math.Min((long)(Value * (double)count), count - 1);
        return (int)(from + (to > from ? drawn : -drawn));
    }

    /// <summary>A point in the ball of radius 1.</summary>
    public Vector3 InSphere => OnSphere() * MathF.Cbrt(Value);

    /// <summary>A point in the disc of radius 1.</summary>
    public Vector2 InCircle
    {
        get
        {
            var (sin, cos) = MathF.SinCos(Value * MathF.Tau);
            return new Vector2(cos, sin) * MathF.Sqrt(Value);
        }
    }

    /// <summary>Any turn, all equally likely.</summary>
    public Quaternion Rotation
    {
        get
        {
            float share = Value;
            var (sin1, cos1) = MathF.SinCos(Value * MathF.Tau);
            var (sin2, cos2) = MathF.SinCos(Value * MathF.Tau);
            float near = MathF.Sqrt(1 - share);
            float far = MathF.Sqrt(share);
            return new Quaternion(near * sin1, near * cos1, far * sin2, far * cos2);
        }
    }

    /// <summary>The next draws of <see cref="Value"/>, for tests; then the seed goes on.</summary>
    public void Next(params ReadOnlySpan<float> values)
    {
        foreach (float value in values)
            scripted.Enqueue(value);
    }

    Vector3 OnSphere()
    {
        float height = 2 * Value - 1;
        var (sin, cos) = MathF.SinCos(Value * MathF.Tau);
        float around = MathF.Sqrt(1 - height * height);
        return new Vector3(around * cos, height, around * sin);
    }
}
