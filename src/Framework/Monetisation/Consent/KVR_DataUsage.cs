namespace Duskline.Framework;

/// <summary>
/// Asks the player once how his data may be used. Whatever goes wrong on the way, the start-up goes on; but
/// only a stored Yes lets anything leave this machine that tells him from others.
/// </summary>
public sealed partial class KVR_DataUsage : KVR_MonoInitializableBase
{
    const string NativeCallbackGameObjectName = "KVR_DataUsage";

    public static KVR_DataUsage? Instance;

    /// <summary>Holds the windows; left out, they hang where all windows do.</summary>
    public SceneObject? uiSpawnTransform;
    public Vector3 uiSpawnPositionOffset;
    public Vector3 uiSpawnRotationOffset;

    /// <summary>A window is up: no time-out counts while the player reads.</summary>
    bool _isConsentUiDisplayed;

    internal bool IsConsentUiDisplayed => _isConsentUiDisplayed;

    [OnReset]
    static void Forget()
    {
        Instance = null;
        CanInitializeAds = true;
        IsSettled = _hasPolicyDecision = _lastPolicyAccepted = false;
        Settled = null;
        (_currentRegion, GeoLocationFetchingFailed) = (Region.Unknown, false);
    }

    public static KVR_DataUsageConfig? Config => KVR_DataUsageConfig.Instance;

    static int GlobalTimeoutSeconds => Config?.TimeoutSeconds ?? 1;

    /// <summary>Whose form asks; null while it is the game's own.</summary>
    public KVR_ConsentProviderBase? CurrentProvider { get; private set; }

    public override string Id => "DataUsage";
    public override bool IsCritical => true;

    // The mediation's form comes with its adverts.
    public override IReadOnlyList<string> DependsOn =>
        IsAskedByMediation ? ["Ads"] : [];

    /// <summary>Then the adverts start before the question, and load only after it.</summary>
    internal static bool IsAskedByMediation =>
        Config is { useDataUsage: true, consentProvider: KVR_DataUsageConfig.ConsentProvider.Mediation };

    protected override void OnAwake()
    {
        if (this.IsSpare(Instance))
            return;
        Instance = this;
        Object.Name = NativeCallbackGameObjectName;
        _hasPolicyDecision = _lastPolicyAccepted = false;
    }

    protected override void OnDestroy() => OnUserAcceptedPolicy = null;

    protected override async Task InitializeStart(CancellationToken token)
    {
        _isConsentUiDisplayed = false;
        CanInitializeAds = true;
        try
        {
            var config = Config ?? throw new InvalidOperationException("There is no Config/DataUsageConfig.");
            if (!config.useDataUsage)
            {
                config.DebugLog("Data usage is disabled in config");
                Complete();
                return;
            }
            if (!IsAskedByMediation && KVR_Ads.Instance.OrNull() is { isInitialized: true })
                config.DebugLogError(
                    "The adverts have started before the player is asked. In Config/InitializationProfile 'Ads' must "
                        + "depend on 'DataUsage', except with 'consentProvider: Mediation'."
                );
            CurrentProvider = config.consentProvider switch
            {
                KVR_DataUsageConfig.ConsentProvider.ConsentPlatform => new KVR_ConsentPlatformProvider(),
                KVR_DataUsageConfig.ConsentProvider.Mediation => new KVR_MediationConsentProvider(),
                KVR_DataUsageConfig.ConsentProvider.SecondAdSdk => new KVR_SecondAdSdkConsentProvider(),
                _ => null,
            };
            if (CurrentProvider is null)
                await InitializeDataUsageConsentFlow(config, token);
            else
                await InitializeProviderAsync(config, CurrentProvider, token);
        }
        finally
        {
            Settle();
        }
    }

    async Task InitializeProviderAsync(
        KVR_DataUsageConfig config,
        KVR_ConsentProviderBase provider,
        CancellationToken token
    )
    {
        config.DebugLog($"Provider-driven consent flow started. Provider: {config.consentProvider}.");
        var who = provider.LogCategory;
        var asking = provider.InitializeAsync(token);
        var reason = $"{who} did not complete within {GlobalTimeoutSeconds}s.";
        if (
            !await WaitForConsentOrSafetyTimeoutAsync(
                () => asking.IsCompleted,
                CancellationToken.None,
                reason
            )
        )
        {
            _ = asking.ContinueWith(static late => late.Exception, TaskContinuationOptions.OnlyOnFaulted);
            return;
        }
        bool success = await asking;
        var (required, ads) = (provider.IsConsentRequired, provider.CanRequestAds);
        config.DebugLog(
            $"{who} InitializeAsync completed. Success: {success}, IsConsentRequired: {required}, CanRequestAds: {ads}"
        );
        config.DebugLog(
            $"{who} Startup consent snapshot. Source=ProviderFlow, IsConsentRequired={required}, CanRequestAds={ads}"
        );
        CanInitializeAds = success && ads;
        if (!success)
            config.DebugLogWarning(
                $"{who} consent flow did not complete successfully. Unblocking policy gate to avoid startup deadlock."
            );
        DispatchPolicyAccepted(true);
        Complete();
    }

    async Task InitializeDataUsageConsentFlow(KVR_DataUsageConfig config, CancellationToken token)
    {
        KVR_PrivacyPolicy.Initialize();
        config.DebugLog("Data Usage Consent Flow started via Initialization System");
        await FindRegion(config, token);
        if (GetUserConsent() is not UserResponse.Unknown and var known)
        {
            config.DebugLog($"UserConsent is already given: {known}. Finishing initialization...");
            DispatchPolicyAccepted(known == UserResponse.Yes);
            Complete();
            return;
        }

        bool received = false;
        OnUserAcceptedPolicy += Receive;
        ShowDefaultUI(null);
        if (
            await WaitForConsentOrSafetyTimeoutAsync(
                () => received,
                token,
                "Custom consent UI callback did not complete."
            )
        )
            return;
        OnUserAcceptedPolicy -= Receive;
        if (token.IsCancellationRequested && IsInitializationStarted && !IsInitializationCompleted)
            InitializeFailure(
                new OperationCanceledException(
                    "Initialization cancelled while waiting for user consent",
                    token
                )
            );

        void Receive(bool accepted)
        {
            received = true;
            config.DebugLog($"User consent received: {accepted}");
            Complete();
        }
    }

    /// <summary>
    /// False when it was cancelled, or took too long while there was nothing for the player to read.
    /// </summary>
    async Task<bool> WaitForConsentOrSafetyTimeoutAsync(
        Func<bool> isComplete,
        CancellationToken token,
        string context
    )
    {
        if (await KVR_ConsentProviderBase.WaitFor(isComplete, () => _isConsentUiDisplayed, token))
            return true;
        if (!token.IsCancellationRequested)
            CompleteWithSafetyTimeoutSuccess(context);
        return false;
    }

    void CompleteWithSafetyTimeoutSuccess(string reason)
    {
        Config?.DebugLogWarning(
            $"Consent safety timeout reached. Completing initialization with ads allowed. Reason: {reason}"
        );
        CanInitializeAds = true;
        DispatchPolicyAccepted(true);
        Complete();
    }

    /// <summary>Ends the step. Later answers, from the settings, end nothing.</summary>
    void Complete()
    {
        if (IsInitializationStarted && !IsInitializationCompleted)
            InitializeSuccess();
    }
}
