namespace Duskline.Framework;

/// <summary>A term of the word lists with the text to show while it has no translation.</summary>
public struct LocalizationInfo(string key, string defaultValue)
{
    public string Key = key;
    public string DefaultValue = defaultValue;
}
