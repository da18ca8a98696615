using System.Globalization;
using System.Text.Json;

namespace Duskline.Engine;

/// <summary>
/// Small settings of this player: volume, language, the last scene. Kept in memory, written by <see cref="Save"/>
/// and at quit. Any thread.
/// </summary>
public static class Prefs
{
    const string FileName = "prefs.json";

    static readonly Lock gate = new();

    // Numbers are kept as text behind a letter for their type, so that every float comes back exactly.
    static Dictionary<string, string>? values;
    static bool changed;

    public static int GetInt(string key, int otherwise = 0) =>
        Get(key, 'i') is { } text ? int.Parse(text, CultureInfo.InvariantCulture) : otherwise;

    public static void SetInt(string key, int value) => Set(key, 'i', value.ToString(CultureInfo.InvariantCulture));

    public static float GetFloat(string key, float otherwise = 0) =>
        Get(key, 'f') is { } text ? float.Parse(text, CultureInfo.InvariantCulture) : otherwise;

    public static void SetFloat(string key, float value) =>
        Set(key, 'f', value.ToString("R", CultureInfo.InvariantCulture));

    public static string GetText(string key, string otherwise = "") => Get(key, 't') ?? otherwise;

    public static void SetText(string key, string value) => Set(key, 't', value);

    public static bool Has(string key)
    {
        lock (gate)
            return Values.ContainsKey(key);
    }

    public static void Delete(string key)
    {
        lock (gate)
            changed |= Values.Remove(key);
    }

    /// <summary>Writes what has changed since the last time.</summary>
    public static void Save()
    {
        lock (gate)
        {
            if (!changed)
                return;
            Files.Write(FileName, JsonSerializer.SerializeToUtf8Bytes(values));
            changed = false;
        }
    }

    /// <summary>Reads the store anew at the next question.</summary>
    internal static void Forget()
    {
        lock (gate)
        {
            values = null;
            changed = false;
        }
    }

    static string? Get(string key, char type)
    {
        lock (gate)
            return Values.TryGetValue(key, out var value) && value[0] == type ? value[1..] : null;
    }

    static void Set(string key, char type, string value)
    {
        lock (gate)
        {
            value = type + value;
            if (Values.TryGetValue(key, out var old) && old == value)
                return;
            Values[key] = value;
            changed = true;
        }
    }

    static Dictionary<string, string> Values => values ??= ReadAll();

    static Dictionary<string, string> ReadAll()
    {
        try
        {
            if (Files.Exists(FileName))
                return JsonSerializer.Deserialize<Dictionary<string, string>>(Files.Read(FileName)) ?? [];
        }
        catch (JsonException damaged)
        {
            Log.Error($"{FileName} is damaged; settings start anew: {damaged.Message}");
        }
        return [];
    }
}
