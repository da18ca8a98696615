using System.Text;
using System.Text.Json;

namespace Duskline.Framework;

/// <summary>Reads the file once, and finds out what is missing from it.</summary>
sealed partial class JsonStore
{
    const int MostNamesInLog = 100;

    /// <summary>
    /// Not all of the file could be read. Noted outside of it: the clean one is written at once, and the game may
    /// end before the player was told.
    /// </summary>
    public bool WasDamaged
    {
        get
        {
            lock (_jsonLock)
                Load();
            return Prefs.Has(Prefs.DamageMark);
        }
        set
        {
            if (value)
                Prefs.SetInt(Prefs.DamageMark, 1);
            else
                Prefs.Delete(Prefs.DamageMark);
            Prefs.Save();
        }
    }

    /// <summary>
    /// Some values are in no list, because the list itself was harmed. Their names come back as the game asks
    /// for them.
    /// </summary>
    public bool HasUnlisted { get; private set; }

    void Load()
    {
        if (loaded)
            return;
        loaded = true;
        if (ReadFile() is not { } file)
            return;
        var text = Encoding.UTF8.GetString(file);
        var entries = Parse(text, out var problem);
        // Sound, though nobody here has written it. A file that was cut lacks the end.
        if (entries.Count == 0 && problem is null && text.TrimEnd().EndsWith("]}", StringComparison.Ordinal))
            return;
        int unopened = 0;
        foreach (var (key, value) in entries)
            if (key == PlayerPrefsKVR.KeyListKey || opens(value))
                table[key] = value;
            else
                unopened++;
        if (!entries.ContainsKey(PlayerPrefsKVR.KeyListKey))
            problem ??= "The list of names is missing.";
        if (unopened > 0)
            problem += $" {unopened} of {entries.Count} values cannot be opened.";
        if (DropLostNames() is { } lost)
            problem += $" Lost: {lost}.";
        if (problem is null)
            return;
        harmed = file;
        WasDamaged = true;
        onDamage();
        // Written even if the player changes nothing, or the next start would complain of the same again.
        changes++;
        RequestSaveJsonStore();
        Log.Error(
            $"PlayerPrefsKVR: Failed to load JSON store. {problem.Trim()} The file is kept beside the new one."
        );
    }

    /// <summary>Takes names without a value from the list and returns them; null if there are none.</summary>
    string? DropLostNames()
    {
        names = ReadNames();
        var listed = names.Keys.ToDictionary(name => name, entryOf);
        var entries = listed.Values.ToHashSet();
        HasUnlisted = table.Keys.Any(key => key != PlayerPrefsKVR.KeyListKey && !entries.Contains(key));
        var lost = names.Keys.Where(name => !table.ContainsKey(listed[name])).ToList();
        foreach (var name in lost)
            List(name, isListed: false);
        var some = string.Join(", ", lost.Take(MostNamesInLog));
        return lost.Count > MostNamesInLog ? $"{some} and {lost.Count - MostNamesInLog} more"
            : lost.Count > 0 ? some
            : null;
    }

    /// <summary>
    /// Null when there is none, or when another program keeps it closed: then nothing is written either, or a
    /// fresh start would take the place of the player's progress.
    /// </summary>
    byte[]? ReadFile()
    {
        try
        {
            return Files.ReadPatiently(JsonFileName);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            hasFile = false;
            Log.Error(
                $"PlayerPrefsKVR: Failed to load JSON store. {e.Message} The game begins anew and saves "
                    + "nothing; the progress is back once the file can be read when the game starts."
            );
            return null;
        }
    }

    /// <summary>Every entry that is whole, and what is wrong with the text.</summary>
    public static Dictionary<string, string> Parse(string text, out string? problem)
    {
        var entries = new Dictionary<string, string>(StringComparer.Ordinal);
        problem = text == "" ? "It is empty." : null;
        if (problem is not null)
            return entries;
        // A file that only lacks its last brackets has lost nothing.
        foreach (var end in (ReadOnlySpan<string>)["", "}", "]}", "}]}"])
            try
            {
                entries.Clear();
                string? strange = null;
                ReadStore(Encoding.UTF8.GetBytes(text + end), entries, ref strange);
                problem = strange;
                return entries;
            }
            catch (Exception e) when (IsMistake(e))
            {
                problem ??= e.Message;
            }
        entries.Clear();
        ReadPieces(Encoding.UTF8.GetBytes(text), entries);
        return entries;
    }

    /// <summary>The second comes from half a character that is written as a number.</summary>
    static bool IsMistake(Exception e) => e is JsonException or InvalidOperationException;

    static void ReadStore(byte[] text, Dictionary<string, string> into, ref string? problem)
    {
        var json = new Utf8JsonReader(text);
        if (!json.Read() || json.TokenType != JsonTokenType.StartObject)
            throw new JsonException("It holds no store.");
        bool hasEntries = false;
        while (json.Read() && json.TokenType == JsonTokenType.PropertyName)
        {
            if (json.ValueTextEquals("entries"))
            {
                hasEntries = true;
                json.Read();
                while (json.Read() && json.TokenType == JsonTokenType.StartObject)
                    if (!ReadEntry(ref json, into))
                        problem = "An entry lacks its name or its value.";
                if (json.TokenType != JsonTokenType.EndArray)
                    throw new JsonException("Its entries are no list of names and values.");
            }
            else
            {
                problem = $"It was written by a newer version ('{json.GetString()}').";
                json.Skip();
            }
        }
        // Throws for anything behind the end.
        json.Read();
        if (!hasEntries)
            throw new JsonException("It has no entries.");
    }

    /// <summary>Behind a broken place it goes on with the next entry.</summary>
    static void ReadPieces(ReadOnlySpan<byte> text, Dictionary<string, string> into)
    {
        var start = "{\"k\":"u8;
        for (int at = text.IndexOf(start); at >= 0; at = text.IndexOf(start))
        {
            text = text[at..];
            try
            {
                var json = new Utf8JsonReader(text);
                json.Read();
                ReadEntry(ref json, into);
            }
            catch (Exception e) when (IsMistake(e))
            {
                // The loss shows when its name is missed.
            }
            text = text[start.Length..];
        }
    }

    /// <summary>From the bracket that opens it to the one that closes it. False if it lacks something.</summary>
    static bool ReadEntry(ref Utf8JsonReader json, Dictionary<string, string> into)
    {
        string? key = null;
        string? value = null;
        while (json.Read() && json.TokenType == JsonTokenType.PropertyName)
        {
            bool isKey = json.ValueTextEquals("k");
            bool isValue = json.ValueTextEquals("v");
            json.Read();
            var text = json.TokenType == JsonTokenType.String ? json.GetString() : null;
            json.Skip();
            (key, value) = (isKey ? text : key, isValue ? text : value);
        }
        if (json.TokenType != JsonTokenType.EndObject)
            throw new JsonException("An entry does not end.");
        if (key is not null)
            into[key] = value ?? "";
        return key is not null && value is not null;
    }
}
