namespace Duskline.Framework;

/// <summary>Asks whether a number lies in a range, ends included.</summary>
public class KVR_IfCheck : Component
{
    /// <summary>Lowest and highest.</summary>
    public Vector2 MinMaxValue = new(-10, 10);
    public KVRIntVariables? IntValue;
    public KVRFloatVariables? FloatValue;
    public SceneEvent Success = new();
    public SceneEvent NotSuccess = new();

    public void CheckIfTrueOrNot(float value)
    {
        if (Object.Active)
            (value >= MinMaxValue.X && value <= MinMaxValue.Y ? Success : NotSuccess).Raise();
    }

    /// <summary>Asks for the shared numbers, each for itself.</summary>
    public void CheckValueIfTrueOrNot()
    {
        if (IntValue is not null)
            CheckIfTrueOrNot(IntValue.Value);
        if (FloatValue is not null)
            CheckIfTrueOrNot(FloatValue.Value);
    }
}
