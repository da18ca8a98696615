namespace Duskline.Framework;

/// <summary>
/// A number that components share by naming the same asset. Every start begins with the authored value.
/// </summary>
public class KVRIntVariables : Asset
{
    public int Value;

    public void IncreaseValue(int i) => Value += i;

    public void DecreaseValue(int i) => Value -= i;

    public void ResetThisValue(int i) => Value = i;
}

/// <summary>A shared number with a fraction.</summary>
public class KVRFloatVariables : Asset
{
    public float Value;

    public void IncreaseValue(float i) => Value += i;

    public void DecreaseValue(float i) => Value -= i;

    public void ResetThisValue(float i) => Value = i;
}

/// <summary>A shared switch.</summary>
public class KVRBoolVariables : Asset
{
    public bool Value;

    public void ChangeValue(bool NewValue) => Value = NewValue;
}

/// <summary>A shared list of numbers. Places outside the list are ignored.</summary>
public class KVRFloatListVariables : Asset
{
    public List<float> Value = [];

    public void IncreaseValue(float newValue, int index)
    {
        if (Has(index))
            Value[index] += newValue;
    }

    public void DecreaseValue(float newValue, int index) => IncreaseValue(-newValue, index);

    public void ResetThisValue(float newValue, int index)
    {
        if (Has(index))
            Value[index] = newValue;
    }

    public void AddNewValue(float newValue) => Value.Add(newValue);

    public void RemoveThisValue(float newValue) => Value.Remove(newValue);

    public void ClearAllValues() => Value.Clear();

    bool Has(int index) => index >= 0 && index < Value.Count;
}
