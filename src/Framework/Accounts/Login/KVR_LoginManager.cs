namespace quillmoor.loginmanager.runtime;

/// <summary>
/// Knows who is signed in. Keeps his session from one start to the next, and the ways by which he can sign in.
/// </summary>
[Order(-50)]
public sealed partial class KVR_LoginManager : KVR_MonoInitializableBase, ICloudSession
{
    const string LOG_CATEGORY = KVR_LoginConstants.LOG_CATEGORY;
    const string NobodySignedIn = "No user signed in";

    static KVR_LoginManager? _instance;

    KVR_LoginConfig? _config;

    /// <summary>Also once it has run out; then it counts for nothing.</summary>
    KVR_LoginSession? _currentSession;
    readonly Dictionary<string, IKVR_LoginProvider> _providers = new(StringComparer.Ordinal);

    [OnReset]
    static void Forget() => _instance = null;

    /// <summary>Makes one where there is none. Whoever ends with the scene asks <see cref="Present"/>.</summary>
    public static KVR_LoginManager Instance
    {
        get
        {
            if (_instance.Alive())
                return _instance;
            if (World.Find<KVR_LoginManager>() is { } found)
                return _instance = found;
            return World.New("KVR_AuthenticationManager").Add<KVR_LoginManager>();
        }
    }

    /// <summary>The one there is.</summary>
    [LiveOrNull]
    public static KVR_LoginManager? Present => _instance.OrNull();

    public override string Id => "AuthenticationManager";
    public override IReadOnlyList<string> DependsOn => [];
    public override bool IsCritical => false;

    public KVR_LoginConfig? Config
    {
        get
        {
            if (_config is null)
                LoadConfiguration();
            return _config;
        }
    }

    public bool IsInitialized => IsInitializationCompleted;
    public KVR_LoginSession? CurrentSession => _currentSession;
    public bool IsSignedIn => IsSessionValid();
    public string CurrentUserId => _currentSession?.UserId ?? "";
    public string CurrentProvider => _currentSession?.Provider ?? "";

    string ICloudSession.UserId => CurrentUserId;

    /// <summary>
    /// The provider of an account that this machine knows: its player is no guest, even while nobody answers. ""
    /// if there is none.
    /// </summary>
    public string KnownAccount =>
        _providers
            .Values.OfType<ServiceLoginProvider>()
            .FirstOrDefault(static provider => provider.HasAccount)
            ?.ProviderName ?? "";

    /// <summary>The provider of the account that he plays with, reachable or not; "" for a guest.</summary>
    public string OwnAccount =>
        !IsSignedIn ? KnownAccount
        : CurrentProvider == KVR_LoginConstants.PROVIDER_ANONYMOUS ? ""
        : CurrentProvider;

    static void Say(string line) => DebugKVR.Log(line, LOG_CATEGORY);

    static void Warn(string line) => DebugKVR.LogWarning(line, LOG_CATEGORY);

    protected override void OnAwake()
    {
        if (this.IsSpare(_instance))
            return;
        _instance = this;
        Object.SurviveLoads();
        CloudSession.Current = this;
        LoadConfiguration();
    }

    protected override void OnDestroy()
    {
        if (_instance != this)
            return;
        UnsubscribeFromAutoSaveEvents();
        KVR_LoginEvents.ClearAll();
        _instance = null;
        if (CloudSession.Current == this)
            CloudSession.Current = null;
    }

    void LoadConfiguration()
    {
        _config = KVR_ConfigUtility.LoadConfig<KVR_LoginConfig>();
        if (_config is null)
            DebugKVR.LogError("Failed to load authentication configuration", LOG_CATEGORY);
        else
            Say("Authentication configuration loaded");
    }

    protected override async Task InitializeStart(CancellationToken cancellationToken)
    {
        Say("Starting authentication manager initialization");
        try
        {
            LoadSavedSession();
            await InitializeProvidersAsync();
            Say("Authentication manager initialization completed");
            SubscribeToAutoSaveEvents();
            // The step's time may be up; the player is signed in all the same.
            if (IsInitializationStarted)
                InitializeSuccess();
        }
        catch (Exception e)
        {
            DebugKVR.LogError(FailedToStart + e.Message, LOG_CATEGORY);
            if (IsInitializationStarted && !IsInitializationCompleted)
                InitializeFailure(e);
        }
    }

    const string FailedToStart = "Failed to initialize authentication manager: ";

