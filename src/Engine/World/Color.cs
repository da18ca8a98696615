namespace Duskline.Engine;

/// <summary>Red, green, blue and cover, each 0 to 1.</summary>
public record struct Color(float R, float G, float B, float A = 1)
{
    public static Color White => new(1, 1, 1);
    public static Color Black => new(0, 0, 0);
    public static Color Clear => default;

    public readonly Color WithAlpha(float alpha) => this with { A = alpha };
}
