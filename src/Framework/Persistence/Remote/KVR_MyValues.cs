namespace Duskline.Framework;

/// <summary>One remote parameter: its name, its local value as text, and what that text stands for.</summary>
public sealed class KVR_MyValues
{
    const int LongestName = 16;

    public string? Name;
    public string? Value;
    public KVR_Enums.Types Type;

    /// <summary>Who serves a list. The member's name is the provider's name.</summary>
    public enum MYProvider
    {
        Cloud,
        AdMediation,
        EngineServices,
        Analytics,
    }

    /// <summary>An aid for authors; a longer name works all the same.</summary>
    public bool ValidateName() => (Name?.Length ?? 0) <= LongestName;

    public Color GetColor() => ValidateName() ? new(1, 1, 1, 1) : new(1, 0, 0, 1);
}
