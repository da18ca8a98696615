using System.Globalization;

namespace Duskline.Framework;

/// <summary>What a tuned parameter holds.</summary>
public enum ParameterType
{
    Int = 0,
    Float = 1,
    Bool = 2,
    String = 3,
}

/// <summary>One number or text that designers tune, also from afar.</summary>
public class KVR_EconomyParameter
{
    public const int LongestName = 16;

    /// <summary>At most 16 letters, and no other parameter has it.</summary>
    public string parameterName = "";
    public ParameterType parameterType;
    public int intValue;
    public float floatValue;
    public bool boolValue;
    public string stringValue = "";

    /// <summary>A note among designers.</summary>
    public string description = "";
    object? runtimeValue;

    public string ParameterName => parameterName;

    public object? DefaultValue =>
        parameterType switch
        {
            ParameterType.Int => intValue,
            ParameterType.Float => floatValue,
            ParameterType.Bool => boolValue,
            ParameterType.String => stringValue,
            _ => null,
        };

    /// <summary>The value from afar if one came, else the authored one.</summary>
    public object? RuntimeValue
    {
        get => runtimeValue ?? DefaultValue;
        set => runtimeValue = value;
    }

    // What cannot be read as the wanted type, or is too large for it, gives the authored value of that type.

    public float GetFloatValue() =>
        RuntimeValue switch
        {
            string text when NumberText.TryFloat(text, out var number) && float.IsFinite(number) => number,
            string => Authored(ParameterType.Float, floatValue),
            IConvertible value when IsUpTo(float.MaxValue, value) => value.ToSingle(CultureInfo.InvariantCulture),
            _ => Authored(ParameterType.Float, floatValue),
        };

    public int GetIntValue() =>
        RuntimeValue switch
        {
            string text => NumberText.TryInt(text, out var number)
                ? number
                : Authored(ParameterType.Int, intValue),
            IConvertible value when IsUpTo(int.MaxValue, value) => value.ToInt32(CultureInfo.InvariantCulture),
            _ => Authored(ParameterType.Int, intValue),
        };

    public bool GetBoolValue() =>
        RuntimeValue switch
        {
            string text => bool.TryParse(text, out var flag) ? flag : Authored(ParameterType.Bool, boolValue),
            IConvertible value => value.ToBoolean(CultureInfo.InvariantCulture),
            _ => Authored(ParameterType.Bool, boolValue),
        };

    public string GetStringValue() => Convert.ToString(RuntimeValue, CultureInfo.CurrentCulture) ?? "";

    static bool IsUpTo(double most, IConvertible value) =>
        Math.Abs(value.ToDouble(CultureInfo.InvariantCulture)) <= most;

    T? Authored<T>(ParameterType type, T value) => parameterType == type ? value : default;
}
