using System.Collections.Concurrent;
using System.Net;
using Duskline.Tests;

namespace Duskline.Framework.Tests;

/// <summary>
/// The database's side on this machine: one document per address, for whoever shows the right token.
/// </summary>
sealed class CloudServer : LoopbackServer
{
    public const string Token = "good token";

    public readonly ConcurrentDictionary<string, string> Documents = new();
    public volatile int Requests;

    /// <summary>Answers every request with this status instead.</summary>
    public volatile int Refusal;

    protected override void Answer(HttpListenerContext call)
    {
        Requests++;
        var path = call.Request.RawUrl!;
        var answer = "null";
        if (Refusal != 0 || call.Request.Headers["Authorization"] != $"Bearer {Token}")
        {
            call.Response.StatusCode = Refusal != 0 ? Refusal : 401;
            answer = "refused";
        }
        else if (call.Request.HttpMethod == "PUT")
            Documents[path] = answer = new StreamReader(call.Request.InputStream).ReadToEnd();
        else if (call.Request.HttpMethod == "DELETE")
            Documents.TryRemove(path, out _);
        else
            answer = Documents.GetValueOrDefault(path, "null");
        call.Response.Close(System.Text.Encoding.UTF8.GetBytes(answer), willBlock: true);
    }
}

sealed class SignedIn(string userId) : ICloudSession
{
    public string UserId => userId;

    public Task<bool> EnsureValidTokenAsync() => Task.FromResult(userId != "");

    public string GetAccessToken() => CloudServer.Token;
}
