/*
 * Formats numbers, walks object trees, converts remote text and reads names out of a package.json,
 * keeping no state between calls, so no order is needed. Display text follows the current culture.
 * Conversion of remote text throws on bad input, while the package.json helpers answer with an
 * empty string when nothing is found, so the result of FindPackageJson can go straight into
 * GetPackageName.
 */
using System.Globalization;
using Duskline.Framework;

namespace quillmoor.bridge.runtime;

/// <summary>
/// Numbers for the player's eye, walks over an object and all below it, and remote texts as values.
/// </summary>
public static class KVR_Utility
{
    public enum NumericFormat
    {
        FixedPoint,
        Number,
        Percent,
        Exponential,
        Currency,
    }

    /// <summary>
    /// Joins a letter and a digit count, so Number with 2 gives "N2". A negative precision leaves
    /// the count off, and the format's default number of decimals applies.
    /// </summary>
    public static string GetFormatCode(NumericFormat format, int precision)
    {
        var letter = format switch
        {
            NumericFormat.FixedPoint => "F",
            NumericFormat.Number => "N",
            NumericFormat.Percent => "P",
            NumericFormat.Exponential => "E",
            NumericFormat.Currency => "C",
            _ => "G",
        };
        return precision >= 0 ? letter + precision.ToString(CultureInfo.InvariantCulture) : letter;
    }

    /// <summary>A value in the player's own number format.</summary>
    /// <param name="increasePrecisionIfTooSmall">0.004 with two digits then reads 0.004, not 0.00.</param>
    public static string ToString(
        object? value,
        NumericFormat format,
        int precision,
        bool increasePrecisionIfTooSmall,
        bool noPrecisionIfZero
    )
    {
        // Only float and double get their precision adjusted; an int or a decimal is formatted
        // with the precision as passed.
        if (value is float or double)
        {
            // Zero is smaller than every power of ten, so without this test the loop below would
            // raise the precision to 10 for it.
            bool isZero = value is 0f or 0d;
            // For 0.004 and two digits: 0.004 is below 0.01, so precision becomes 3; it is not
            // below 0.001, so the loop ends. The bound lets precision grow to 10 at most.
            while (increasePrecisionIfTooSmall && !isZero && precision <= 9 && IsSmaller(value, precision))
                precision++;
            if (noPrecisionIfZero && isZero)
                precision = 0;
        }
        // A null value gives an empty string, and a value that takes no format, such as a string,
        // is shown as it is.
        return string.Format(CultureInfo.CurrentCulture, $"{{0:{GetFormatCode(format, precision)}}}", value);
    }

    // Each in its own width: 0.01f is not smaller than 0.01.
    static bool IsSmaller(object value, int digits) =>
        value is float single
            ? Math.Abs(single) < MathF.Pow(10, -digits)
            : Math.Abs((double)value) < Math.Pow(10, -digits);

    /// <summary>
    /// Must stay in descending order: AbbreviateNumber takes the first unit that fits, so with K
    /// first 2,000,000 would read 2000K and not 2M.
    /// </summary>
    static readonly (float Size, string Letter)[] units =
    [
        (1e12f, "T"),
        (1e9f, "B"),
        (1e6f, "M"),
        (1e3f, "K"),
    ];

    /// <summary>1500 reads 1.5K.</summary>
    public static string AbbreviateNumber(float amount)
    {
        // Infinity would otherwise pass the first unit test and get a T behind it.
        if (!float.IsFinite(amount))
            return amount.ToString(CultureInfo.InvariantCulture);
        float size = Math.Abs(amount);
        var sign = amount < 0 ? "-" : "";
        // One decimal appears only when the division leaves a remainder: 2000 reads 2K, 1500 reads
        // 1.5K.
        foreach (var (unit, letter) in units)
            if (size >= unit)
                return sign
                    + (size / unit).ToString(size % unit == 0 ? "F0" : "F1", CultureInfo.CurrentCulture)
                    + letter;
        // Below a thousand the fraction is cut, not rounded: 999.9 reads 999, where rounding would
        // give 1000 without its K.
        return sign + MathF.Floor(size).ToString("F0", CultureInfo.CurrentCulture);
    }

