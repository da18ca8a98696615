namespace Duskline.Framework;

/// <summary>The player's document when progress lies in the preference store.</summary>
public sealed class RealtimeDbSaveData
{
    /// <summary>
    /// The text of a <see cref="RealtimeDbSerializableDictionary"/>, as text within the document.
    /// </summary>
    public string PlayerPrefData = "";
    public List<string> AdditionalData = [];

    /// <summary>Unix seconds.</summary>
    public long LastModified;
}

/// <summary>The player's document when progress lies in one file.</summary>
public sealed class RealtimeDbJsonSaveData
{
    public string SaveData = "";

    /// <summary>Unix seconds.</summary>
    public long LastModified;
}

/// <summary>Typed keys and their values, side by side.</summary>
public sealed class RealtimeDbSerializableDictionary
{
    public List<string> Keys = [];
    public List<string> Values = [];

    public RealtimeDbSerializableDictionary() { }

    public RealtimeDbSerializableDictionary(IReadOnlyDictionary<string, string> entries)
    {
        Keys = [.. entries.Keys];
        Values = [.. entries.Values];
    }
}

/// <summary>The same as it is read back; a missing list stays null.</summary>
public sealed class RealtimeDbPrefsJson
{
    public List<string>? Keys;
    public List<string>? Values;
}
