namespace Duskline.Engine;

/// <summary>
/// How a camera shakes: channels for its place (metres) and its turn (degrees), which add up.
/// </summary>
public sealed class NoiseProfile : Asset
{
    public List<NoiseChannel> Position = [];
    public List<NoiseChannel> Rotation = [];
}

/// <summary>One movement of its own on each axis.</summary>
public sealed class NoiseChannel
{
    public NoiseAxis X,
        Y,
        Z;
}

/// <summary>Swings a second, and how far from one end to the other.</summary>
public struct NoiseAxis
{
    public float Frequency,
        Amplitude;

    /// <summary>An even swing in place of a random one.</summary>
    public bool Constant;

    internal readonly float At(float time, int row) =>
        Amplitude == 0 ? 0
        : Constant ? Amplitude * 0.5f * MathF.Sin(time * Frequency * MathF.Tau)
        : Amplitude * Smooth(time * Frequency, row);

    /// <summary>Wanders between −0.5 and 0.5; every row in its own way.</summary>
    static float Smooth(float at, int row)
    {
        float cell = MathF.Floor(at);
        float t = at - cell;
        // Slopes at both ends of the cell, as in gradient noise; the factor fills the range.
        float a = Slope((int)cell, row) * t;
        float b = Slope((int)cell + 1, row) * (t - 1);
        return Math.Clamp(a + (b - a) * t * t * t * (t * (t * 6 - 15) + 10), -0.5f, 0.5f);
    }

    static float Slope(int cell, int row)
    {
        uint h = (uint)cell * 0x9E3779B1 ^ (uint)(row + 1) * 0x85EBCA77;
        h = (h ^ h >> 15) * 0x2C1B3C6D;
        h = (h ^ h >> 12) * 0x297A2D39;
        return ((h ^ h >> 15) & 0xFFFFFF) / (float)0x800000 - 1;
    }
}
