using System.Globalization;
using System.Text.Json;

namespace Duskline.Engine;

/// <summary>
/// Small settings of this player: volume, language, the last level. Changes are written shortly after, and at
/// quit. Any thread.
/// </summary>
public static partial class Prefs
{
    const string FileName = "prefs.json";

    /// <summary>Several changes in a row become one write.</summary>
    const int WriteAfterMs = 500;
    const int RetryAfterMs = 10_000;

    static readonly Lock gate = new();

    /// <summary>Held while the disk works, so that nobody who only reads has to wait for it.</summary>
    static readonly Lock writing = new();
    static readonly Timer writer = new(_ => Save());

    // Each value stands behind a letter for its type. As text, every float comes back exactly.
    static Dictionary<string, string>? values;
    static bool changed,
        scheduled;

    /// <summary>The settings exist, but another program holds them: made-up ones must not take their place.</summary>
    static bool isOutOfReach;

    public static int GetInt(string key, int otherwise = 0) =>
        int.TryParse(Get(key, 'i'), CultureInfo.InvariantCulture, out int value) ? value : otherwise;

    public static void SetInt(string key, int value) =>
        Set(key, 'i', value.ToString(CultureInfo.InvariantCulture));

    public static float GetFloat(string key, float otherwise = 0) =>
        float.TryParse(Get(key, 'f'), CultureInfo.InvariantCulture, out float value) ? value : otherwise;

    public static void SetFloat(string key, float value) =>
        Set(key, 'f', value.ToString("R", CultureInfo.InvariantCulture));

    public static string GetText(string key, string otherwise = "") => Get(key, 't') ?? otherwise;

    public static void SetText(string key, string value) => Set(key, 't', value);

    /// <summary>All names that begin so, in no order.</summary>
    public static List<string> Names(string beginning)
    {
        lock (gate)
            return [.. Values.Keys.Where(name => name.StartsWith(beginning, StringComparison.Ordinal))];
    }

    public static bool Has(string key)
    {
        lock (gate)
            return Values.ContainsKey(key);
    }

    public static void Delete(string key)
    {
        lock (gate)
            if (Values.Remove(key))
                Changed();
    }

    /// <summary>Writes at once what is not written yet; false if that failed.</summary>
    public static bool Save()
    {
        lock (writing)
        {
            byte[] bytes;
            lock (gate)
            {
                scheduled = false;
                if (isOutOfReach)
                    return false;
                if (!changed)
                    return true;
                bytes = JsonSerializer.SerializeToUtf8Bytes(values);
                changed = false;
            }
            try
            {
                Files.Write(FileName, bytes);
                return true;
            }
            catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
            {
                lock (gate)
                    changed = true;
                writer.Change(RetryAfterMs, Timeout.Infinite);
                Log.Error($"Settings could not be saved: {failure.Message}");
                return false;
            }
        }
    }

    /// <summary>Waits for a write that is under way, or it would end up in the new store.</summary>
    internal static void ChangeStore(Action change)
    {
        lock (writing)
            lock (gate)
            {
                change();
                values = null;
                changed = isOutOfReach = false;
            }
    }

    [OnReset]
    static void StartAnew()
    {
        Save();
        ChangeStore(() => { });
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
            Changed();
        }
    }

    static void Changed()
    {
        if (!scheduled)
            writer.Change(WriteAfterMs, Timeout.Infinite);
        changed = scheduled = true;
    }

    static Dictionary<string, string> Values => values ??= ReadAll();

    static Dictionary<string, string> ReadAll()
    {
        byte[]? bytes;
        try
        {
            bytes = Files.ReadPatiently(FileName);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            isOutOfReach = true;
            Log.Error(
                $"{FileName} cannot be read: {failure.Message} Settings start anew and are not saved; the old ones "
                    + "are back once the file can be read when the game starts."
            );
            return [];
        }
        if (bytes is null)
            return [];
        try
        {
            var read = JsonSerializer.Deserialize<Dictionary<string, string>>(bytes) ?? [];
            foreach (var (key, value) in read)
                if (value is null or "")
                    read.Remove(key);
            return read;
        }
        catch (JsonException damage)
        {
            return Rescue(bytes, damage.Message);
        }
    }
}
