namespace quillmoor.loginmanager.runtime;

/// <summary>
/// The server that knows players: whoever proves by an account who he is gets his ID, his name and a token for the
/// other services.
/// </summary>
public sealed class PlayerService
{
    const int LongestName = 40;
    const int LongestId = 200;

    static PlayerService? current;

    ServiceToken token;

    /// <summary>The way he came, to come again once the token has run out.</summary>
    (string Kind, Func<Task<string>> Proof)? way;

    /// <summary>Counts sign-outs: an answer that comes after one signs nobody in.</summary>
    int visit;

    public static PlayerService Current => current ??= new();

    public bool IsSignedIn => PlayerId != "" && token.IsGood;
    public string PlayerId { get; private set; } = "";
    public string PlayerName { get; private set; } = "";
    public string AccessToken => IsSignedIn ? token.Text : "";

    /// <summary>UTC.</summary>
    public DateTime Ends => token.Ends;

    static string Address => (AccountServicesConfig.Instance?.serverAddress ?? "").TrimEnd('/') + "/players/";

    [OnReset]
    static void Forget() => current = null;

    /// <param name="kind">Which account proves it.</param>
    /// <param name="proof">That account's token. Asked again whenever this service's own has run out.</param>
    public async Task SignInAsync(string kind, Func<Task<string>> proof)
    {
        const string What = "The sign-in";
        int mine = visit;
        var body = Json.Write(new Proof { kind = kind, token = await proof() });
        var answer = await ServiceCall.Send(What, Address + "sign-in", WebMethod.Post, body);
        var id = answer["playerId"].Text;
        if (id is "" || id.Length > LongestId)
            throw new AccountServiceException(ServiceFailure.Refused, $"{What}: it gave no usable ID");
        var fresh = ServiceToken.From(answer["accessToken"], answer["seconds"], What);
        if (mine != visit)
            throw new AccountServiceException(ServiceFailure.Cancelled, $"{What} was given up");
        var name = answer["playerName"].Text;
        (PlayerId, token, way) = (id, fresh, (kind, proof));
        PlayerName = name.Length > LongestName ? name[..LongestName] : name;
    }

    /// <summary>So that his session can go on.</summary>
    public Task RenewAsync() => way is var (kind, proof) ? SignInAsync(kind, proof) : Task.CompletedTask;

    /// <summary>Another way into the same account.</summary>
    public Task LinkAsync(string kind, string proof) =>
        ServiceCall.Send(
            "The link",
            Address + "links/" + Uri.EscapeDataString(kind),
            WebMethod.Post,
            Json.Write(new Proof { kind = kind, token = proof }),
            token: AccessToken
        );

    public Task UnlinkAsync(string kind) =>
        ServiceCall.Send(
            "The unlinking",
            Address + "links/" + Uri.EscapeDataString(kind),
            WebMethod.Delete,
            token: AccessToken
        );

    /// <summary>On this machine; the server isn't asked.</summary>
    public void SignOut()
    {
        visit++;
        (PlayerId, PlayerName, token, way) = ("", "", default, null);
    }

    sealed class Proof
    {
        public string kind = "";
        public string token = "";
    }
}
