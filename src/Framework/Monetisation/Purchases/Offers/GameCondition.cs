using System.Globalization;

namespace Duskline.Framework;

/// <summary>How a value is compared. Texts and flags are only ever equal or not.</summary>
public enum ConditionOperator
{
    Equals,
    NotEquals,
    GreaterThan,
    GreaterThanOrEqual,
    LessThan,
    LessThanOrEqual,

    /// <summary>Divided by the constant, nothing is left.</summary>
    Modulo,
}

/// <summary>What a value is taken for.</summary>
public enum ConditionValueType
{
    String,
    Int,
    Float,
    Bool,
}

/// <summary>One question to a named value of the game: is the level 5 or more?</summary>
public sealed class GameCondition
{
    const float Near = 0.001f;

    public string conditionName = "";
    public ConditionOperator operatorType;

    /// <summary>Also says which of the constants below counts.</summary>
    public ConditionValueType valueType;
    public string stringValue = "";
    public int intValue;
    public float floatValue;
    public bool boolValue;

    public bool isNumeric => valueType is ConditionValueType.Int or ConditionValueType.Float;

    public object GetValue() =>
        valueType switch
        {
            ConditionValueType.Int => intValue,
            ConditionValueType.Float => floatValue,
            ConditionValueType.Bool => boolValue,
            _ => stringValue,
        };

    /// <summary>A value that is nothing of the kind, such as a word for a number, doesn't fit.</summary>
    public bool EvaluateCondition(object? currentValue)
    {
        if (currentValue is null)
            return false;
        try
        {
            return isNumeric
                ? EvaluateForNumericCondition(currentValue)
                : EvaluateForNonNumericCondition(currentValue);
        }
        catch (Exception e) when (e is FormatException or OverflowException or InvalidCastException)
        {
            return false;
        }
    }

    bool EvaluateForNonNumericCondition(object value) => CompareEquals(value);

    bool EvaluateForNumericCondition(object value) =>
        operatorType switch
        {
            ConditionOperator.Equals => CompareEquals(value),
            ConditionOperator.NotEquals => !CompareEquals(value),
            ConditionOperator.GreaterThan => CompareGreaterThan(value),
            ConditionOperator.GreaterThanOrEqual => CompareGreaterThanOrEqual(value),
            ConditionOperator.LessThan => CompareLessThan(value),
            ConditionOperator.LessThanOrEqual => CompareLessThanOrEqual(value),
            ConditionOperator.Modulo => CompareModulo(value),
            _ => false,
        };

    bool CompareEquals(object value) =>
        valueType switch
        {
            ConditionValueType.Int => ToInt(value) == intValue,
            ConditionValueType.Float => MathF.Abs(ToFloat(value) - floatValue) < Near,
            ConditionValueType.Bool => Convert.ToBoolean(value, CultureInfo.InvariantCulture) == boolValue,
            _ => NumberText.Of(value) == stringValue,
        };

    bool CompareGreaterThan(object value) =>
        valueType == ConditionValueType.Int ? ToInt(value) > intValue : ToFloat(value) > floatValue;

    bool CompareGreaterThanOrEqual(object value) =>
        valueType == ConditionValueType.Int ? ToInt(value) >= intValue : ToFloat(value) >= floatValue;

    bool CompareLessThan(object value) =>
        valueType == ConditionValueType.Int ? ToInt(value) < intValue : ToFloat(value) < floatValue;

    bool CompareLessThanOrEqual(object value) =>
        valueType == ConditionValueType.Int ? ToInt(value) <= intValue : ToFloat(value) <= floatValue;

    bool CompareModulo(object value) =>
        valueType == ConditionValueType.Float ? ToFloat(value) % floatValue == 0
        : intValue == 0 ? ToInt(value) == 0
        // Asked first: the smallest number divided by it doesn't fit into a number.
        : intValue == -1 || ToInt(value) % intValue == 0;

    static int ToInt(object value) => Convert.ToInt32(value, CultureInfo.InvariantCulture);

    static float ToFloat(object value) => Convert.ToSingle(value, CultureInfo.InvariantCulture);
}
