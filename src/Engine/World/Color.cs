using System.Globalization;

namespace Duskline.Engine;

/// <summary>Red, green, blue and cover, each 0 to 1.</summary>
public record struct Color(float R, float G, float B, float A = 1)
{
    public static Color White => new(1, 1, 1);
    public static Color Black => new(0, 0, 0);
    public static Color Clear => default;

    public readonly Color WithAlpha(float alpha) => this with { A = alpha };

    /// <summary>RRGGBB or RRGGBBAA; null if it is neither.</summary>
    public static Color? FromHex(string digits)
    {
        if (
            digits.Length is not (6 or 8)
            || !uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var bits)
        )
            return null;
        if (digits.Length == 6)
            bits = bits << 8 | 255;
        return new Color(Share(bits >> 24), Share(bits >> 16), Share(bits >> 8), Share(bits));

        static float Share(uint bits) => (bits & 255) / 255f;
    }

    /// <summary>RRGGBB, as texts name their colours.</summary>
    public readonly string ToHex() => Digits(R) + Digits(G) + Digits(B);

    static string Digits(float value) =>
        ((int)MathF.Round(Maths.Clamp01(value) * 255)).ToString("X2", CultureInfo.InvariantCulture);

    /// <summary>Between the two, never outside.</summary>
    public static Color Lerp(Color from, Color to, float share)
    {
        share = Maths.Clamp01(share);
        return new(
            from.R + (to.R - from.R) * share,
            from.G + (to.G - from.G) * share,
            from.B + (to.B - from.B) * share,
            from.A + (to.A - from.A) * share
        );
    }
}
