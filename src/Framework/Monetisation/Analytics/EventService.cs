using System.Text.Json;
using System.Text.Json.Nodes;

namespace Duskline.Framework;

/// <summary>
/// Brings events to the address in the settings, some at a time. Holds them back until the player has been
/// asked how his data may be used; without his Yes they carry nothing that tells him from others. What could
/// not be sent waits on the disk for the next start.
/// </summary>
public sealed class EventService : Component
{
    const string KeptFile = "events.json";
    const string PlayerKey = "KVR_Analytics_PlayerId";
    const float SecondsBetween = 15;
    const float LongestPause = 600;
    const float LongestAnswer = 10;
    const int MostAtOnce = 100;
    const int MostWaiting = 2000;

    /// <summary>Members of an event that point to one player.</summary>
    static readonly string[] telling = ["receipt", "signature"];

    readonly List<JsonObject> waiting = [];
    string address = "";

    public int Waiting => waiting.Count;

    public static EventService Begin(string address)
    {
        var home = World.New("Event service");
        home.SurviveLoads();
        var service = home.Add<EventService>();
        service.address = address;
        service.ReadKept();
        service.Run(service.Deliver());
        return service;
    }

    /// <summary>Takes it over. When nothing gets through for very long, later events are dropped.</summary>
    public void Add(JsonObject occurrence)
    {
        if (waiting.Count == MostWaiting)
            return;
        occurrence["at"] = Clock.GetUtcNow().ToUnixTimeSeconds();
        waiting.Add(occurrence);
    }

    IEnumerator<Wait> Deliver()
    {
        yield return Wait.Until(static () => KVR_DataUsage.IsSettled);
        float pause = SecondsBetween;
        while (true)
        {
            yield return Wait.RealSeconds(pause);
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
            using var call = Web.Send(request);
            yield return Wait.For(call);
            // A server that refuses these will refuse them for ever.
            if (call.Succeeded || call.Status is >= 400 and < 500)
            {
                waiting.RemoveRange(0, count);
                pause = SecondsBetween;
            }
            else
                pause = Math.Min(pause * 2, LongestPause);
        }
    }

    string Pack(int count)
    {
        bool mayIdentify = KVR_DataUsage.MayIdentify;
        var events = new JsonArray();
        foreach (var occurrence in waiting.GetRange(0, count))
        {
            var copy = (JsonObject)occurrence.DeepClone();
            if (!mayIdentify)
                foreach (var member in telling)
                    copy.Remove(member);
            events.Add(copy);
        }
        var message = new JsonObject
        {
            ["game"] = App.ProductName,
            ["version"] = App.Version,
            ["events"] = events,
        };
        if (mayIdentify)
            message["player"] = PlayerId();
        else
            PlayerPrefsKVR.DeleteKey(PlayerKey);
        return message.ToJsonString();
    }

    /// <summary>A random number for this install, made only once it may be used.</summary>
    static string PlayerId()
    {
        var id = PlayerPrefsKVR.GetString(PlayerKey, "");
        if (id == "")
            PlayerPrefsKVR.SetString(PlayerKey, id = Guid.NewGuid().ToString("N"));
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

    protected override void OnQuit()
    {
        if (waiting.Count > 0)
            Files.Write(KeptFile, new JsonArray([.. waiting.Select(one => one.DeepClone())]).ToJsonString());
    }
}
