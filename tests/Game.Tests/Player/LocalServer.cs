using System.Net;
using System.Net.Sockets;

namespace Duskline.Game.Tests;

/// <summary>
/// Plays all servers that the game may talk to, on this machine only, and notes every word it hears.
/// </summary>
public sealed class LocalServer : IDisposable
{
    public enum Manner
    {
        Answers,
        TalksRubbish,
        IsSilent,
    }

    readonly HttpListener listener = new();
    readonly List<string> heard = [];
    readonly Manner manner;

    public string Address { get; }

    public LocalServer(Manner manner)
    {
        this.manner = manner;
        using (var probe = new TcpListener(IPAddress.Loopback, 0))
        {
            probe.Start();
            Address = $"http://127.0.0.1:{((IPEndPoint)probe.LocalEndpoint).Port}/";
        }
        listener.Prefixes.Add(Address);
        listener.Start();
        _ = Serve();
    }

    /// <summary>How many requests had this in their address, headers or body.</summary>
    public int Heard(string words)
    {
        lock (heard)
            return heard.Count(request => request.Contains(words, StringComparison.OrdinalIgnoreCase));
    }

    async Task Serve()
    {
        while (listener.IsListening)
        {
            var context = await listener.GetContextAsync();
            var (request, response) = (context.Request, context.Response);
            using var reader = new StreamReader(request.InputStream);
            var body = await reader.ReadToEndAsync();
            lock (heard)
                heard.Add($"{request.HttpMethod} {request.RawUrl}\n{request.Headers}\n{body}");
            if (manner == Manner.IsSilent)
                continue;
            response.StatusCode = manner == Manner.Answers ? 200 : 500;
            response.OutputStream.Write(manner == Manner.Answers ? "{}"u8 : "<rubbish"u8);
            response.Close();
        }
    }

    public void Dispose() => listener.Close();
}
