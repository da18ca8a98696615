namespace Duskline.Engine;

/// <summary>What a button's state does to the colours of its parts.</summary>
/// <param name="Light">Added towards white; below 0 towards black.</param>
/// <param name="Glow">How much stronger the glow is: 1 = twice.</param>
/// <param name="IsOff">Can't be used: everything turns grey.</param>
readonly record struct Tone(float Light, float Glow, bool IsOff, bool IsHidden)
{
    static readonly Color top = new(0.227f, 0.255f, 0.349f),
        bottom = new(0.188f, 0.212f, 0.294f),
        print = new(0.353f, 0.384f, 0.502f);

    /// <summary>For faces; <paramref name="isTop"/> is the upper end of the gradient.</summary>
    public Color Face(Color color, bool isTop)
    {
        if (IsOff)
            return (isTop ? top : bottom) with { A = color.A };
        return Light == 0 ? color : Mix(color, Light);
    }

    public Color Print(Color color) => IsOff ? print with { A = color.A } : color;

    static Color Mix(Color color, float light)
    {
        float to = light > 0 ? 1 : 0,
            share = MathF.Abs(light);
        return new(
            color.R + (to - color.R) * share,
            color.G + (to - color.G) * share,
            color.B + (to - color.B) * share,
            color.A
        );
    }
}
