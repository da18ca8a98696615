namespace Duskline.Framework;

/// <summary>
/// Takes every event of the game and hands it to each service that is switched on, in the order in which they
/// registered. Also knows how long and how often this player has played.
/// </summary>
public sealed partial class KVR_Analytics : KVR_MonoInitializableBase
{
    public static KVR_Analytics? Instance;

    /// <summary>The services, in the order in which they get events.</summary>
    [State]
    public List<IAnalyticsProvider> Providers = [];
    public string EventNameDivider = ":";

    Task? adaptersStart;
    KVR_GameSettings? followed;

    [OnReset]
    static void Forget()
    {
        Instance = null;
        isSessionCounted = false;
    }

    public KVR_AnalyticsConfig? Config => KVR_AnalyticsConfig.Instance;

    public override string Id => "Analytics";
    public override bool IsCritical => true;

    protected override void OnAwake()
    {
        if (this.IsSpare(Instance))
            return;
        Instance = this;
    }

    protected override async Task InitializeStart(CancellationToken token)
    {
        var config = Config ?? throw new InvalidOperationException("There is no Config/AnalyticsConfig.");
        config.DebugLog("Starting analytics initialization");
        await (adaptersStart ??= StartAdapters(config));
        InitializeTracking();
        config.DebugLog("Analytics initialization completed");
        InitializeSuccess();
        Here.When(this, () => KVR_GameSettings.Ready, FollowLevels);
    }

    /// <summary>All at once; one that fails lets the others finish first.</summary>
    Task StartAdapters(KVR_AnalyticsConfig config)
    {
        if (config.sendToPrimaryAnalytics && HasReceiver(config, config.eventsAddress))
            _ = new PrimaryAnalyticsProvider(this, config);
        if (config.sendToAttribution && HasReceiver(config, config.attributionAddress))
            _ = new AttributionAnalyticsProvider(this, config);
        if (config.sendToSocial && HasReceiver(config, config.socialAddress))
            _ = new SocialAnalyticsProvider(this, config);
        return Task.WhenAll(Providers.ConvertAll(static provider => provider.InitializeAsync()));
    }

    /// <summary>Receipts and the player's number travel there: nobody may read along.</summary>
    static bool HasReceiver(KVR_AnalyticsConfig config, string address)
    {
        if (string.IsNullOrWhiteSpace(address))
            return false;
        if (Web.IsPrivate(address))
            return true;
        config.DebugLogError("Events are not sent: the address for them must begin with https://");
        return false;
    }

    protected override void OnDestroy()
    {
        if (followed.Alive())
        {
            followed.OnLevelStarted -= LevelStarted;
            followed.OnFailStarted -= LevelFailed;
            followed.OnLevelCompleted -= LevelCompleted;
        }
        foreach (var provider in Providers)
            provider.Dispose();
        Providers.Clear();
    }

    /// <summary>Called by the constructors of the services. The same one counts once.</summary>
    public void RegisterProvider(IAnalyticsProvider provider)
    {
        if (Providers.Contains(provider))
            return;
        Providers.Add(provider);
        Config?.DebugLog($"Provider {provider.GetType().Name} registered");
    }

    public T? Provider<T>()
        where T : class, IAnalyticsProvider
    {
        foreach (var provider in Providers)
            if (provider is T wanted)
                return wanted;
        return null;
    }

    /// <summary>The level index is only right once the game-state hub has read it.</summary>
    void FollowLevels(KVR_GameSettings hub)
    {
        // The start-up may run again, the levels are followed once.
        if (followed.Alive())
            return;
        followed = hub;
        followed.OnLevelStarted += LevelStarted;
        followed.OnFailStarted += LevelFailed;
        followed.OnLevelCompleted += LevelCompleted;
    }

    void LevelStarted()
    {
        if (Config is { TrackProgressAnalytics: true, TrackProgress: true })
            SendLevelStarted(LevelName(), null);
    }

    void LevelFailed()
    {
        if (Config is { TrackProgressAnalytics: true, TrackFail: true })
            SendLevelFailed(LevelName(), null);
    }

    void LevelCompleted()
    {
        if (Config is { TrackProgressAnalytics: true, TrackProgress: true })
            SendLevelCompleted(LevelName(), 0, null);
    }

    static string LevelName() => $"level_{GlobalLevelIndex}";

    static int GlobalLevelIndex => Here.Hub?.globalLevelIndex ?? 1;

    public void ChangeEventNameDivider(string newDivider) => EventNameDivider = newDivider;

    /// <summary>Joins the parts of a name. Of the last three, an empty one ends it.</summary>
    public string FormatEventName(
        string? args01,
        string? args02,
        string? args03,
        string? args04,
        string? args05
    ) => EventNames.Join(EventNameDivider, args01, args02, args03, args04, args05);
}
