namespace Duskline.Framework;

/// <summary>
/// Whole copies of the store: for this install as they lie there, for other installs as plain values.
/// </summary>
public static partial class PlayerPrefsKVR
{
    const string Category = "Security";

    // Sign-in data belongs to this device: in a copy it would hand out the session, and a restore would revive it.
    // Two installs with one identity would be taken for one by whoever counts them, and reminders are the system's.
    static readonly string[] stayHere =
    [
        "kvr_",
        "KVR_Sec_",
        "KVR_LoginStatus_",
        "KVR_LoginName_",
        "KVR_Analytics_PlayerId",
        "KVR_Ads_AdvertisingId",
        "KVR_SupportTimerEndTime",
        "KVR_NotificationHandler_",
        "NotificationID",
        "KVR_DailyScheduled",
        "KVR_DailyId",
        "KVR_Settings_Notifications",
        // What suits one machine may be too much for the next.
        "KVR_Settings_Quality",
        "KVR_Settings_Shadows",
        "KVR_Settings_FPS",
        "KVR_Settings_FullScreen",
    ];

    static bool StaysHere(string key) =>
        Array.Exists(stayHere, beginning => key.StartsWith(beginning, StringComparison.Ordinal));

    /// <summary>
    /// Every listed entry by its typed key. Protected ones stay protected, so only this install can read them
    /// back.
    /// </summary>
    public static Dictionary<string, object> ExportAllPlayerPrefs()
    {
        DebugKVR.Log($"UseJson status:{UseJson}", Category);
        var all = new Dictionary<string, object>(StringComparer.Ordinal);
        foreach (var typed in GetAllKeys())
        {
            var key = ExtractKey(typed);
            if (!IsTyped(typed) || StaysHere(key) || !HasKey(key))
                continue;
            all[typed] = (IsPlatformTyped, typed[0]) switch
            {
                (true, 'I') => Prefs.GetInt(key, 0),
                (true, 'F') => Prefs.GetFloat(key, 0),
                _ => ReadEntry(StorageKey(key))!,
            };
        }
        return all;
    }

    /// <summary>Takes a copy of this install back: all of it, or nothing if one value is unusable.</summary>
    public static void ImportAllPlayerPrefs(IReadOnlyDictionary<string, object> entries)
    {
        var checkedOnes = new List<(string Typed, string Key, string Text)>();
        foreach (var (typed, value) in entries)
        {
            if (string.IsNullOrEmpty(typed) || !IsTyped(typed) || StaysHere(ExtractKey(typed)))
                continue;
            var text = NumberText.Of(value) ?? "";
            if (UseEncryption ? Reveal(text) is null : IsPlatformTyped && !IsOfType(typed, text))
                throw new FormatException(
                    $"'{ExtractKey(typed)}' cannot be taken over; nothing was changed."
                );
            checkedOnes.Add((typed, ExtractKey(typed), text));
        }
        foreach (var (typed, key, text) in checkedOnes)
        {
            if (IsPlatformTyped)
                SetTyped(typed, text);
            else
                WriteEntry(typed[..2], key, text);
        }
        Save();
    }

    /// <summary>
    /// The player's values in plain text, to be read by another install. For trusted connections only.
    /// </summary>
    internal static Dictionary<string, string> ExportValues()
    {
        var all = new Dictionary<string, string>(StringComparer.Ordinal);
        // What the game makes up meanwhile must not take the place of a good copy.
        if (IsProgressOutOfReach)
            return all;
        foreach (var typed in GetAllKeys())
        {
            var key = ExtractKey(typed);
            if (!IsTyped(typed) || StaysHere(key) || !HasKey(key))
                continue;
            var value = (IsPlatformTyped, typed[0]) switch
            {
                (true, 'I') => NumberText.Of(Prefs.GetInt(key, 0)),
                (true, 'F') => NumberText.Of(Prefs.GetFloat(key, 0)),
                _ => Read(typed[..2], key),
            };
            // A name that now holds a text may still be listed as a number.
            if (value is not null && IsOfType(typed, value))
                all[typed] = value;
        }
        AddTravelling(all);
        return all;
    }

    /// <summary>
    /// The same as one text in the form of the store's own file; null when there is nothing.
    /// </summary>
    internal static string? ExportStoreText()
    {
        var values = ExportValues();
        if (values.Count == 0)
            return null;
        var entries = values
            .Select(pair => KeyValuePair.Create(ExtractKey(pair.Key), pair.Value))
            .ToList();
        entries.Add(new(KeyListKey, string.Join(',', values.Keys)));
        return JsonStore.Serialize(entries);
    }

