using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Duskline.Engine;

/// <summary>What is left when the file was harmed: the notebook's pages lie in it, too.</summary>
public static partial class Prefs
{
    /// <summary>
    /// Stands here from the moment when something of the player's was found damaged until he was told of it.
    /// </summary>
    public const string DamageMark = "WasDamaged";

    /// <summary>A name and its value, whole up to what comes behind them.</summary>
    [GeneratedRegex("\"([^\"]+)\":\"([ift][^\"]*)\"(?=[,}]|$)")]
    private static partial Regex Pair();

    static Dictionary<string, string> Rescue(byte[] harmed, string problem)
    {
        var rest = new Dictionary<string, string>();
        foreach (Match pair in Pair().Matches(Encoding.UTF8.GetString(harmed)))
            if (Plain(pair.Groups[1].Value) is { } name && Plain(pair.Groups[2].Value) is { } value)
                rest[name] = value;
        var kept = KeptName();
        Log.Error($"{FileName} is damaged and kept as {kept}; {rest.Count} settings could be read: {problem}");
        try
        {
            Files.Write(kept, harmed);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            isOutOfReach = true;
            Log.Error($"{FileName} could not be copied, so settings are not saved: {failure.Message}");
        }
        rest[DamageMark] = "i1";
        Changed();
        return rest;
    }

    static string KeptName() =>
        FormattableString.Invariant($"prefs.{DateTime.UtcNow:yyyyMMdd-HHmmss-fff}.kept.json");

    /// <summary>Keeps the file as it is now beside the one in use. False if the disk refuses.</summary>
    public static bool KeepCopy()
    {
        if (!Save())
            return false;
        try
        {
            if (Files.ReadPatiently(FileName) is { } now)
                Files.Write(KeptName(), now);
            return true;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{FileName} could not be copied: {failure.Message}");
            return false;
        }
    }

    /// <summary>Null for a text that no program has written so.</summary>
    static string? Plain(string escaped)
    {
        try
        {
            return JsonSerializer.Deserialize<string>($"\"{escaped}\"");
        }
        catch (JsonException)
        {
            return null;
        }
    }
}
