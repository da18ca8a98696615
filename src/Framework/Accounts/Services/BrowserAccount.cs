namespace quillmoor.loginmanager.runtime;

/// <summary>
/// An account that the player signs in to with his own browser: the game never sees his password. From then on the
/// server knows this install again, until he signs out.
/// </summary>
public sealed class BrowserAccount
{
    const string What = "The account's server";

    static BrowserAccount? player,
        social;

    /// <summary>Under which the system keeps what lets him in again.</summary>
    readonly string keyName;
    readonly Func<AccountServicesConfig, string> server;
    ServiceToken token;

    /// <summary>Lets him in without the browser. Asked for once: a system's key store may be slow.</summary>
    KeyAnswer? kept;

    /// <summary>What lets him in changes with each use: two at once, and the server would take one for a thief.</summary>
    Task? renewing;
    BrowserVisit? visit;

    /// <summary>Counts sign-outs: an answer that comes after one signs nobody in.</summary>
    int signOuts;

    BrowserAccount(string keyName, Func<AccountServicesConfig, string> server) =>
        (this.keyName, this.server) = (keyName, server);

    /// <summary>The game's own account.</summary>
    public static BrowserAccount Player =>
        player ??= new("Account_Token", settings => settings.serverAddress);

    /// <summary>That of a social network.</summary>
    public static BrowserAccount Social => social ??= new("Social_Token", settings => settings.socialAddress);

    /// <summary>The rest happens in his browser, which may open behind the game.</summary>
    public static event Action? Opened;

    /// <summary>He has come back from the browser.</summary>
    public event Action? SignedIn;

    /// <summary>He won't, or what he brought is good for nothing.</summary>
    public event Action<AccountServiceException>? Failed;

    /// <summary>Also offline, and in later starts: nothing is needed from him.</summary>
    public bool IsSignedIn => token.IsGood || Kept.State is KeyState.Found or KeyState.Unavailable;

    /// <summary>What the server calls him, if it tells.</summary>
    public string UserId { get; private set; } = "";

    /// <summary>When its token ends, in UTC.</summary>
    public DateTime Ends => token.Ends;

    /// <summary>He has signed out, but the key store still has the key.</summary>
    string LeftKey => keyName + "_Left";

    KeyAnswer Kept
    {
        get
        {
            if (kept is null or { State: KeyState.Unavailable })
                kept = Prefs.Has(LeftKey) ? ForgetKey() : ProtectedKeys.Read(keyName);
            return kept.Value;
        }
    }

    static string Client => KVR_ConfigUtility.LoadConfig<KVR_LoginConfig>()?.webClientId ?? "";

    [OnReset]
    static void Forget()
    {
        player?.visit?.GiveUp();
        social?.visit?.GiveUp();
        player = social = null;
        Opened = null;
    }

    /// <summary>A fresh one where that is needed.</summary>
    public async Task<string> AccessTokenAsync()
    {
        if (token.IsGood)
            return token.Text;
        if (renewing is not { IsCompleted: false })
            renewing = Renew();
        await renewing;
        return token.Text;
    }

    async Task Renew()
    {
        try
        {
            var key = Kept.Text
                ?? throw new AccountServiceException(
                    ServiceFailure.NoAnswer,
                    "The system's key store is silent"
                );
            await Take(await Discover(), new() { ["grant_type"] = "refresh_token", ["refresh_token"] = key });
        }
        catch (AccountServiceException refusal) when (refusal.Failure == ServiceFailure.Refused)
        {
            SignOut();
            throw;
        }
    }

    /// <summary>Opens his browser and is done with that; a new try takes the place of the one before.</summary>
    public async Task<BrowserVisit> SignInAsync(params IEnumerable<string> permissions)
    {
        visit?.GiveUp();
        var mine = visit = new();
        var server = await Discover();
        mine.Ended = Finish(
            mine,
            server,
            mine.Open(server["authorization_endpoint"].Text, Client, permissions)
        );
        Opened.Raise();
        return mine;
    }

    async Task Finish(BrowserVisit mine, JsonTree server, Task<Dictionary<string, string>> answer)
    {
        try
        {
            await Take(server, await answer);
        }
        catch (AccountServiceException failure)
        {
            // Whoever has begun anew doesn't need to read about the first try.
            if (!mine.IsGivenUp)
                Failed.Raise(failure);
            throw;
        }
        SignedIn.Raise();
    }

    /// <summary>By OpenID's own list of addresses.</summary>
    Task<JsonTree> Discover()
    {
        var address = AccountServicesConfig.Instance is { } settings ? server(settings).TrimEnd('/') : "";
        return ServiceCall.Send(What, address + "/.well-known/openid-configuration");
    }

    /// <param name="server">Its addresses.</param>
    /// <param name="proof">What it wants to hear.</param>
    async Task Take(JsonTree server, Dictionary<string, string> proof)
    {
        int before = signOuts;
        proof["client_id"] = Client;
        var answer = await ServiceCall.Send(
            What,
            server["token_endpoint"].Text,
            WebMethod.Post,
            BrowserVisit.QueryOf(proof),
            "application/x-www-form-urlencoded"
        );
        var fresh = ServiceToken.From(answer["access_token"], answer["expires_in"], What);
        if (before != signOuts)
            throw new AccountServiceException(ServiceFailure.Cancelled, "The sign-in was given up");
        token = fresh;
        UserId = answer["user_id"].Text;
        // A server that sends nothing newer goes on with what it gave before.
        if (answer["refresh_token"].Text is not { Length: > 0 } key || key == Kept.Text)
            return;
        kept = new(KeyState.Found, key);
        if (ProtectedKeys.Write(keyName, key))
            Prefs.Delete(LeftKey);
        else
            Log.Warning("The account can't be kept: the player has to sign in again at the next start");
    }

    public void SignOut()
    {
        signOuts++;
        visit?.GiveUp();
        token = default;
        UserId = "";
        kept = ForgetKey();
    }

    /// <summary>A key store that doesn't answer is asked again at the next start: he is signed out all the same.</summary>
    KeyAnswer ForgetKey()
    {
        if (ProtectedKeys.Delete(keyName))
            Prefs.Delete(LeftKey);
        else
            Prefs.SetInt(LeftKey, 1);
        return new(KeyState.Absent);
    }
}