    /// <summary>For those who can't wait for the start-up, or whose start-up failed.</summary>
    public async Task<KVR_LoginResult> InitializeAsync()
    {
        if (IsInitialized)
        {
            Warn("Authentication manager already initialized");
            return KVR_LoginResult.Success();
        }
        Say("Initializing authentication manager");
        try
        {
            LoadSavedSession();
            await InitializeProvidersAsync();
            Say("Authentication manager initialized successfully");
            return KVR_LoginResult.Success();
        }
        catch (Exception e)
        {
            DebugKVR.LogError(FailedToStart + e.Message, LOG_CATEGORY);
            return KVR_LoginResult.FromException(e, KVR_LoginError.InitializationFailed);
        }
    }

    void LoadSavedSession()
    {
        if (!KVR_SessionStorage.HasSavedSession())
        {
            Say("No saved session found");
            return;
        }
        if (KVR_SessionStorage.LoadSession() is not { IsValid: true } saved)
        {
            Say("Saved session is invalid or expired");
            return;
        }
        _currentSession = saved;
        Say($"Loaded saved session for user: {saved.UserId}");
        KVR_LoginEvents.TriggerSignedIn(saved);
    }

    async Task InitializeProvidersAsync()
    {
        Say("Initializing authentication providers");
        try
        {
            var config = Config ?? throw new InvalidOperationException("There is no Config/LoginConfig.");
            if (config.enableAnonymousAuth)
                await Start(new KVR_AnonymousAuthProvider(), "anonymous");
            if (config.enableServicesAuth)
                await Start(new KVR_ServicesAuthProvider(), "account");
            if (config.enableIosGamesAuth)
                await Start(new KVR_IosGamesAuthProvider(), "game centre");
            if (config.enableSocialAuth)
                await Start(new KVR_SocialAuthProvider(), "social network");
            if (config.enableVrPlatformAuth)
                await Start(new KVR_VrPlatformAuthProvider(), "VR platform");
            if (config.enableAndroidGamesAuth)
                await Start(new KVR_AndroidGamesAuthProvider(), "Android game services");
            Say($"Providers initialization completed. Registered providers: {_providers.Count}");
        }
        catch (Exception e)
        {
            DebugKVR.LogError($"Failed to initialize providers: {e.Message}", LOG_CATEGORY);
            throw;
        }
    }

    async Task Start(IKVR_LoginProvider provider, string words)
    {
        RegisterProvider(provider);
        if (!provider.IsSupported)
            Warn($"The {words} provider is not supported: its SDK is missing or this is the wrong platform");
        else if (await provider.InitializeAsync() is { IsFailure: true } failure)
            Warn($"Failed to initialize {words} provider: {failure.ErrorMessage}");
    }

    /// <summary>Takes the place of one with the same name.</summary>
    public void RegisterProvider(IKVR_LoginProvider? provider)
    {
        if (provider is null)
        {
            DebugKVR.LogError("Cannot register null provider", LOG_CATEGORY);
            return;
        }
        var name = provider.ProviderName;
        if (_providers.TryGetValue(name, out var earlier))
        {
            Warn($"Provider {name} already registered, replacing");
            (earlier as IDisposable)?.Dispose(); // or it would hear of the next sign-in, too
        }
        _providers[name] = provider;
        Say($"Registered provider: {name}");
    }

    public IKVR_LoginProvider? GetProvider(string providerName)
    {
        if (_providers.TryGetValue(providerName, out var provider))
            return provider;
        Warn($"Provider not found: {providerName}");
        return null;
    }

    public bool HasProvider(string providerName) => _providers.ContainsKey(providerName);

    public string GetAccessToken() => _currentSession?.AccessToken ?? "";

    public bool IsSessionValid() => _currentSession is { IsValid: true };

    /// <summary>Done when it returns: whoever signs out next must not take the token away first.</summary>
    public Task<bool> EnsureValidTokenAsync() => Task.FromResult(IsSessionValid());

    /// <summary>A new map that nobody keeps while nobody is signed in.</summary>
    public Dictionary<string, object?> GetUserData() => _currentSession?.UserData ?? [];

    public void UpdateUserData(string key, object? value)
    {
        if (_currentSession is not { IsValid: true } session)
        {
            Warn("Cannot update user data: no user signed in");
            return;
        }
        session.UserData[key] = value;
        KVR_SessionStorage.SaveSession(session);
        Say($"Updated user data: {key}");
    }

    /// <summary>Signs out; until the next start nobody can sign in again.</summary>
    public void ClearAllData() => _ = ClearAsync();

    async Task ClearAsync()
    {
        await SignOutAsync();
        foreach (var provider in _providers.Values)
            (provider as IDisposable)?.Dispose();
        _providers.Clear();
        KVR_LoginEvents.ClearAll();
        Say("All authentication data cleared");
    }
}
