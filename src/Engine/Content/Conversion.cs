using System.Globalization;

namespace Duskline.Engine;

/// <summary>
/// Turns values from sheets and remote settings into what a field wants, the same on every desktop.
/// </summary>
public static class Conversion
{
    extension(Convert)
    {
        /// <summary>
        /// Texts are read in the invariant culture, enums by name in any case or by number, and fractions
        /// become whole numbers by rounding half to even. Throws if the value has no meaning for the type.
        /// </summary>
        public static object? To(Type type, object? value)
        {
            var invariant = CultureInfo.InvariantCulture;
            if (Nullable.GetUnderlyingType(type) is { } inner)
                return value is null or "" ? null : Convert.To(inner, value);
            if (value is null)
                return type.IsValueType ? Activator.CreateInstance(type) : null;
            if (type.IsInstanceOfType(value))
                return value;
            if (type.IsEnum)
                return value is string name
                    ? Enum.Parse(type, name.Trim(), ignoreCase: true)
                    : Enum.ToObject(type, Convert.ToInt64(value, invariant));
            if (value is string text && IsWholeNumber(type))
                value = decimal.Parse(text.Trim(), NumberStyles.Float, invariant);
            return Convert.ChangeType(value, type, invariant);
        }

        /// <inheritdoc cref="To(Type, object?)"/>
        public static T To<T>(object? value) => (T)Convert.To(typeof(T), value)!;
    }

    static bool IsWholeNumber(Type type) =>
        Type.GetTypeCode(type) is >= TypeCode.SByte and <= TypeCode.UInt64;
}
