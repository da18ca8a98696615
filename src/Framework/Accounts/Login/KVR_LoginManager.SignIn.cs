namespace quillmoor.loginmanager.runtime;

/// <summary>Signing in and out, and renewing a session.</summary>
public sealed partial class KVR_LoginManager
{
    public void SignIn(string providerName) => _ = SignInAsync(providerName);

    /// <summary>Whoever is signed in already links the provider instead, and stays who he is.</summary>
    public async Task<KVR_LoginResult> SignInAsync(string providerName)
    {
        if (!IsInitialized && await InitializeAsync() is { IsFailure: true } failure)
            return failure;
        if (IsSignedIn)
        {
            if (IsProviderLinked(providerName))
            {
                Warn($"User already linked with provider: {providerName}");
                return KVR_LoginResult.Success(_currentSession);
            }
            Say($"User already signed in with {CurrentProvider}, attempting to link {providerName}");
            return await LinkProviderAsync(providerName);
        }
        if (FindUsable(providerName, out var refusal) is not { } provider)
            return refusal!;
        Say($"Attempting sign in with provider: {providerName}");
        try
        {
            if (!provider.IsInitialized && await provider.InitializeAsync() is { IsFailure: true } unready)
                return unready;
            var result = await provider.SignInAsync();
            if (result is { IsSuccess: true, Session: { } session })
            {
                Adopt(session);
                KVR_LoginEvents.TriggerSignedIn(session);
                Say($"Sign in successful with provider: {providerName}");
            }
            else if (result.IsFailure)
                Tell(result, "Sign in failed");
            return result;
        }
        catch (Exception e)
        {
            return Tell(e, "Sign in exception");
        }
    }

    /// <summary>As a guest if that is possible, else with an account.</summary>
    public Task<KVR_LoginResult> SignInAsync()
    {
        const string None = "No authentication providers available";
        if (Config is not { } config)
            return Refuse(None, KVR_LoginError.InvalidConfiguration);
        if (config.enableAnonymousAuth && HasProvider(KVR_LoginConstants.PROVIDER_ANONYMOUS))
            return SignInAsync(KVR_LoginConstants.PROVIDER_ANONYMOUS);
        if (config.enableServicesAuth && HasProvider(KVR_LoginConstants.PROVIDER_SERVICES))
            return SignInAsync(KVR_LoginConstants.PROVIDER_SERVICES);
        return Refuse(None, KVR_LoginError.ProviderNotSupported);
    }

    /// <summary>Whatever the provider answers, nobody is signed in afterwards.</summary>
    public async Task<KVR_LoginResult> SignOutAsync()
    {
        if (!IsSignedIn)
        {
            Warn(NobodySignedIn);
            return KVR_LoginResult.Success();
        }
        Say($"Signing out from provider: {CurrentProvider}");
        var result = KVR_LoginResult.Success();
        try
        {
            if (
                _providers.TryGetValue(CurrentProvider, out var provider)
                && await provider.SignOutAsync() is { IsFailure: true } failure
            )
                Warn($"Provider sign out failed: {failure.ErrorMessage}");
        }
        catch (Exception e)
        {
            DebugKVR.LogError($"Sign out exception: {e.Message}", LOG_CATEGORY);
            result = KVR_LoginResult.FromException(e);
        }
        _currentSession = null;
        KVR_SessionStorage.ClearSession();
        KVR_LoginEvents.TriggerSignedOut();
        if (result.IsSuccess)
            Say("Sign out successful");
        return result;
    }

    /// <summary>
    /// Leaves every account that this machine knows, also one that can't be reached now. After
    /// <see cref="SignOutAsync"/> alone another one would sign him in again.
    /// </summary>
    public async Task LeaveAccountsAsync()
    {
        var known = _providers.Values.OfType<ServiceLoginProvider>().Where(static one => one.HasAccount).ToList();
        foreach (var provider in known)
            await provider.SignOutAsync();
        if (known.Count > 0 && !IsSignedIn)
            KVR_LoginEvents.TriggerSignedOut();
    }

    /// <summary>A session that has run out can't be renewed: the player signs in again.</summary>
    public async Task<KVR_LoginResult> RefreshTokenAsync()
    {
        if (!IsSignedIn)
        {
            Warn(NobodySignedIn);
            return KVR_LoginResult.Failure(NobodySignedIn, KVR_LoginError.SessionValidationFailed);
        }
        if (!_providers.TryGetValue(CurrentProvider, out var provider))
            return await Refuse(NotFound(CurrentProvider), KVR_LoginError.ProviderNotSupported);
        Say($"Refreshing token with provider: {CurrentProvider}");
        try
        {
            var result = await provider.RefreshTokenAsync();
            if (result is { IsSuccess: true, Session: { } session })
            {
                Adopt(session);
                KVR_LoginEvents.TriggerSessionRefreshed(session);
                Say("Token refresh successful");
            }
            else if (result.IsFailure)
                Tell(result, "Token refresh failed");
            return result;
        }
        catch (Exception e)
        {
            return Tell(e, "Token refresh exception");
        }
    }

    /// <summary>Makes it the current session and keeps it; tells nobody.</summary>
    internal void Adopt(KVR_LoginSession session)
    {
        _currentSession = session;
        KVR_SessionStorage.SaveSession(session);
    }

    static string NotFound(string providerName) => $"Provider not found: {providerName}";

    IKVR_LoginProvider? FindUsable(string providerName, out KVR_LoginResult? refusal)
    {
        var problem =
            !_providers.TryGetValue(providerName, out var provider) ? NotFound(providerName)
            : !provider.IsSupported ? $"Provider not supported on this platform: {providerName}"
            : null;
        refusal = null;
        if (problem is null)
            return provider;
        DebugKVR.LogError(problem, LOG_CATEGORY);
        refusal = KVR_LoginResult.Failure(problem, KVR_LoginError.ProviderNotSupported);
        return null;
    }

    static Task<KVR_LoginResult> Refuse(string why, KVR_LoginError error)
    {
        DebugKVR.LogError(why, LOG_CATEGORY);
        return Task.FromResult(KVR_LoginResult.Failure(why, error));
    }

    static void Tell(KVR_LoginResult failure, string what)
    {
        KVR_LoginEvents.TriggerAuthenticationError(failure.Error);
        DebugKVR.LogError($"{what}: {failure.ErrorMessage}", LOG_CATEGORY);
    }

    static KVR_LoginResult Tell(Exception thrown, string what)
    {
        DebugKVR.LogError($"{what}: {thrown.Message}", LOG_CATEGORY);
        KVR_LoginEvents.TriggerAuthenticationError(KVR_LoginError.Unknown);
        return KVR_LoginResult.FromException(thrown);
    }
}
