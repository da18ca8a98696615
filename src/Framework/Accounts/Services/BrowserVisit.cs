using System.Net;
using System.Security.Cryptography;
using System.Text;

namespace quillmoor.loginmanager.runtime;

/// <summary>One sign-in in the player's browser, from the page that opens there to the code that comes back.</summary>
public sealed class BrowserVisit
{
    /// <summary>A closed tab never answers.</summary>
    static readonly TimeSpan longest = TimeSpan.FromMinutes(5);

    readonly CancellationTokenSource limit = new(longest, World.Clock);

    /// <summary>Comes back with the browser, or the answer isn't ours.</summary>
    readonly string state = Random();

    /// <summary>Whoever overhears the code can't use it without this.</summary>
    readonly string secret = Random();

    internal BrowserVisit() { }

    /// <summary>Done when he is signed in; else it throws an <see cref="AccountServiceException"/>.</summary>
    public Task Ended { get; internal set; } = Task.CompletedTask;

    internal bool IsGivenUp { get; private set; }

    internal void GiveUp()
    {
        IsGivenUp = true;
        limit.Cancel();
    }

    /// <summary>Opens the page. What comes back is what the server wants to hear in exchange for a token.</summary>
    internal Task<Dictionary<string, string>> Open(
        string page,
        string client,
        IEnumerable<string> permissions
    )
    {
        var settings = KVR_ConfigUtility.LoadConfig<KVR_LoginConfig>()?.redirectUri ?? "";
        var answer = new BrowserAnswer(settings, Words.Find("UI_BackToGame") ?? "");
        var question = QueryOf(
            new()
            {
                ["response_type"] = "code",
                ["client_id"] = client,
                ["redirect_uri"] = answer.Address,
                ["scope"] = string.Join(' ', permissions),
                ["state"] = state,
                ["code_challenge"] = Readable(SHA256.HashData(Encoding.ASCII.GetBytes(secret))),
                ["code_challenge_method"] = "S256",
            }
        );
        if (
            !IsGivenUp
            && Web.IsPrivate(page)
            && Device.OpenLink(page + (page.Contains('?') ? '&' : '?') + question)
        )
            return WaitFor(answer);
        answer.Dispose();
        throw new AccountServiceException(
            IsGivenUp ? ServiceFailure.Cancelled : ServiceFailure.NoAnswer,
            "The browser could not be opened"
        );
    }

    async Task<Dictionary<string, string>> WaitFor(BrowserAnswer answer)
    {
        using (answer)
            try
            {
                var words = Parse(await answer.Query.WaitAsync(limit.Token));
                // Another page, or another program here, could slip in an account of its own.
                if (!IsSame(words.GetValueOrDefault("state", ""), state))
                    throw new AccountServiceException(
                        ServiceFailure.Refused,
                        "The browser came back from a sign-in that the game has not begun"
                    );
                if (words.TryGetValue("error", out var error))
                    throw new AccountServiceException(
                        error == "access_denied" ? ServiceFailure.Cancelled : ServiceFailure.Refused,
                        "The sign-in in the browser did not end well"
                    );
                return new()
                {
                    ["grant_type"] = "authorization_code",
                    ["code"] = words.GetValueOrDefault("code", ""),
                    ["redirect_uri"] = answer.Address,
                    ["code_verifier"] = secret,
                };
            }
            catch (OperationCanceledException)
            {
                throw new AccountServiceException(
                    IsGivenUp ? ServiceFailure.Cancelled : ServiceFailure.NoAnswer,
                    "Nobody came back from the browser"
                );
            }
    }

    internal static string QueryOf(Dictionary<string, string> words) =>
        string.Join('&', words.Select(word => $"{word.Key}={Uri.EscapeDataString(word.Value)}"));

    static Dictionary<string, string> Parse(string query)
    {
        var words = new Dictionary<string, string>(StringComparer.Ordinal);
        foreach (var word in query.Split('&'))
            if (word.Split('=', 2) is [var name, var value])
                words[name] = WebUtility.UrlDecode(value);
        return words;
    }

    static bool IsSame(string one, string other) =>
        CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(one), Encoding.UTF8.GetBytes(other));

    static string Random() => Readable(RandomNumberGenerator.GetBytes(32));

    static string Readable(byte[] bytes) =>
        System.Convert.ToBase64String(bytes).TrimEnd('=').Replace('+', '-').Replace('/', '_');
}
