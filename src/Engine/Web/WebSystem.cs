using System.Collections.Concurrent;

namespace Duskline.Engine;

/// <summary>Brings answers to the main thread in the frame's first phase.</summary>
public sealed class WebSystem : IWorldSystem
{
    readonly ConcurrentQueue<(WebCall Call, WebAnswer Answer)> arrived = new();

    /// <summary>Tests answer here instead of a server; null lets the request go out.</summary>
    public Func<WebRequest, WebAnswer?>? Instead { get; set; }

    /// <summary>Tests pull the plug here; null asks the machine.</summary>
    public bool? Online { get; set; }

    public void Attach(World world) => world.On(Phase.Completions, Deliver);

    internal WebCall Send(WebRequest request)
    {
        var call = new WebCall();
        if (request.Address.Trim() == "")
            arrived.Enqueue((call, new(WebResult.BadAnswer, Error: "No address")));
        else if (Instead?.Invoke(request) is { } answer)
            arrived.Enqueue((call, answer));
        else
            _ = Task.Run(async () => arrived.Enqueue((call, await WebClient.Ask(request, call.Aborted))));
        return call;
    }

    void Deliver()
    {
        for (int left = arrived.Count; left > 0 && arrived.TryDequeue(out var next); left--)
            next.Call.Finish(next.Answer);
    }
}
