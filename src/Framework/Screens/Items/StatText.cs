using System.Globalization;
using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>
/// How a value of an item reads: 22, not 22.0, but 6.2 and 0.03; whole rounds, and the seconds of a reload in place of its
/// speed.
/// </summary>
public static class StatText
{
    /// <summary>Seconds change by hundredths.</summary>
    const int SecondsPrecision = 2;

    public static string Of(string stat, float value, KVR_Utility.NumericFormat format, int precision) =>
        WithUnit(stat, NumberOf(stat, Shown(stat, value), format, precision));

    /// <summary>"+3", "-0.05 s", or "" where the player would see no difference.</summary>
    public static string Change(
        string stat,
        float from,
        float to,
        KVR_Utility.NumericFormat format,
        int precision
    )
    {
        float more = Shown(stat, to) - Shown(stat, from);
        return more == 0
            ? ""
            : (more > 0 ? "+" : "-") + WithUnit(stat, NumberOf(stat, Math.Abs(more), format, precision));
    }

    static KVR_ItemDatabaseConfig.SpriteContainer? LookOf(string stat) =>
        KVR_ItemDatabaseConfig.Instance?.StatSprites.GetValueOrDefault(stat);

    static float Shown(string stat, float value) =>
        LookOf(stat) switch
        {
            { Seconds: > 0 and var seconds } when value > 0 => seconds / value,
            { Whole: true } => MathF.Truncate(value),
            _ => value,
        };

    static string WithUnit(string stat, string number) =>
        LookOf(stat) is { Unit: not "" and var unit } && Words.Find(unit) is { } words
            ? Words.Fill(words, ("value", number))
            : number;

    static string NumberOf(string stat, float value, KVR_Utility.NumericFormat format, int precision)
    {
        if (LookOf(stat) is { Seconds: > 0 })
            precision = Math.Max(precision, SecondsPrecision);
        var text = KVR_Utility.ToString(value, format, precision, true, true);
        int comma = text.IndexOf(
            CultureInfo.CurrentCulture.NumberFormat.NumberDecimalSeparator,
            StringComparison.Ordinal
        );
        return
            format == KVR_Utility.NumericFormat.FixedPoint
            && comma > 0
            && text.AsSpan(comma + 1).TrimEnd('0').IsEmpty
            ? text[..comma]
            : text;
    }
}
