namespace Duskline.Framework;

/// <summary>
/// All entries in one file, held in memory as a table. A change counts at once; the file follows in the
/// background when changes have paused, and at the latest a second after the first one. A file that cannot be
/// read stays as it is: then the table begins empty and ends with the game.
/// </summary>
sealed partial class JsonStore
{
    internal const string JsonFileName = "playerprefs_kvr.json";

    // Read and written under this lock. The file itself is only touched under 'fileLock'.
    readonly Lock _jsonLock = new();
    readonly Lock fileLock = new();

    // The list of names comes first and is never missing: so a file that was cut still tells what it has lost.
    readonly Dictionary<string, string> table = new(StringComparer.Ordinal) { [PlayerPrefsKVR.KeyListKey] = "" };
    readonly Func<string, string> entryOf;
    readonly Func<string, bool> opens;
    readonly Action onDamage;
    readonly Func<bool> keepKeys;

    // The list of names is asked at every change and grows to thousands: it becomes one text only when somebody
    // reads or saves it.
    OrderedDictionary<string, bool>? names;
    bool areNamesNewer;
    bool loaded;
    bool hasFile = true;

    /// <param name="entryOf">Under which key a listed name has its value.</param>
    /// <param name="opens">Whether a stored value is whole and this install's own.</param>
    /// <param name="onDamage">Called when something is missing from the file, and may change the store.</param>
    /// <param name="keepKeys">Asked before each write: false while nobody could open the values again.</param>
    public JsonStore(
        Func<string, string> entryOf,
        Func<string, bool> opens,
        Action onDamage,
        Func<bool> keepKeys
    ) => (this.entryOf, this.opens, this.onDamage, this.keepKeys) = (entryOf, opens, onDamage, keepKeys);

    /// <summary>A table that is gone when the game ends.</summary>
    public static JsonStore WithoutFile() =>
        new(name => name, _ => true, () => { }, () => false) { loaded = true, hasFile = false };

    /// <summary>Whether its changes outlast the game.</summary>
    public bool IsKept
    {
        get
        {
            lock (_jsonLock)
                Load();
            return hasFile;
        }
    }

    public bool Has(string key) => Get(key) is not null;

    public string? Get(string key)
    {
        lock (_jsonLock)
        {
            Load();
            if (key == PlayerPrefsKVR.KeyListKey)
                StoreNames();
            return table.GetValueOrDefault(key);
        }
    }

    /// <param name="listedAs">Joins the list of names; null for an entry without a name.</param>
    public void Set(string key, string value, string? listedAs)
    {
        lock (_jsonLock)
        {
            Load();
            // Both, always: the second may be missing though the first is there.
            if (!(Change(key, value) | (listedAs is not null && ChangeName(listedAs, isListed: true))))
                return;
            changes++;
        }
        RequestSaveJsonStore();
    }

    /// <param name="listedAs">
    /// Leave the list in the same step: a name without its entry would pass for a lost value.
    /// </param>
    public void Delete(string key, params ReadOnlySpan<string> listedAs)
    {
        lock (_jsonLock)
        {
            Load();
            bool changed = Change(key, null);
            foreach (var name in listedAs)
                changed |= ChangeName(name, isListed: false);
            if (!changed)
                return;
            changes++;
        }
        RequestSaveJsonStore();
    }

    /// <param name="value">Null takes the entry out.</param>
    bool Change(string key, string? value)
    {
        var before = table.GetValueOrDefault(key);
        if (before == value)
            return false;
        Put(key, value);
        if (together > 0)
            PutBackIfItFails(key, before);
        return true;
    }

    void Put(string key, string? value)
    {
        if (value is null)
            table.Remove(key);
        else
            table[key] = value;
    }

    bool ChangeName(string name, bool isListed)
    {
        if (!List(name, isListed))
            return false;
        if (together > 0)
            ListAgainIfItFails(name, !isListed);
        return true;
    }

    /// <summary>False if nothing changes by it.</summary>
    bool List(string name, bool isListed)
    {
        names ??= ReadNames();
        bool changed = isListed ? names.TryAdd(name, true) : names.Remove(name);
        areNamesNewer |= changed;
        return changed;
    }

    OrderedDictionary<string, bool> ReadNames()
    {
        var read = new OrderedDictionary<string, bool>(StringComparer.Ordinal);
        foreach (var name in PlayerPrefsKVR.NamesIn(table.GetValueOrDefault(PlayerPrefsKVR.KeyListKey)))
            read.TryAdd(name, true);
        return read;
    }

    void StoreNames()
    {
        if (areNamesNewer)
            table[PlayerPrefsKVR.KeyListKey] = string.Join(',', names!.Keys);
        areNamesNewer = false;
    }

    /// <summary>Everything as it is now, for <see cref="PutBack"/>.</summary>
    public Dictionary<string, string> Copy()
    {
        lock (_jsonLock)
        {
            Load();
            StoreNames();
            return new(table, StringComparer.Ordinal);
        }
    }

    public void PutBack(Dictionary<string, string> copy)
    {
        lock (_jsonLock)
        {
            table.Clear();
            foreach (var (key, value) in copy)
                table[key] = value;
            names = null;
            areNamesNewer = false;
            changes++;
        }
        RequestSaveJsonStore();
    }

    /// <summary>
    /// Empties the table and removes the file. A save that was on its way does not bring it back.
    /// </summary>
    public bool Clear()
    {
        long upTo;
        lock (_jsonLock)
        {
            table.Clear();
            table[PlayerPrefsKVR.KeyListKey] = "";
            names = null;
            areNamesNewer = false;
            loaded = true;
            undo.Clear();
            upTo = ++changes;
        }
        lock (fileLock)
        {
            harmed = null;
            // Something newer may be on the disk already.
            if (written > upTo)
                return false;
            written = upTo;
            if (!hasFile || !Files.Exists(JsonFileName))
                return false;
            Files.Delete(JsonFileName);
            return true;
        }
    }
}
