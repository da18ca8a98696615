using System.Collections.Concurrent;
using System.Net;

namespace Duskline.Tests;

/// <summary>
/// The database's side on this machine: one document per address, for whoever shows the right token.
/// </summary>
/// <param name="accounts">Says who has which token; without it one token opens everything.</param>
/// <param name="address">Where it shares a port.</param>
public sealed class CloudServer(AccountServer? accounts = null, string? address = null)
    : LoopbackServer(address)
{
    public const string Token = "good token";

    public readonly ConcurrentDictionary<string, string> Documents = new();
    public volatile int Requests;

    /// <summary>Answers every request with this status instead.</summary>
    public volatile int Refusal;

    /// <summary>Sends every request on to this address.</summary>
    public volatile string? MovedTo;

    /// <summary>Called once, between a reading and the save after it.</summary>
    public Action? BeforeNextSave;

    /// <summary>Saves arrive, but whoever stands in between answers that it took too long.</summary>
    public volatile bool LosesAnswers;

    /// <summary>The connection breaks, and what connects us sends the same save once more.</summary>
    public volatile bool HearsTwice;
    volatile int saves;

    /// <summary>How many saves have arrived.</summary>
    public int Saves => saves;

    protected override void Answer(HttpListenerContext call)
    {
        Requests++;
        var path = call.Request.RawUrl!;
        var answer = "null";
        if (MovedTo is { } elsewhere)
            call.Response.Redirect(elsewhere + path[1..]);
        else if (Refusal != 0 || !Knows(call.Request.Headers["Authorization"], path))
        {
            call.Response.StatusCode = Refusal != 0 ? Refusal : 403;
            answer = "Guests have no copy here.";
        }
        else if (call.Request.HttpMethod == "PUT")
        {
            var sent = new StreamReader(call.Request.InputStream).ReadToEnd();
            Interlocked.Exchange(ref BeforeNextSave, null)?.Invoke();
            if (HearsTwice)
                Documents[path] = sent;
            if (!Fits(call.Request, path))
                call.Response.StatusCode = 412;
            else
            {
                Documents[path] = answer = sent;
                saves++;
            }
            if (LosesAnswers)
                call.Response.StatusCode = 504;
        }
        else if (call.Request.HttpMethod == "DELETE")
            Documents.TryRemove(path, out _);
        else if (Documents.TryGetValue(path, out var document))
        {
            answer = document;
            call.Response.Headers["ETag"] = MarkOf(document);
        }
        call.Response.Close(System.Text.Encoding.UTF8.GetBytes(answer), willBlock: true);
    }

    bool Knows(string? authorization, string path) =>
        accounts is null
            ? authorization == $"Bearer {Token}"
            : accounts.PlayerOf(authorization) is { } player
                && path.EndsWith($"/{player}.json", StringComparison.Ordinal);

    /// <summary>Whether the document is still the one that the sender has seen.</summary>
    bool Fits(HttpListenerRequest request, string path)
    {
        var there = Documents.GetValueOrDefault(path);
        return (request.Headers["If-Match"] is not { } known || there is not null && known == MarkOf(there))
            && (request.Headers["If-None-Match"] != "*" || there is null);
    }

    static string MarkOf(string document) =>
        $"\"{Convert.ToHexString(System.Security.Cryptography.SHA256.HashData(System.Text.Encoding.UTF8.GetBytes(document)))[..12]}\"";
}