    /// <summary>
    /// Replaces the player's values by those of such a text. False, and nothing changed, if it is unusable.
    /// </summary>
    internal static bool ImportStoreText(string text)
    {
        var entries = JsonStore.Parse(text, out var problem);
        var keys = entries.GetValueOrDefault(KeyListKey);
        if (problem is not null || keys is null && entries.Count > 0)
            return false;
        var values = new Dictionary<string, string>(StringComparer.Ordinal);
        foreach (var typed in NamesIn(keys))
            if (
                entries.TryGetValue(ExtractKey(typed), out var value)
                || entries.TryGetValue(ObfuscateKey(ExtractKey(typed)), out value)
            )
                values[typed] = value;
            else
                // Half a copy: what it lacks would be deleted here.
                return false;
        return ImportValues(values, replaceAll: true);
    }

    /// <summary>
    /// Takes values from another install; this install's own keys protect them from now on. False, and
    /// nothing changed, if one of them is unusable.
    /// </summary>
    /// <param name="replaceAll">Also removes what the copy does not have.</param>
    internal static bool ImportValues(IReadOnlyDictionary<string, string> values, bool replaceAll)
    {
        if (IsProgressOutOfReach)
            return false;
        var plain = new Dictionary<string, string>(StringComparer.Ordinal);
        foreach (var (typed, value) in values)
        {
            if (!IsTyped(typed) || StaysHere(ExtractKey(typed)))
                continue;
            // Copies of older versions hold protected texts, which open only on the install that made them.
            var text = IsSecret(value, out _, out _) ? Reveal(value) : value;
            if (text is null)
                return false;
            if (IsOfType(typed, text))
                plain[typed] = text;
            else if (!values.ContainsKey("S_" + ExtractKey(typed)))
                return false;
        }
        // Nothing to take his progress away for.
        if (plain.Count == 0)
            return true;
        KeepTravelling(plain, replaceAll);
        if (replaceAll)
            foreach (var typed in GetAllKeys())
                if (!plain.ContainsKey(typed) && !StaysHere(ExtractKey(typed)))
                    DeleteKey(ExtractKey(typed));
        foreach (var (typed, text) in plain)
            SetTyped(typed, text);
        Save();
        return true;
    }

    static bool IsOfType(string typed, string text) =>
        typed[0] switch
        {
            'I' => NumberText.TryInt(text, out _),
            'F' => NumberText.TryFloat(text, out _),
            _ => true,
        };

    static void SetTyped(string typed, string text)
    {
        var key = ExtractKey(typed);
        if (typed[0] == 'I' && NumberText.TryInt(text, out int whole))
            SetInt(key, whole);
        else if (typed[0] == 'F' && NumberText.TryFloat(text, out float number))
            SetFloat(key, number);
        else
            SetString(key, text);
    }

    /// <summary>Deletes the player's progress and this install's keys.</summary>
    public static void ClearAllData()
    {
        try
        {
            var keys = GetAllKeys();
            forThisRun?.Clear();
            json ??= OpenStore();
            json.Clear();
            foreach (var name in keyNames)
            {
                ProtectedKeys.Delete(name);
                Prefs.Delete(name);
            }
            material = unkept = null;
            Prefs.Delete(KeyListKey);
            foreach (var typed in keys)
            {
                Prefs.Delete(ExtractKey(typed));
                Prefs.Delete(ObfuscateKey(ExtractKey(typed)));
            }
            Prefs.Save();
            Log.Info(
                "PlayerPrefsKVR: Successfully cleared all data "
                    + "(JSON file, memory cache, encryption keys, and tracked keys)"
            );
        }
        catch (Exception e)
        {
            Log.Error($"PlayerPrefsKVR: Failed to clear all data. Error: {e.Message}");
            throw;
        }
    }

    /// <summary>Deletes the file and its table; keys and preferences stay.</summary>
    public static void ClearJsonData()
    {
        try
        {
            if (Json.Clear())
                Log.Info($"PlayerPrefsKVR: Deleted JSON file at: {JsonStore.JsonFileName}");
            Log.Info("PlayerPrefsKVR: Successfully cleared JSON data and memory cache");
        }
        catch (Exception e)
        {
            Log.Error($"PlayerPrefsKVR: Failed to clear JSON data. Error: {e.Message}");
            throw;
        }
    }
}
