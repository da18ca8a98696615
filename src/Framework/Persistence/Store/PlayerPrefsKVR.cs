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

    /// <summary>
    /// What he gets now is gone at the next start: his progress is out of reach, or a copy of it waits for that start.
    /// </summary>
    internal static bool KeepsNothing => isRestored || IsProgressOutOfReach;

    /// <summary>
    /// His progress was made by another account or on another machine and can never be opened here. It stays
    /// untouched, and the game keeps nothing, until he quits or decides to <see cref="StartAnew"/>.
    /// </summary>
    public static bool IsProgressForeign => AreKeysOutOfReach && areKeysForeign;

    /// <summary>
    /// Some of the player's progress could not be read and has begun anew. True until he was told, even if that
    /// takes until the next start.
    /// </summary>
    public static bool WasProgressDamaged => UseJson && Json.WasDamaged;

    /// <summary>The disk refuses the player's progress: it is full, or another program holds the file.</summary>
    public static bool IsSavingRefused => UseJson && Json.IsRefused;

    /// <summary>The player knows of the damage: the next start is quiet.</summary>
    public static void DamageWasTold() => Json.WasDamaged = false;

    // Without settings the player's values are protected all the same.
    static bool IsProtected => Settings is null or { EnableEnc: true };

    [OnReset]
    static void Forget()
    {
        // First: what it writes may need the keys again.
        json?.Close();
        securityConfig = null;
        material = null;
        isRestored = false;
        travelling.Clear();
        json = forThisRun = null;
        TakenBack = null;
        unkept = null;
    }

    public static bool HasKey(string key)
    {
        var at = StorageKey(key);
        return UseJson ? Json.Has(at) : Prefs.Has(at);
    }

    public static void SetString(string key, string? value) => Write("S_", key, value ?? "");

    public static string GetString(string key, string defaultValue) => Read("S_", key) ?? defaultValue;

    public static void SetInt(string key, int value)
    {
        if (!Takes(key))
            return;
        if (!IsPlatformTyped)
        {
            Write("I_", key, NumberText.Of(value));
            return;
        }
        Prefs.SetInt(key, value);
        TrackKey("I_", key);
    }

    public static int GetInt(string key, int defaultValue)
    {
        if (IsPlatformTyped)
            return Prefs.GetInt(key, defaultValue);
        return NumberText.TryInt(Read("I_", key), out int value) ? value : defaultValue;
    }

    public static void SetFloat(string key, float value)
    {
        if (!Takes(key))
            return;
        if (!IsPlatformTyped)
        {
            Write("F_", key, NumberText.Of(value));
            return;
        }
        Prefs.SetFloat(key, value);
        TrackKey("F_", key);
    }

    public static float GetFloat(string key, float defaultValue)
    {
        if (IsPlatformTyped)
            return Prefs.GetFloat(key, defaultValue);
        return NumberText.TryFloat(Read("F_", key), out float value) ? value : defaultValue;
    }

    public static void SetBool(string key, bool value) => SetInt(key, value ? 1 : 0);

    public static bool GetBool(string key, bool defaultValue)
    {
        // Plain in the file, whatever isn't "1" is a no.
        if (UseJson && !UseEncryption && Read("I_", key) is { } plain)
            return plain == "1";
        return GetInt(key, defaultValue ? 1 : 0) == 1;
    }

    public static void DeleteKey(string key)
    {
        if (!Takes(key))
            return;
        if (UseJson)
        {
            Json.Delete(StorageKey(key), "S_" + key, "I_" + key, "F_" + key);
            return;
        }
        Prefs.Delete(StorageKey(key));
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
        if (!UseJson)
        {
            action();
            return;
        }
        try
        {
            Json.Together(action);
        }
        catch
        {
            TakenBack.Raise();
            throw;
        }
    }

    /// <summary>An action that threw has left no trace here: who holds a copy of it reads again.</summary>
    public static event Action? TakenBack;

    // ---- Where the texts lie

    static bool IsPlatformTyped => !UseEncryption && !UseJson;

    static string StorageKey(string key) => UseEncryption ? ObfuscateKey(key) : key;

    /// <summary>A restored copy waits for the next start, untouched. Whoever signs out is out all the same.</summary>
    static bool Takes(string key) => !isRestored || StaysHere(key);

    static void Write(string type, string key, string value)
    {
        if (Takes(key))
            WriteEntry(type, key, UseEncryption ? Protect(value) : value);
    }

    static void WriteEntry(string type, string key, string stored)
    {
        if (UseJson)
        {
            Json.Set(StorageKey(key), stored, listedAs: CanBeListed(type, key) ? type + key : null);
            return;
        }
        Prefs.SetText(StorageKey(key), stored);
        TrackKey(type, key);
    }

    static string? Read(string type, string key)
    {
        if (ReadEntry(StorageKey(key)) is not { } stored)
            return null;
        var value = UseEncryption ? Reveal(stored) : stored;
        // The list was harmed. Copies for other installs hold only what it names.
        if (value is not null && UseJson && Json.HasUnlisted)
            WriteEntry(type, key, stored);
        return value;
    }

    static string? ReadEntry(string storageKey)
    {
        if (UseJson)
            return Json.Get(storageKey);
        return Prefs.Has(storageKey) ? Prefs.GetText(storageKey, "") : null;
    }
}
