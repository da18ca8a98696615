namespace Duskline.Framework;

/// <summary>
/// The list of all keys ever written: hashed names cannot be read back from the store itself.
/// </summary>
public static partial class PlayerPrefsKVR
{
    internal const string KeyListKey = "PlayerPrefsKVRKeyList";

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
        if (UseJson)
            Json.AddName(type + key);
        else if (GetAllKeys() is var keys && !keys.Contains(type + key))
            Prefs.SetText(KeyListKey, string.Join(',', [.. keys, type + key]));
    }

    static void UntrackKey(string key)
    {
        foreach (var typed in (ReadOnlySpan<string>)["S_" + key, "I_" + key, "F_" + key])
            if (UseJson)
                Json.RemoveName(typed);
            else if (GetAllKeys() is var keys && keys.Remove(typed))
                Prefs.SetText(KeyListKey, string.Join(',', keys));
    }

    static string ExtractKey(string typedKey) => IsTyped(typedKey) ? typedKey[2..] : typedKey;

    static bool IsTyped(string typedKey) =>
        typedKey.Length > 2 && typedKey[1] == '_' && typedKey[0] is 'S' or 'I' or 'F';
}
