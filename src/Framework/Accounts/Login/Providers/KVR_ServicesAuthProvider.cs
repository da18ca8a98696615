namespace quillmoor.loginmanager.runtime;

/// <summary>
/// The game's own account. Signing in only opens the browser: once the player has finished there, this signs him in,
/// whatever the game does meanwhile.
/// </summary>
public sealed class KVR_ServicesAuthProvider()
    : ServiceLoginProvider(KVR_LoginConstants.PROVIDER_SERVICES),
        IDisposable
{
    static BrowserAccount Account => BrowserAccount.Player;

    public override bool IsSupported => !OperatingSystem.IsBrowser();
    public override bool HasAccount => Account.IsSignedIn;

    public override async Task<KVR_LoginResult> InitializeAsync()
    {
        if (IsInitialized)
        {
            Warn("The account's provider is initialized already");
            return KVR_LoginResult.Success();
        }
        if (!IsSupported)
            return await Refuse(
                "Accounts are not supported on this platform",
                KVR_LoginError.ProviderNotSupported
            );
        Say("Initializing the account's provider");
        return await Try(Step.Start, async () =>
        {
            Listen();
            if (Account.IsSignedIn)
            {
                Say("The player's account is signed in already");
                var result = await SignInWithAuthServiceAsync();
                if (result.IsSuccess)
                {
                    IsInitialized = true;
                    return result;
                }
            }
            IsInitialized = true;
            if (Service.IsSignedIn)
            {
                Say("The player service has somebody signed in already");
                return Success();
            }
            Say("The account's provider is ready");
            return KVR_LoginResult.Success();
        });
    }

    public override async Task<KVR_LoginResult> SignInAsync()
    {
        if (!IsInitialized && await InitializeAsync() is { IsFailure: true } unready)
            return unready;
        if (Account.IsSignedIn)
        {
            Say("The player's account is signed in already");
            return await SignInWithAuthServiceAsync();
        }
        Say("Opening the account's sign-in in the browser");
        return await Try(Step.Browser, async () =>
        {
            await Account.SignInAsync("openid", "profile", "offline_access");
            Say("The browser has opened; the player goes on there");
            return KVR_LoginResult.Success();
        });
    }

    Task<KVR_LoginResult> SignInWithAuthServiceAsync() =>
        SignInWithAuthServiceAsync(Account.AccessTokenAsync);

    async void OnPlayerAccountSignedIn()
    {
        Say("The player has come back from the browser");
        var result = await SignInWithAuthServiceAsync();
        if (result is { IsSuccess: true, Session: { } session })
        {
            KVR_LoginManager.Instance.Adopt(session);
            KVR_LoginEvents.TriggerSignedIn(session);
            Say("The login goes on with his account");
        }
        else
        {
            // Or the next try would find him signed in and open no browser, and he would stay a guest.
            Account.SignOut();
            Tell(result.Error, result.ErrorMessage);
        }
    }

    void OnPlayerAccountFailed(AccountServiceException problem) =>
        Tell(ErrorOf(Step.SignIn, problem), problem.Message);

    static void Tell(KVR_LoginError error, string? why)
    {
        KVR_LoginEvents.TriggerAuthenticationError(error);
        Fail($"The sign-in with the account failed: {why}");
    }

    public override Task<KVR_LoginResult> RefreshTokenAsync() =>
        !Service.IsSignedIn ? Refuse(NobodySignedIn, KVR_LoginError.SessionValidationFailed)
        : Account.IsSignedIn ? SignInWithAuthServiceAsync()
        : Task.FromResult(Success());

    public override Task<KVR_LoginResult> SignOutAsync() => Try(Step.SignOut, () =>
        {
            Say("Signing out from the account");
            if (!Service.IsSignedIn && !Account.IsSignedIn)
                Say("No user is signed in");
            Service.SignOut();
            Account.SignOut();
            return Task.FromResult(KVR_LoginResult.Success());
        });

    /// <summary>It hears of no sign-in any more.</summary>
    public override async Task UnlinkAsync()
    {
        Say("Unlinking the account");
        Dispose();
        await SignOutAsync();
        Say("The account is unlinked");
    }

    void Listen()
    {
        Dispose();
        Account.SignedIn += OnPlayerAccountSignedIn;
        Account.Failed += OnPlayerAccountFailed;
    }

    public void Dispose()
    {
        Account.SignedIn -= OnPlayerAccountSignedIn;
        Account.Failed -= OnPlayerAccountFailed;
    }
}
