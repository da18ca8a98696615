namespace Duskline.Framework;

/// <summary>The list of all keys ever written: hashed names cannot be read back from the store itself.</summary>
public static partial class PlayerPrefsKVR
{
    const string KeyListKey = "PlayerPrefsKVRKeyList";

    // The list as last seen, and the same as a set: it is asked on every write and grows to thousands of names.
    static string? listedText;
    static readonly HashSet<string> listed = new(StringComparer.Ordinal);

    /// <summary>Every key with its type in front: "S_" text, "I_" whole number or flag, "F_" number.</summary>
    public static List<string> GetAllKeys()
    {
        var text = ReadEntry(KeyListKey);
        return string.IsNullOrEmpty(text) ? [] : [.. text.Split(',')];
    }

    static void TrackKey(string type, string key)
    {
        if (key == "")
            return;
        var text = ReadEntry(KeyListKey) ?? "";
        if (text != listedText)
        {
            listed.Clear();
            listed.UnionWith(text.Split(','));
            listedText = text;
        }
        if (!listed.Add(type + key))
            return;
        listedText = text == "" ? type + key : $"{text},{type}{key}";
        WriteEntry(KeyListKey, listedText);
    }

    static void UntrackKey(string key)
    {
        var keys = GetAllKeys();
        keys.RemoveAll(typed => typed == "S_" + key || typed == "I_" + key || typed == "F_" + key);
        WriteEntry(KeyListKey, string.Join(',', keys));
    }

    static string ExtractKey(string typedKey) => IsTyped(typedKey) ? typedKey[2..] : typedKey;

    static bool IsTyped(string typedKey) => typedKey.Length > 2 && typedKey[1] == '_' && typedKey[0] is 'S' or 'I' or 'F';
}
