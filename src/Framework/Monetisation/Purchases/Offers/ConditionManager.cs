namespace Duskline.Framework;

/// <summary>What the game says about itself, by name: numbers, texts and flags that offers ask for.</summary>
public sealed class ConditionManager
{
    readonly Dictionary<string, object?> conditionValues = [];

    public void Initialize() => conditionValues.Clear();

    public void SetConditionValue(string conditionName, object? value) =>
        conditionValues[conditionName] = value;

    public object? GetConditionValue(string conditionName) =>
        conditionValues.GetValueOrDefault(conditionName);

    /// <summary>Sets it only where nobody has.</summary>
    public void RegisterCondition(string name, object? initialValue) =>
        conditionValues.TryAdd(name, initialValue);

    /// <summary>A name that nobody has set begins at 0, as a broken number.</summary>
    public void IncrementCondition(string conditionName, float amount)
    {
        if (!conditionValues.TryGetValue(conditionName, out var value))
            value = 0f;
        if (value is int whole)
            conditionValues[conditionName] = whole + (int)amount;
        else if (value is float broken)
            conditionValues[conditionName] = broken + amount;
    }

    public void DecrementCondition(string conditionName, float amount) =>
        IncrementCondition(conditionName, -amount);

    public void ToggleCondition(string conditionName)
    {
        if (GetConditionValue(conditionName) is bool flag)
            conditionValues[conditionName] = !flag;
    }

    public bool EvaluateConditions(Scenario scenario) =>
        scenario.conditionGroups.Exists(group => group.conditions.TrueForAll(EvaluateCondition));

    public bool EvaluateCondition(GameCondition condition) =>
        condition.EvaluateCondition(GetConditionValue(condition.conditionName));

    /// <summary>For games that want to go on with the same values next time.</summary>
    /// <param name="keyPrefix">Stands before each name in the store.</param>
    /// <param name="config">Not used.</param>
    public void SaveConditions(string keyPrefix, KVR_IAPConfig? config = null)
    {
        foreach (var (name, value) in conditionValues)
            switch (value)
            {
                case int whole:
                    PlayerPrefsKVR.SetInt(keyPrefix + name, whole);
                    break;
                case float broken:
                    PlayerPrefsKVR.SetFloat(keyPrefix + name, broken);
                    break;
                case bool flag:
                    PlayerPrefsKVR.SetBool(keyPrefix + name, flag);
                    break;
                case string text:
                    PlayerPrefsKVR.SetString(keyPrefix + name, text);
                    break;
            }
    }

    /// <summary>Reads those that have a value already, each as what it is now.</summary>
    /// <inheritdoc cref="SaveConditions"/>
    public void LoadConditions(string keyPrefix, KVR_IAPConfig? config = null)
    {
        foreach (var (name, value) in conditionValues.ToArray())
            if (PlayerPrefsKVR.HasKey(keyPrefix + name))
                conditionValues[name] = value switch
                {
                    int => PlayerPrefsKVR.GetInt(keyPrefix + name, 0),
                    float => PlayerPrefsKVR.GetFloat(keyPrefix + name, 0),
                    bool => PlayerPrefsKVR.GetBool(keyPrefix + name, false),
                    string => PlayerPrefsKVR.GetString(keyPrefix + name, ""),
                    _ => value,
                };
    }
}
