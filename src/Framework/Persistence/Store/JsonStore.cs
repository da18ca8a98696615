using System.Text;
using System.Text.Json;

namespace Duskline.Framework;

/// <summary>
/// All entries in one file, held in memory as a table. A change counts at once; the file follows in the
/// background when changes have paused, and at the latest a second after the first one.
/// </summary>
sealed partial class JsonStore
{
    internal const string JsonFileName = "playerprefs_kvr.json";

    // Read and written under this lock. The file itself is only touched under 'fileLock', taken first.
    readonly Lock tableLock = new();
    readonly Lock fileLock = new();
    readonly Dictionary<string, string?> table = new(StringComparer.Ordinal);
    readonly Func<string, bool> isForeign;
    readonly StringBuilder grown = new();
    string? grownKey;
    bool isGrown;
    bool loaded;
    bool damaged;
    DateTime nextTry;

    /// <param name="isForeign">Whether a stored value was signed by another install, or altered.</param>
    public JsonStore(Func<string, bool> isForeign) => this.isForeign = isForeign;

    public bool Has(string key) => Get(key) is not null;

    public string? Get(string key)
    {
        lock (tableLock)
        {
            Load();
            FinishGrown();
            return table.GetValueOrDefault(key);
        }
    }

    /// <summary>
    /// Adds to the end of a text that only ever grows. It is put together when somebody reads it.
    /// </summary>
    public void Append(string key, string separator, string part)
    {
        lock (tableLock)
        {
            Load();
            if (grownKey != key)
            {
                FinishGrown();
                grownKey = key;
                grown.Clear().Append(table.GetValueOrDefault(key));
            }
            grown.Append(grown.Length == 0 ? "" : separator).Append(part);
            isGrown = true;
            changes++;
        }
        RequestSave();
    }

    void FinishGrown()
    {
        if (!isGrown)
            return;
        isGrown = false;
        table[grownKey!] = grown.ToString();
    }

    /// <summary>
    /// Before anything else changes the table: what has grown so far is a text like any other.
    /// </summary>
    void StopGrowing()
    {
        FinishGrown();
        grownKey = null;
    }

    public void Set(string key, string value)
    {
        lock (tableLock)
        {
            Load();
            if (key == grownKey)
                StopGrowing();
            if (table.TryGetValue(key, out var present) && present == value)
                return;
            table[key] = value;
            changes++;
        }
        RequestSave();
    }

    public void Delete(string key)
    {
        lock (tableLock)
        {
            Load();
            if (key == grownKey)
                StopGrowing();
            if (loaded)
            {
                if (!table.Remove(key))
                    return;
            }
            else
                table[key] = null; // the file, once it can be read, must not bring it back
            changes++;
        }
        RequestSave();
    }

    /// <summary>
    /// Empties the table and removes the file. A save that was on its way does not bring it back.
    /// </summary>
    public bool Clear()
    {
        lock (fileLock)
        lock (tableLock)
        {
            StopGrowing();
            table.Clear();
            loaded = true;
            damaged = false;
            written = changes;
            if (!Files.Exists(JsonFileName))
                return false;
            Files.Delete(JsonFileName);
            return true;
        }
    }

    // ---- Reading the file

    void Load()
    {
        if (loaded || DateTime.UtcNow < nextTry)
            return;
        if (!TryRead(out var text))
        {
            nextTry = DateTime.UtcNow.AddSeconds(1);
            return;
        }
        StopGrowing();
        loaded = true;
        if (text == "")
            return;
        var entries = Parse(text, out var problem);
        if (nextTry != default)
            problem ??= "It could not be read when the game began.";
        Merge(entries);
        if (problem is null && entries.Values.Count(isForeign) is > 0 and var foreign)
            problem = $"{foreign} of {entries.Count} values come from another install or were altered.";
        if (problem is null)
            return;
        damaged = true;
        Log.Error(
            $"PlayerPrefsKVR: Failed to load JSON store. {problem} The file is kept beside the new one."
        );
    }

    /// <summary>
    /// Waits a moment for another program that holds the file: taking it for empty would lose it.
    /// </summary>
    static bool TryRead(out string text)
    {
        for (int wait = 25; ; wait *= 2)
            try
            {
                text = Files.Exists(JsonFileName) ? Files.Read(JsonFileName) : "";
                return true;
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                if (wait < 500)
                {
                    Thread.Sleep(wait);
                    continue;
                }
                Log.Error($"PlayerPrefsKVR: Failed to load JSON store. {e.Message}");
                text = "";
                return false;
            }
    }

    /// <summary>What was set or deleted while the file could not be read is newer than the file.</summary>
    void Merge(Dictionary<string, string> entries)
    {
        foreach (var (key, value) in entries)
            table.TryAdd(key, value);
        foreach (var (key, value) in table.ToArray())
            if (value is null)
                table.Remove(key);
    }

    /// <summary>Every entry that can be read, and what else the file holds.</summary>
    public static Dictionary<string, string> Parse(string text, out string? problem)
    {
        var entries = new Dictionary<string, string>(StringComparer.Ordinal);
        problem = null;
        try
        {
            using var document = JsonDocument.Parse(text);
            foreach (var member in document.RootElement.EnumerateObject())
                if (member.Name != "entries")
                    problem = $"It was written by a newer version ('{member.Name}').";
                else
                    foreach (var entry in member.Value.EnumerateArray())
                        if (entry.ValueKind == JsonValueKind.Object && TextOf(entry, "k") is { } key)
                            entries[key] = TextOf(entry, "v") ?? "";
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            problem = e.Message;
        }
        return entries;
    }

    static string? TextOf(JsonElement entry, string name) =>
        entry.TryGetProperty(name, out var member) && member.ValueKind == JsonValueKind.String
            ? member.GetString()
            : null;
}
