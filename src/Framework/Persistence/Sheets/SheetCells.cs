using System.Globalization;

namespace Duskline.Framework;

/// <summary>Cell texts as values of fields. Throws when a text is no such value.</summary>
static class SheetCells
{
    const char Separator = ';';

    public static object? To(Type type, string text)
    {
        if (type.IsArray)
            return ToArray(text, type.GetElementType()!);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            return Activator.CreateInstance(type, ToArray(text, type.GetGenericArguments()[0]));
        return ToOne(type, text);
    }

    static object? ToOne(Type type, string text)
    {
        if (type.IsEnum)
            return Enum.Parse(type, text);
        if (typeof(Asset).IsAssignableFrom(type))
            return AssetNamed(type, text);
        if (type == typeof(float))
            return NumberText.TryFloat(text, out var number) ? number : throw NotA(text, "number");
        if (type == typeof(Vector3))
            return ToVector(text);
        if (type == typeof(Color))
            return ToColour(text);
        return Convert.To(type, text);
    }

    static Array ToArray(string text, Type of)
    {
        var parts = text.Split(Separator);
        // Numbers and names must all be there; texts and assets may leave gaps.
        if (!of.IsPrimitive && !of.IsEnum)
            parts = Array.FindAll(parts, part => part != "");
        var array = Array.CreateInstance(of, parts.Length);
        for (int i = 0; i < parts.Length; i++)
            array.SetValue(ToOne(of, parts[i]), i);
        return array;
    }

    /// <summary>By the asset's own name, in whatever folder it lies; null when there is none.</summary>
    static Asset? AssetNamed(Type type, string name)
    {
        var all = typeof(Assets).GetMethod(nameof(Assets.All))!.MakeGenericMethod(type).Invoke(null, [""]);
        return ((IEnumerable<Asset>)all!).FirstOrDefault(asset => asset.Name == name);
    }

    static Vector3 ToVector(string text)
    {
        var parts = text.Replace("(", "").Replace(")", "").Split(',');
        if (
            parts.Length < 3
            || !NumberText.TryFloat(parts[0], out var x)
            || !NumberText.TryFloat(parts[1], out var y)
            || !NumberText.TryFloat(parts[2], out var z)
        )
            throw NotA(text, "vector");
        return new(x, y, z);
    }

    /// <summary>"#RGB", "#RGBA", "#RRGGBB" or "#RRGGBBAA"; anything else is white.</summary>
    static Color ToColour(string text)
    {
        var digits = text.TrimStart('#');
        if (digits.Length is 3 or 4)
            digits = string.Concat(digits.Select(digit => new string(digit, 2)));
        if (digits.Length == 6)
            digits += "FF";
        if (
            digits.Length != 8
            || !uint.TryParse(digits, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var bits)
        )
            return new(1, 1, 1, 1);
        return new(
            (bits >> 24) / 255f,
            (bits >> 16 & 255) / 255f,
            (bits >> 8 & 255) / 255f,
            (bits & 255) / 255f
        );
    }

    static FormatException NotA(string text, string what) => new($"'{text}' is no {what}");
}
