using System.Globalization;
using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>How a value of an item reads: 22, not 22.0, but 6.2 and 0.03.</summary>
public static class StatText
{
    public static string Of(float value, KVR_Utility.NumericFormat format, int precision)
    {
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
