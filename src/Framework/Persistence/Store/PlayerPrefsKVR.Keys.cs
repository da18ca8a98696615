namespace Duskline.Framework;

/// <summary>
/// The list of all keys ever written: hashed names cannot be read back from the store itself.
/// </summary>
public static partial class PlayerPrefsKVR
{
    const string KeyListKey = "PlayerPrefsKVRKeyList";

    // The list as a set: it is asked on every write and grows to thousands of names. 'listedIn' is the store
    // that it was read from; null when the list has changed otherwise since.
    static object? listedIn;
    static readonly HashSet<string> listed = new(StringComparer.Ordinal);
    static readonly object preferences = new();

    /// <summary>
    /// Every key with its type in front: "S_" text, "I_" whole number or flag, "F_" number.
    /// </summary>
    public static List<string> GetAllKeys()
    {
        var text = ReadEntry(KeyListKey);
        return string.IsNullOrEmpty(text) ? [] : [.. text.Split(',')];
    }

    static void TrackKey(string type, string key)
    {
        if (key == "")
            return;
        var store = UseJson ? Json : preferences;
        if (listedIn != store)
        {
            listed.Clear();
            listed.UnionWith(GetAllKeys());
            listedIn = store;
        }
        if (!listed.Add(type + key))
            return;
        if (UseJson)
            Json.Append(KeyListKey, ",", type + key);
        else
            WriteEntry(
                KeyListKey,
                Prefs.GetText(KeyListKey) is { Length: > 0 } text ? $"{text},{type}{key}" : type + key
            );
    }

    static void UntrackKey(string key)
    {
        var keys = GetAllKeys();
        keys.RemoveAll(typed => typed == "S_" + key || typed == "I_" + key || typed == "F_" + key);
        WriteEntry(KeyListKey, string.Join(',', keys));
        listedIn = null;
    }

    static string ExtractKey(string typedKey) => IsTyped(typedKey) ? typedKey[2..] : typedKey;

    static bool IsTyped(string typedKey) =>
        typedKey.Length > 2 && typedKey[1] == '_' && typedKey[0] is 'S' or 'I' or 'F';
}
