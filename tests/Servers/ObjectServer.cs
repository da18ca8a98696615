/*
 * Imitates an object store over HTTP, with its texts held in memory. A caller first fetches the
 * key from "credential" with its token, then sends both to put, get or list objects. Each request
 * gets one reply, from the first branch that fits.
 */
using System.Collections.Concurrent;
using System.Net;
using System.Text.Json;

namespace Duskline.Tests;

/// <summary>
/// Keeps objects for players who show their token and the key to their own folder, which it hands out itself.
/// </summary>
public sealed class ObjectServer(AccountServer accounts, string? address = null) : LoopbackServer(address)
{
    /// <summary>
    /// Names are request paths below the server's address, without a leading slash.
    /// </summary>
    public readonly ConcurrentDictionary<string, string> Objects = new();
    public volatile int Requests;

    /// <summary>Another one, and all that it has given out are good for nothing.</summary>
    public volatile string Key = "a good key";

    protected override void Answer(HttpListenerContext call)
    {
        // Counted before the checks, so refused requests count too.
        Requests++;
        var path = Uri.UnescapeDataString(
            call.Request.Url!.AbsolutePath[new Uri(Address).AbsolutePath.Length..]
        );
        // "credential" comes before the key check, since callers have no key until then. Path and
        // prefix are joined without a slash: "box" with prefix "a/p1/" gives "boxa/p1/", which
        // passes for player p1, and "box/a/p1/x" is listed as "a/p1/x".
        if (accounts.PlayerOf(call.Request.Headers["Authorization"]) is not { } player)
            Reply(call, 401, "");
        else if (path == "credential")
            Reply(call, 200, Key);
        else if (
            call.Request.Headers["X-Storage-Key"] != Key
            || !(path + call.Request.QueryString["prefix"]).Contains($"/{player}/", StringComparison.Ordinal)
        )
            Reply(call, 403, "");
        else if (call.Request.QueryString["prefix"] is { } beginning)
            Reply(
                call,
                200,
                JsonSerializer.Serialize(
                    Objects
                        .Keys.Select(name => name[(path.Length + 1)..])
                        .Where(name => name.StartsWith(beginning, StringComparison.Ordinal))
                        .Order()
                )
            );
        else if (call.Request.HttpMethod == "PUT")
        {
            // A second PUT to the same path replaces the text.
            Objects[path] = BodyOf(call);
            Reply(call, 200, "");
        }
        else
            Reply(call, Objects.ContainsKey(path) ? 200 : 404, Objects.GetValueOrDefault(path, ""));
    }
}
