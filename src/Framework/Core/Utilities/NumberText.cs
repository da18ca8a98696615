using System.Globalization;

namespace Duskline.Framework;

/// <summary>
/// Numbers as stored and sent text. Always written with a decimal point, whatever the player's language:
/// a value saved under one language must not read ten times as large under another.
/// </summary>
public static class NumberText
{
    static readonly CultureInfo invariant = CultureInfo.InvariantCulture;

    public static string Of(int value) => value.ToString(invariant);

    /// <summary>Seven significant digits.</summary>
    public static string Of(float value) => value.ToString("G7", invariant);

    public static string? Of(object? value) =>
        value switch
        {
            float number => Of(number),
            IFormattable other => other.ToString(null, invariant),
            _ => value?.ToString(),
        };

    /// <summary>Also reads what older versions wrote in the player's own number format.</summary>
    public static bool TryInt(string? text, out int value) =>
        int.TryParse(text, NumberStyles.Integer, invariant, out value)
        || int.TryParse(text, NumberStyles.Integer, CultureInfo.CurrentCulture, out value);

    /// <summary>Also reads what older versions wrote in the player's own number format.</summary>
    public static bool TryFloat(string? text, out float value) =>
        // No group separators: "1,5" would silently become 15.
        float.TryParse(text, NumberStyles.Float, invariant, out value)
        || float.TryParse(text, NumberStyles.Float, CultureInfo.CurrentCulture, out value);
}
