using System.Text;
using System.Text.Json;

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
    readonly Dictionary<string, string> table = new(StringComparer.Ordinal);
    readonly Func<string, bool> isForeign;

    // The list of names is asked at every change and grows to thousands: it becomes one text only when somebody
    // reads or saves it.
    OrderedDictionary<string, bool>? names;
    bool areNamesNewer;
    bool loaded;
    bool damaged;
    bool hasFile = true;

    /// <param name="isForeign">Whether a stored value was signed by another install, or altered.</param>
    public JsonStore(Func<string, bool> isForeign) => this.isForeign = isForeign;

    /// <summary>A table that is gone when the game ends.</summary>
    public static JsonStore WithoutFile() => new(_ => false) { loaded = true, hasFile = false };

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

    /// <summary>Not all of the file could be read when the game began.</summary>
    public bool WasDamaged { get; private set; }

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

    /// <summary>Adds to the list of names what it lacks.</summary>
    public void AddName(string name) => ChangeNames(name, isListed: true);

    public void RemoveName(string name) => ChangeNames(name, isListed: false);

    void ChangeNames(string name, bool isListed)
    {
        lock (_jsonLock)
        {
            Load();
            if (!List(name, isListed))
                return;
            if (together > 0)
                ListAgainIfItFails(name, !isListed);
            changes++;
        }
        RequestSaveJsonStore();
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
        var text = table.GetValueOrDefault(PlayerPrefsKVR.KeyListKey, "");
        foreach (var name in text.Split(',', StringSplitOptions.RemoveEmptyEntries))
            read.TryAdd(name, true);
        return read;
    }

    void StoreNames()
    {
        if (areNamesNewer)
            table[PlayerPrefsKVR.KeyListKey] = string.Join(',', names!.Keys);
        areNamesNewer = false;
    }

    public void Set(string key, string value) => Change(key, value);

    public void Delete(string key) => Change(key, null);

    /// <param name="value">Null takes the entry out.</param>
    void Change(string key, string? value)
    {
        lock (_jsonLock)
        {
            Load();
            var before = table.GetValueOrDefault(key);
            if (before == value)
                return;
            Put(key, value);
            if (together > 0)
                PutBackIfItFails(key, before);
            changes++;
        }
        RequestSaveJsonStore();
    }

    void Put(string key, string? value)
    {
        if (value is null)
            table.Remove(key);
        else
            table[key] = value;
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
            names = null;
            areNamesNewer = false;
            loaded = true;
            undo.Clear();
            upTo = ++changes;
        }
        lock (fileLock)
        {
            damaged = false;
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

    // ---- Reading the file

    void Load()
    {
        if (loaded)
            return;
        loaded = true;
        if (ReadFile() is not { Length: > 0 } text)
            return;
        var entries = Parse(text, out var problem);
        foreach (var (key, value) in entries)
            table[key] = value;
        if (problem is null && table.Values.Count(value => isForeign(value)) is > 0 and var foreign)
            problem = $"{foreign} of {table.Count} values come from another install or were altered.";
        if (problem is null)
            return;
        damaged = WasDamaged = true;
        Log.Error(
            $"PlayerPrefsKVR: Failed to load JSON store. {problem} The file is kept beside the new one."
        );
    }

    /// <summary>
    /// Waits a moment for another program that holds the file. Null when there is none, or when it stays closed:
    /// then nothing is written either, or a fresh start would take the place of the player's progress.
    /// </summary>
    string? ReadFile()
    {
        for (int wait = 25; ; wait *= 2)
            try
            {
                return Files.Exists(JsonFileName) ? Files.Read(JsonFileName) : null;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                if (wait < 2000)
                {
                    Thread.Sleep(wait);
                    continue;
                }
                hasFile = false;
                Log.Error(
                    $"PlayerPrefsKVR: Failed to load JSON store. {e.Message} The game begins anew and saves "
                        + "nothing; the progress is back once the file can be read when the game starts."
                );
                return null;
            }
    }

    /// <summary>Every entry up to the first mistake, and what is wrong with the text.</summary>
    public static Dictionary<string, string> Parse(string text, out string? problem)
    {
        var entries = new Dictionary<string, string>(StringComparer.Ordinal);
        problem = null;
        try
        {
            var json = new Utf8JsonReader(Encoding.UTF8.GetBytes(text));
            if (!json.Read() || json.TokenType != JsonTokenType.StartObject)
                throw new JsonException("It holds no store.");
            while (json.Read() && json.TokenType == JsonTokenType.PropertyName)
            {
                if (json.ValueTextEquals("entries"))
                    ReadEntries(ref json, entries);
                else
                {
                    problem = $"It was written by a newer version ('{json.GetString()}').";
                    json.Skip();
                }
            }
        }
        catch (JsonException e)
        {
            problem = e.Message;
        }
        return entries;
    }

    static void ReadEntries(ref Utf8JsonReader json, Dictionary<string, string> into)
    {
        json.Read();
        int depth = json.CurrentDepth;
        string? key = null;
        string? value = null;
        while (json.Read() && json.CurrentDepth > depth)
            if (json.TokenType == JsonTokenType.StartObject)
                (key, value) = (null, null);
            else if (json.TokenType == JsonTokenType.EndObject && key is not null)
                into[key] = value ?? "";
            else if (json.TokenType == JsonTokenType.PropertyName)
            {
                bool isKey = json.ValueTextEquals("k");
                bool isValue = json.ValueTextEquals("v");
                json.Read();
                var text = json.TokenType == JsonTokenType.String ? json.GetString() : null;
                (key, value) = (isKey ? text : key, isValue ? text : value);
            }
    }
}
