namespace Duskline.Engine;

/// <summary>A line through some points over time, smooth where no slope is given; flat outside.</summary>
public sealed class Curve(params Curve.Key[] keys)
{
    readonly Key[] keys = [.. keys.OrderBy(key => key.Time)];

    /// <summary>0 to 1 in a second, always equally fast.</summary>
    public static Curve Line { get; } = new(new Key(0, 0, 1), new Key(1, 1, 1));

    public readonly record struct Key(float Time, float Value, float Slope = 0);

    public IReadOnlyList<Key> Keys => keys;

    public float At(float time)
    {
        if (keys.Length == 0)
            return 0;
        if (time <= keys[0].Time)
            return keys[0].Value;
        if (time >= keys[^1].Time)
            return keys[^1].Value;
        int next = 1;
        while (keys[next].Time <= time)
            next++;
        return Between(keys[next - 1], keys[next], time);
    }

    static float Between(in Key a, in Key b, float time)
    {
        float length = b.Time - a.Time;
        float t = (time - a.Time) / length;
        float t2 = t * t;
        float t3 = t2 * t;
        return (2 * t3 - 3 * t2 + 1) * a.Value
            + (t3 - 2 * t2 + t) * a.Slope * length
            + (3 * t2 - 2 * t3) * b.Value
            + (t3 - t2) * b.Slope * length;
    }
}
