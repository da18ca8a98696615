using System.Net;
using Duskline.Tests;

namespace Duskline.Game.Tests;

/// <summary>Plays all servers that the game may talk to, and notes every word it hears.</summary>
public sealed class LocalServer(LocalServer.Manner manner) : LoopbackServer
{
    public enum Manner
    {
        Answers,
        TalksRubbish,
        IsSilent,
    }

    readonly List<string> heard = [];

    /// <summary>How many requests had this in their address, headers or body.</summary>
    public int Heard(string words)
    {
        lock (heard)
            return heard.Count(request => request.Contains(words, StringComparison.OrdinalIgnoreCase));
    }

    protected override void Answer(HttpListenerContext call)
    {
        var (request, response) = (call.Request, call.Response);
        using var reader = new StreamReader(request.InputStream);
        var body = reader.ReadToEnd();
        lock (heard)
            heard.Add($"{request.HttpMethod} {request.RawUrl}\n{request.Headers}\n{body}");
        if (manner == Manner.IsSilent)
            return;
        response.StatusCode = manner == Manner.Answers ? 200 : 500;
        response.OutputStream.Write(manner == Manner.Answers ? "{}"u8 : "<rubbish"u8);
        response.Close();
    }
}
