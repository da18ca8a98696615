using System.Text.Json;
using System.Text.Json.Nodes;

namespace Duskline.Framework;

/// <summary>
/// Brings events to an address in the settings, some at a time. Holds them back until the player has been
/// asked how his data may be used; without his Yes they carry nothing that tells him from others. What could
/// not be sent waits on the disk for the next start.
/// </summary>
public sealed class EventService : Component
{
    const string PlayerKey = "KVR_Analytics_PlayerId";
    const float SecondsBetween = 15;
    const float LongestPause = 600;
    const float LongestAnswer = 10;
    const int MostAtOnce = 100;
    const int MostWaiting = 2000;

    /// <summary>Members of an event that point to one player, however they are written.</summary>
    static readonly string[] telling =
    [
        "receipt",
        "signature",
        "purchasedata",
        "transactionid",
        "receiptid",
        "userid",
    ];

    static readonly Dictionary<string, EventService> running = [];

    readonly List<JsonObject> waiting = [];
    string name = "",
        address = "",
        key = "";
    bool needsYes;

    public int Waiting => waiting.Count;

    string KeptFile => $"events{Ending}.json";
    string OwnPlayerKey => PlayerKey + Ending;
    string Ending => name == "" ? "" : "_" + name;

    [OnReset]
    static void Forget() => running.Clear();

    /// <summary>
    /// One service for each name, with a file and a player number of its own. It outlives the scene: who asks
    /// again, after a change of scene, gets the same.
    /// </summary>
    /// <param name="address">Nobody may be able to read along there.</param>
    /// <param name="name">Blank: the game's own.</param>
    /// <param name="key">Proves to the server who sends. Travels in a header, and is never written down.</param>
    /// <param name="needsYes">Without the player's Yes nothing at all is sent or kept.</param>
    public static EventService Begin(string address, string name = "", string key = "", bool needsYes = false)
    {
        if (running.GetValueOrDefault(name).OrNull() is { } known)
        {
            (known.address, known.key) = (address, key);
            return known;
        }
        var home = World.New(nameof(EventService) + name);
        home.SurviveLoads();
        var service = running[name] = home.Add<EventService>();
        (service.name, service.address, service.key, service.needsYes) = (name, address, key, needsYes);
        service.OnDisk(service.ReadKept);
        service.Run(service.Deliver());
        return service;
    }

    /// <summary>Takes it over. When nothing gets through for very long, later events are dropped.</summary>
    public void Add(JsonObject occurrence)
    {
        if (waiting.Count == MostWaiting)
            return;
        MakeFinite(occurrence);
        occurrence["at"] = Clock.GetUtcNow().ToUnixTimeSeconds();
        waiting.Add(occurrence);
    }

    /// <summary>
    /// JSON has no word for endless numbers: one of them, from somebody's price of 1e300, would hold up every
    /// event behind it.
    /// </summary>
    static void MakeFinite(JsonObject within)
    {
        foreach (var (member, value) in within.ToArray())
            if (value is JsonObject inner)
                MakeFinite(inner);
            else if (
                value is JsonValue number
                && (
                    number.TryGetValue(out float single) && !float.IsFinite(single)
                    || number.TryGetValue(out double real) && !double.IsFinite(real)
                )
            )
                within[member] = 0;
    }

    IEnumerator<Wait> Deliver()
    {
        yield return Wait.Until(static () => KVR_DataUsage.IsSettled);
        float pause = SecondsBetween;
        while (true)
        {
            yield return Wait.RealSeconds(pause);
            // Also where nothing waits: he has taken his word back.
            if (!KVR_DataUsage.MayIdentify)
                PlayerPrefsKVR.DeleteKey(OwnPlayerKey);
            if (IsForbidden)
                waiting.Clear();
            int count = Math.Min(waiting.Count, MostAtOnce);
            if (count == 0)
                continue;
            var request = new WebRequest(address, WebMethod.Post)
            {
                Text = Pack(count),
                TimeOut = LongestAnswer,
                MostBytes = 10_000,
                FollowsRedirects = false,
            };
            request.Headers["Content-Type"] = "application/json";
            if (key != "")
                request.Headers["Authorization"] = "Bearer " + key;
            using var call = Web.Send(request);
            yield return Wait.For(call);
            if (call.Succeeded || IsRefusedForEver(call.Status))
            {
                waiting.RemoveRange(0, count);
                pause = SecondsBetween;
            }
            else
                pause = Math.Min(pause * 2, LongestPause);
        }
    }

    bool IsForbidden => needsYes && !KVR_DataUsage.MayIdentify;

    /// <summary>A server that is only slow or busy takes them later.</summary>
    static bool IsRefusedForEver(int status) => status is >= 400 and < 500 and not (408 or 429);

    string Pack(int count)
    {
        var message = new JsonObject
        {
            ["game"] = App.ProductName,
            ["version"] = App.Version,
            ["events"] = Told(count),
        };
        if (KVR_DataUsage.MayIdentify)
            message["player"] = PlayerId();
        return message.ToJsonString();
    }

    /// <summary>The first of them, as far as the player allows.</summary>
    JsonArray Told(int count)
    {
        bool mayIdentify = KVR_DataUsage.MayIdentify;
        var events = new JsonArray();
        foreach (var occurrence in waiting.GetRange(0, count))
        {
            var copy = (JsonObject)occurrence.DeepClone();
            if (!mayIdentify)
                Anonymise(copy);
            events.Add(copy);
        }
        return events;
    }

    /// <summary>At every depth: whoever reports something may add fields of his own.</summary>
    static void Anonymise(JsonObject within)
    {
        foreach (var (member, value) in within.ToArray())
            if (telling.Contains(member.Replace("_", ""), StringComparer.OrdinalIgnoreCase))
                within.Remove(member);
            else if (value is JsonObject inner)
                Anonymise(inner);
    }

    /// <summary>A random number for this install, made only once it may be used.</summary>
    string PlayerId()
    {
        var id = PlayerPrefsKVR.GetString(OwnPlayerKey, "");
        if (id == "")
            PlayerPrefsKVR.SetString(OwnPlayerKey, id = Guid.NewGuid().ToString("N"));
        return id;
    }

    void ReadKept()
    {
        if (!Files.Exists(KeptFile))
            return;
        try
        {
            foreach (var occurrence in JsonNode.Parse(Files.Read(KeptFile))!.AsArray())
                waiting.Add((JsonObject)occurrence!.DeepClone());
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or InvalidCastException)
        {
            Log.Warning($"{KeptFile} cannot be read and is left out: {e.Message}");
        }
        Files.Delete(KeptFile);
    }

    /// <summary>Also when the game starts anew without being closed.</summary>
    protected override void OnDestroy()
    {
        if (waiting.Count > 0 && !IsForbidden)
            OnDisk(() => Files.Write(KeptFile, Told(waiting.Count).ToJsonString()));
    }

    /// <summary>One that refuses is no reason for an error: the game goes on without what was kept.</summary>
    void OnDisk(Action action)
    {
        try
        {
            action();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{KeptFile} stays as it is: {e.Message}");
        }
    }
}
