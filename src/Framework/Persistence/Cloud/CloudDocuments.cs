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

/// <summary>Keys and the texts of their values, side by side.</summary>
public class SerializableDictionary
{
    public List<string> Keys = [];
    public List<string> Values = [];

    public SerializableDictionary() { }

    /// <summary>A missing value becomes an empty text.</summary>
    public SerializableDictionary(IReadOnlyDictionary<string, object?>? entries)
    {
        foreach (var (key, value) in entries ?? new Dictionary<string, object?>())
        {
            Keys.Add(key);
            Values.Add(NumberText.Of(value) ?? "");
        }
    }
}

/// <summary>The same as it is read back; a missing list stays null.</summary>
public class PlayerPrefsJson
{
    public List<string>? Keys;
    public List<string>? Values;

    /// <summary>By typed key; null when the lists do not belong together.</summary>
    public Dictionary<string, string>? ToEntries()
    {
        if (Keys is null || Values?.Count != Keys.Count)
            return null;
        var entries = new Dictionary<string, string>(StringComparer.Ordinal);
        for (int i = 0; i < Keys.Count; i++)
            entries[Keys[i]] = Values[i];
        return entries;
    }
}

/// <summary>Several stored sets of progress.</summary>
public sealed class PlayerPrefsList
{
    public List<PlayerPrefsJson> prefs = [];
}

/// <summary>Typed keys and their values in the player's document.</summary>
public sealed class RealtimeDbSerializableDictionary : SerializableDictionary
{
    public RealtimeDbSerializableDictionary() { }

    public RealtimeDbSerializableDictionary(IReadOnlyDictionary<string, string> entries)
    {
        Keys = [.. entries.Keys];
        Values = [.. entries.Values];
    }
}

/// <summary>The same as the document gives it back.</summary>
public sealed class RealtimeDbPrefsJson : PlayerPrefsJson;
