namespace quillmoor.loginmanager.runtime;

/// <summary>
/// A way to sign in by an account that proves to our own server who the player is. What that server says makes the
/// session.
/// </summary>
public abstract class ServiceLoginProvider(string name) : IKVR_LoginProvider
{
    const string Category = KVR_LoginConstants.LOG_CATEGORY;
    protected const string NobodySignedIn = "Cannot refresh token: No user signed in";

    static readonly TimeSpan longestSession = TimeSpan.FromHours(1);

    protected static PlayerService Service => PlayerService.Current;

    public string ProviderName => name;
    public bool IsInitialized { get; protected set; }
    public virtual bool IsSupported => true;

    /// <summary>His account is known on this machine, even if it can't be reached now: he is no guest.</summary>
    public virtual bool HasAccount => false;

    public abstract Task<KVR_LoginResult> InitializeAsync();
    public abstract Task<KVR_LoginResult> SignInAsync();
    public abstract Task UnlinkAsync();

    public virtual Task<KVR_LoginResult> SignOutAsync()
    {
        Say($"Signing out from {name}");
        Service.SignOut();
        return Task.FromResult(KVR_LoginResult.Success());
    }

    public virtual bool IsTokenValid() => Service.AccessToken != "";

    public virtual Task<KVR_LoginResult> RefreshTokenAsync() =>
        Service.IsSignedIn ? Try(Step.Renewal, async () =>
            {
                await Service.RenewAsync();
                return Success();
            }) : Refuse(NobodySignedIn, KVR_LoginError.SessionValidationFailed);

    /// <summary>Null while our server has nobody signed in.</summary>
    protected KVR_LoginSession? CreateSessionFromAuthService()
    {
        if (!Service.IsSignedIn)
            return null;
        var end = World.Clock.GetUtcNow().UtcDateTime + longestSession;
        var session = new KVR_LoginSession(
            Service.PlayerId,
            name,
            Service.AccessToken,
            Service.Ends < end ? Service.Ends : end
        );
        session.UserData["playerId"] = Service.PlayerId;
        if (Service.PlayerName != "")
            session.UserData["playerName"] = Service.PlayerName;
        Describe(session.UserData);
        return session;
    }

    /// <summary>What else is known of him, for this run only.</summary>
    protected virtual void Describe(Dictionary<string, object?> userData) => userData["provider"] = name;

    /// <summary>Takes this way into his account away; false if nothing has changed.</summary>
    protected async Task<bool> UnlinkFromService()
    {
        if (!Service.IsSignedIn)
        {
            Warn($"Cannot unlink {name}: nobody is signed in to the player service");
            return false;
        }
        var result = await Try(Step.Link, async () =>
        {
            await Service.UnlinkAsync(name);
            Say($"{name} is unlinked");
            return KVR_LoginResult.Success();
        });
        return result.IsSuccess;
    }

    protected KVR_LoginResult Success() => KVR_LoginResult.Success(CreateSessionFromAuthService());

    /// <summary>With the account's token, which is asked for again each time our server's own has run out.</summary>
    protected Task<KVR_LoginResult> SignInWithAuthServiceAsync(Func<Task<string>> proof)
    {
        Say($"Signing in to the player service with {name}");
        return Try(Step.SignIn, async () =>
        {
            await Service.SignInAsync(name, proof);
            Say($"The player service knows him as {Service.PlayerId}");
            return Success();
        });
    }

    /// <summary>What was under way when a service failed: the same failure means different things.</summary>
    protected enum Step
    {
        Start,
        Browser,
        SignIn,
        Link,
        Renewal,
        SignOut,
    }

    protected static KVR_LoginError ErrorOf(Step step, Exception problem) =>
        (step, (problem as AccountServiceException)?.Failure) switch
        {
            (Step.Start, _) => KVR_LoginError.InitializationFailed,
            (_, ServiceFailure.Cancelled) => KVR_LoginError.UserCancelled,
            (Step.Link, ServiceFailure.AlreadyLinked) => KVR_LoginError.AccountAlreadyLinked,
            (Step.SignIn or Step.Renewal, ServiceFailure.Refused or ServiceFailure.AlreadyLinked) =>
                KVR_LoginError.InvalidCredentials,
            _ => KVR_LoginError.ServiceUnavailable,
        };

    /// <summary>Nothing is thrown at the callers: how it went wrong becomes the result.</summary>
    protected static async Task<KVR_LoginResult> Try(Step step, Func<Task<KVR_LoginResult>> work)
    {
        try
        {
            return await work();
        }
        catch (Exception problem)
        {
            Fail(
                problem is AccountServiceException { Code: not 0 } answer
                    ? $"{step} failed: {answer.Message} (Code: {answer.Code})"
                    : $"{step} failed: {problem.Message}"
            );
            return KVR_LoginResult.FromException(problem, ErrorOf(step, problem));
        }
    }

    protected static Task<KVR_LoginResult> Refuse(string why, KVR_LoginError error)
    {
        Fail(why);
        return Task.FromResult(KVR_LoginResult.Failure(why, error));
    }

    protected static void Say(string line) => DebugKVR.Log(line, Category);

    protected static void Warn(string line) => DebugKVR.LogWarning(line, Category);

    protected static void Fail(string line) => DebugKVR.LogError(line, Category);
}