    public static void ChangeLayerForEachChild(SceneObject parent, int layer) =>
        DoSomethingForEachChild(parent, o => o.Layer = layer);

    public static void ChangeLayerForEachChild(List<SceneObject> parents, int layer) =>
        DoSomethingForEachChild(parents, o => o.Layer = layer);

    /// <summary>
    /// The object itself first, then everything below it, each child before its own children.
    /// </summary>
    public static void DoSomethingForEachChild(SceneObject parent, Action<SceneObject> action)
    {
        action(parent);
        foreach (var child in parent.Children)
            DoSomethingForEachChild(child, action);
    }

    /// <summary>
    /// An object listed together with one of its ancestors is visited twice, so the action should
    /// bear repeating, as setting a layer does.
    /// </summary>
    public static void DoSomethingForEachChild(List<SceneObject> parents, Action<SceneObject> action)
    {
        foreach (var parent in parents)
            DoSomethingForEachChild(parent, action);
    }

    /// <summary>Text of a remote parameter as its declared type. Throws when it is no such value.</summary>
    public static object ConvertStringToType(string? value, KVR_Enums.Types targetType)
    {
        var invariant = CultureInfo.InvariantCulture;
        var local = CultureInfo.CurrentCulture;
        const NumberStyles Number = NumberStyles.Float | NumberStyles.AllowThousands;
        switch (targetType)
        {
            case KVR_Enums.Types.Bool:
                return bool.TryParse(value, out var flag) ? flag : throw NotA("Boolean");
            case KVR_Enums.Types.Float:
                // A comma always is the decimal separator here, in every language.
                if (float.TryParse(value?.Replace(',', '.'), Number, invariant, out var number))
                    return number;
                // Reached when the replaced text is no number. "1.234,5" becomes "1.234.5" and
                // fails above, but the untouched text reads as 1234.5 under a German culture.
                return float.TryParse(value, Number, local, out number) ? number : throw NotA("Single");
            case KVR_Enums.Types.Int:
                return NumberText.TryInt(value, out var whole) ? whole : throw NotA("Int32");
            default:
                // Other types, text among them, come back unchanged, null included.
                return value!;
        }

        // Only builds the exception; the callers throw it, which lets it stand as a branch of
        // their conditional expressions.
        ArgumentException NotA(string type) => new($"ConvertStringToType '{value}' is not a valid {type}.");
    }

    /// <summary>The parameter type for a field's type, by its full name.</summary>
    public static KVR_Enums.Types ConvertTypeToString(string? type) =>
        type switch
        {
            "System.Int32" => KVR_Enums.Types.Int,
            "System.Single" => KVR_Enums.Types.Float,
            "System.Boolean" => KVR_Enums.Types.Bool,
            _ => KVR_Enums.Types.String,
        };

    public static string FindPackageJson(string? folderPath)
    {
        if (string.IsNullOrEmpty(folderPath))
            return "";
        var file = Path.Combine(folderPath, "package.json");
        return File.Exists(file) ? File.ReadAllText(file) : "";
    }

    public static string GetPackageName(string packageJsonContent) => TextOf(packageJsonContent, "name");

    public static string GetPackageDisplayName(string packageJsonContent) =>
        TextOf(packageJsonContent, "displayName");

    /// <summary>
    /// Searches the text and does not parse JSON: the key must be followed by a colon, exactly one
    /// space and a quote. The first match at any depth counts, and the value ends at the next
    /// quote.
    /// </summary>
    static string TextOf(string json, string key)
    {
        // The leading quote keeps a key from matching the tail of a longer one, such as "name" in
        // "nickname".
        var start = $"\"{key}\": \"";
        int from = json.IndexOf(start, StringComparison.Ordinal);
        if (from < 0)
            return "";
        from += start.Length;
        int to = json.IndexOf('"', from);
        return to < 0 ? "" : json[from..to];
    }
}
