using System.Collections.Concurrent;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Web;

namespace Duskline.Tests;

/// <summary>
/// Signs players in by their browser, as OpenID says, and is the service that knows them afterwards. Strict: a code, a
/// secret or a refresh token that is used twice or doesn't fit gets nothing.
/// </summary>
/// <param name="address">Where it shares a port.</param>
/// <param name="network">Whoever is known there is known here, too.</param>
public sealed class AccountServer(string? address = null, AccountServer? network = null)
    : LoopbackServer(address)
{
    sealed record Visit(string Player, string Challenge, string Return);

    readonly ConcurrentDictionary<string, Visit> codes = new();

    /// <summary>Of accounts, and of players: each by its token.</summary>
    readonly ConcurrentDictionary<string, string> accounts = new(),
        players = new(),
        refreshing = new();

    /// <summary>Whoever comes by the browser is this one, unless the page asks.</summary>
    public volatile string Player = "ada";

    /// <summary>Shows a page with names and mishaps to choose from, in place of going on at once.</summary>
    public volatile bool Asks;

    /// <summary>Requests whose path ends so get this status instead; 0 = silence.</summary>
    public readonly ConcurrentDictionary<string, int> Instead = new();

    /// <summary>"decline", "state" (somebody else's answer), or nothing.</summary>
    public volatile string Mishap = "";

    /// <summary>Stands before every player's name.</summary>
    public volatile string Title = "";

    /// <summary>Seconds that its tokens are good.</summary>
    public volatile int TokenSeconds = 3600;

    /// <summary>Everything that must never be read anywhere.</summary>
    public readonly ConcurrentBag<string> Secrets = [];

    public volatile int Requests;

    /// <summary>Null for guests and for tokens from elsewhere.</summary>
    public string? PlayerOf(string? authorization) =>
        authorization?.Split(' ') is ["Bearer", var token] ? players.GetValueOrDefault(token) : null;

    protected override void Answer(HttpListenerContext call)
    {
        Requests++;
        var path = call.Request.Url!.AbsolutePath[new Uri(Address).AbsolutePath.Length..];
        foreach (var (end, status) in Instead)
            if (path.EndsWith(end, StringComparison.Ordinal))
            {
                if (status != 0)
                    Reply(call, status, "{}");
                return;
            }
        switch (path)
        {
            case ".well-known/openid-configuration":
                Reply(
                    call,
                    200,
                    Write(
                        ("issuer", Address),
                        ("authorization_endpoint", Address + "authorize"),
                        ("token_endpoint", Address + "token")
                    )
                );
                break;
            case "authorize":
                Authorize(call, HttpUtility.ParseQueryString(call.Request.Url.Query));
                break;
            case "token":
                Exchange(call, HttpUtility.ParseQueryString(BodyOf(call)));
                break;
            case "players/sign-in":
                SignIn(call);
                break;
            case var _ when path.StartsWith("players/links/", StringComparison.Ordinal):
                Reply(call, PlayerOf(call.Request.Headers["Authorization"]) is null ? 401 : 200, "{}");
                break;
            default:
                Reply(call, 404, "{}");
                break;
        }
    }

    void Authorize(HttpListenerContext call, System.Collections.Specialized.NameValueCollection words)
    {
        var back = words["redirect_uri"] ?? "";
        if (words["code_challenge_method"] != "S256" || !Uri.TryCreate(back, UriKind.Absolute, out _))
        {
            Reply(call, 400, "{}");
            return;
        }
        if (Asks && words["choice"] is null)
        {
            Reply(call, 200, Page(call.Request.Url!.Query), "text/html");
            return;
        }
        var mishap = words["choice"] ?? Mishap;
        var code = Secret();
        codes[code] = new(words["as"] ?? Player, words["code_challenge"]!, back);
        var answer = mishap switch
        {
            "decline" => $"error=access_denied&state={words["state"]}",
            "state" => $"code={code}&state=another",
            _ => $"code={code}&state={words["state"]}",
        };
        if (mishap is "409" or "0")
            Instead["sign-in"] = int.Parse(mishap);
        else if (Asks)
            Instead.Clear();
        call.Response.Redirect($"{back}?{answer}");
        call.Response.Close();
    }

    /// <summary>For trying by hand.</summary>
    static string Page(string query)
    {
        var page = new StringBuilder("<meta charset=utf-8><title>Sign in</title><h1>Who are you?</h1>");
        foreach (
            var (words, choice) in new[]
            {
                ("Ada", "&as=ada&choice="),
                ("Ben", "&as=ben&choice="),
                ("I don't want to", "&choice=decline"),
                ("Come back with a foreign answer", "&choice=state"),
                ("Ada, but the service says that she belongs to somebody else", "&as=ada&choice=409"),
                ("Ada, but the service is silent", "&as=ada&choice=0"),
            }
        )
            page.Append($"<p><a href='{HttpUtility.HtmlEncode(query + choice)}'>{words}</a>");
        return page.ToString();
    }

    void Exchange(HttpListenerContext call, System.Collections.Specialized.NameValueCollection words)
    {
        string? player = null;
        if (words["grant_type"] == "refresh_token")
            refreshing.TryRemove(words["refresh_token"] ?? "", out player);
        else if (codes.TryRemove(words["code"] ?? "", out var visit))
        {
            var proof = SHA256.HashData(Encoding.ASCII.GetBytes(words["code_verifier"] ?? ""));
            var challenge = Convert.ToBase64String(proof).TrimEnd('=').Replace('+', '-').Replace('/', '_');
            if (challenge == visit.Challenge && words["redirect_uri"] == visit.Return)
                player = visit.Player;
        }
        if (player is null)
        {
            Reply(call, 400, Write(("error", "invalid_grant")));
            return;
        }
        var (access, refresh) = (Secret(), Secret());
        accounts[access] = refreshing[refresh] = player;
        Reply(
            call,
            200,
            Write(
                ("access_token", access),
                ("refresh_token", refresh),
                ("expires_in", TokenSeconds),
                ("user_id", player)
            )
        );
    }

    void SignIn(HttpListenerContext call)
    {
        using var proof = JsonDocument.Parse(BodyOf(call));
        var shown = proof.RootElement.GetProperty("token").GetString()!;
        if ((accounts.GetValueOrDefault(shown) ?? network?.accounts.GetValueOrDefault(shown)) is not { } player)
        {
            Reply(call, 401, "{}");
            return;
        }
        var token = Secret();
        players[token] = player;
        Reply(
            call,
            200,
            Write(
                ("playerId", player),
                ("playerName", $"{Title}{char.ToUpperInvariant(player[0])}{player[1..]}"),
                ("accessToken", token),
                ("seconds", TokenSeconds)
            )
        );
    }

    string Secret()
    {
        var secret = Convert.ToHexString(RandomNumberGenerator.GetBytes(16));
        Secrets.Add(secret);
        return secret;
    }

    static string Write(params (string Name, object Value)[] members) =>
        JsonSerializer.Serialize(members.ToDictionary(member => member.Name, member => member.Value));
}
