namespace Duskline.Framework;

/// <summary>Kinds of vibration, from a tap to an alarm.</summary>
public enum HapticType
{
    Light = 0,
    Medium = 1,
    Heavy = 2,
    Rigid = 3,
    Soft = 4,
    Selection = 5,
    Success = 6,
    Warning = 7,
    Failure = 8,
    LongPress = 9,
}
