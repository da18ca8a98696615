namespace Duskline.Framework;

/// <summary>
/// Keeps the player's progress: numbers, texts and flags by name. Encrypted or plain, in one file or in the
/// preference store, as <see cref="KVR_SecurityConfig"/> says. Whatever cannot be read back gives the
/// default.
/// </summary>
public static partial class PlayerPrefsKVR
{
    internal static KVR_SecurityConfig? securityConfig;

    static KVR_SecurityConfig? Settings =>
        securityConfig ??= KVR_ConfigUtility.LoadConfig<KVR_SecurityConfig>();

    static bool UseJson => AreKeysOutOfReach || Settings is { SaveJson: true };

    static bool UseEncryption => IsProtected && !AreKeysOutOfReach;

    /// <summary>
    /// The player's progress exists but cannot be opened: the game runs as if it were new and keeps nothing.
    /// </summary>
    public static bool IsProgressOutOfReach => AreKeysOutOfReach || UseJson && !Json.IsKept;

    /// <summary>Some of the player's progress could not be read and has begun anew.</summary>
    public static bool WasProgressDamaged => UseJson && Json.WasDamaged;

    // Without settings the player's values are protected all the same.
    static bool IsProtected => Settings is null or { EnableEnc: true };

    [OnReset]
    static void Forget()
    {
        securityConfig = null;
        material = null;
        json?.Close();
        json = forThisRun = null;
    }

    public static bool HasKey(string key)
    {
        var at = StorageKey(key);
        return UseJson ? Json.Has(at) : Prefs.Has(at);
    }

    public static void SetString(string key, string? value)
    {
        Write(key, value ?? "");
        TrackKey("S_", key);
    }

    public static string GetString(string key, string defaultValue) => Read(key) ?? defaultValue;

    public static void SetInt(string key, int value)
    {
        if (IsPlatformTyped)
            Prefs.SetInt(key, value);
        else
            Write(key, NumberText.Of(value));
        TrackKey("I_", key);
    }

    public static int GetInt(string key, int defaultValue)
    {
        if (IsPlatformTyped)
            return Prefs.GetInt(key, defaultValue);
        return NumberText.TryInt(Read(key), out int value) ? value : defaultValue;
    }

    public static void SetFloat(string key, float value)
    {
        if (IsPlatformTyped)
            Prefs.SetFloat(key, value);
        else
            Write(key, NumberText.Of(value));
        TrackKey("F_", key);
    }

    public static float GetFloat(string key, float defaultValue)
    {
        if (IsPlatformTyped)
            return Prefs.GetFloat(key, defaultValue);
        return NumberText.TryFloat(Read(key), out float value) ? value : defaultValue;
    }

    public static void SetBool(string key, bool value) => SetInt(key, value ? 1 : 0);

    public static bool GetBool(string key, bool defaultValue) => GetInt(key, defaultValue ? 1 : 0) == 1;

    public static void DeleteKey(string key)
    {
        DeleteEntry(StorageKey(key));
        UntrackKey(key);
    }

    /// <summary>
    /// Everything set so far is on the disk when this returns; false if it could not be written. Inside of
    /// <see cref="Together"/> the disk waits for its end, and the answer is false.
    /// </summary>
    public static bool Save() => UseJson ? Json.Save() : Prefs.Save();

    /// <summary>
    /// For changes that only make sense together, such as goods and the mark that they were given: a player whose
    /// game is killed has all of them or none. If the action throws, none is kept.
    /// </summary>
    /// <remarks>Only the one-file store can promise that; the preference store takes each change alone.</remarks>
    public static void Together(Action action)
    {
        if (UseJson)
            Json.Together(action);
        else
            action();
    }

    // ---- Where the texts lie

    static bool IsPlatformTyped => !UseEncryption && !UseJson;

    static string StorageKey(string key) => UseEncryption ? ObfuscateKey(key) : key;

    static void Write(string key, string value) =>
        WriteEntry(StorageKey(key), UseEncryption ? Protect(value) : value);

    static string? Read(string key)
    {
        var stored = ReadEntry(StorageKey(key));
        return stored is not null && UseEncryption ? Reveal(stored) : stored;
    }

    static void WriteEntry(string storageKey, string text)
    {
        if (UseJson)
            Json.Set(storageKey, text);
        else
            Prefs.SetText(storageKey, text);
    }

    static string? ReadEntry(string storageKey)
    {
        if (UseJson)
            return Json.Get(storageKey);
        return Prefs.Has(storageKey) ? Prefs.GetText(storageKey, "") : null;
    }

    static void DeleteEntry(string storageKey)
    {
        if (UseJson)
            Json.Delete(storageKey);
        else
            Prefs.Delete(storageKey);
    }
}
