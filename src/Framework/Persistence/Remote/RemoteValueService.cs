using System.Text.Json;

namespace Duskline.Framework;

/// <summary>
/// One JSON map of names and values, fetched once per start from the address in the settings. The last good
/// answer is kept and serves when the address cannot be reached.
/// </summary>
public static class RemoteValueService
{
    internal const string Name = "Duskline Services";
    const string KeptFile = "remote_values.json";

    // Waits 2, 4, 8 ... seconds between tries, at last 64.
    const int MostDoublings = 6;

    static Dictionary<string, string>? values;

    /// <summary>Those of an earlier start, until the server answers.</summary>
    static Dictionary<string, string>? earlier;
    static bool isAsking;

    [OnReset]
    static void Forget()
    {
        values = earlier = null;
        isAsking = false;
    }

    /// <summary>
    /// Whether it holds values; those of an earlier start count when the server cannot be reached.
    /// </summary>
    public static bool IsReady => values is not null;

    /// <summary>Starts to ask. Without an address there is nothing to wait for.</summary>
    public static void Initialize()
    {
        if (isAsking || IsReady)
            return;
        var address = KVR_RemoteManagerConfig.Instance?.remoteValuesAddress ?? "";
        if (address.Trim() == "")
            values = [];
        else
            _ = Ask(address);
    }

    static async Task Ask(string address)
    {
        isAsking = true;
        earlier = ReadKept();
        for (int failures = 1; isAsking; failures++)
        {
            var call = await Web.Send(new WebRequest(address));
            if (!isAsking)
                return;
            if (call.Succeeded && Parse(call.Text) is { } fresh)
            {
                values = fresh;
                Keep(call.Bytes);
                return;
            }
            Log.Warning($"Remote values: {call.Error ?? "the answer is no map of values"}");
            values = earlier;
            if (IsReady)
                return;
            await Task.Delay(TimeSpan.FromSeconds(1 << Math.Min(failures, MostDoublings)), World.Clock);
        }
    }

    /// <summary>
    /// The value as text; the given one when the service has none for the name. A server that is slow today must
    /// not change prices back for one evening: until it answers, the last good answer counts.
    /// </summary>
    public static string GetText(string name, string otherwise) =>
        (values ?? earlier)?.GetValueOrDefault(name) ?? otherwise;

    static Dictionary<string, string>? ReadKept()
    {
        try
        {
            return Files.Exists(KeptFile) ? Parse(Files.Read(KeptFile)) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Remote values: the last answer cannot be read. {e.Message}");
            return null;
        }
    }

    static void Keep(byte[] answer)
    {
        try
        {
            Files.Write(KeptFile, answer);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Remote values: the answer cannot be kept. {e.Message}");
        }
    }

    static Dictionary<string, string>? Parse(string text)
    {
        try
        {
            using var document = JsonDocument.Parse(text);
            var map = new Dictionary<string, string>(StringComparer.Ordinal);
            foreach (var member in document.RootElement.EnumerateObject())
                if (member.Value.ValueKind != JsonValueKind.Null)
                    map[member.Name] = member.Value.ToString();
            return map;
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            return null;
        }
    }
}
