namespace Duskline.Framework;

/// <summary>
/// Brings the adverts of the configured server, or the game's own, into the game. Keeps one of each format
/// loaded, so that a show never waits.
/// </summary>
/// <remarks>Analytics services know this network by the class's name.</remarks>
public sealed partial class MediationAdsProvider : IAdsProvider, IExtendedAdsProvider, IClosingAdsProvider
{
    readonly AdLoader interstitials = new(AdFormat.Interstitial),
        rewardeds = new(AdFormat.Rewarded);
    bool isInitialized;
    AdStage? stage;

    public bool rvAvailable { get; set; }

    /// <summary>
    /// The network has started. With true when the player agreed, and when he is where he must be asked.
    /// </summary>
    public static event Action<bool, bool>? OnMediationSdkInitialized;

    internal static bool IsStarted => KVR_Ads.Ad_provider is MediationAdsProvider { isInitialized: true };

    public event Action<string?>? BannerClickedEvent;
    public event AdRevenuePaid? BannerRevenuePaidEventEvent;
    public event Action<string?>? MrecClickedEvent;
    public event AdRevenuePaid? MrecRevenuePaidEventEvent;
    public event Action<string?>? InterstitialClickedEvent;
    public event Action<string?>? InterstitialShowedEvent;
    public event AdRevenuePaid? InterstitialRevenuePaidEventEvent;
    public event Action<string?>? RvShowedEvent;
    public event Action<string?>? RvClickedEvent;
    public event AdRevenuePaid? RvRevenuePaidEventEvent;
    public event Action<bool>? RvAvailabilityChangedEvent;
    public event Action<string?>? RvClosedEvent;

    [LoadHook(When.BeforeFirstScene)]
    static void Inject()
    {
        if (KVR_AdsConfig.Instance is { provider: Providers.Mediation })
            KVR_Ads.RegisterProvider<MediationAdsProvider>();
    }

    [OnReset]
    static void Forget() => OnMediationSdkInitialized = null;

    public void Initialize()
    {
        if (!isInitialized)
        {
            isInitialized = true;
            rewardeds.Loaded += SetRvAvailable;
            OnMediationSdkInitialized.Raise(
                KVR_DataUsage.MayIdentify,
                AdMediation.IsAskedFor
            );
        }
        if (KVR_DataUsage.IsAskedByMediation && !KVR_DataUsage.IsSettled)
            World.Host.Run(LoadOnceAsked());
        else
            Load();
    }

    IEnumerator<Wait> LoadOnceAsked()
    {
        yield return Wait.Until(static () =>
            KVR_DataUsage.IsSettled
            && KVR_DataUsage.Instance.OrNull() is not { IsInitializationCompleted: false }
        );
        if (KVR_DataUsage.CanInitializeAds)
            Load();
    }

    /// <summary>Also for the manager of a new scene: the old one took along what it wanted to try again.</summary>
    void Load()
    {
        banners.Loader.Load();
        interstitials.Load();
        rewardeds.Load();
        rectangles.Loader.Load();
    }

    /// <summary>For whoever has no scene of his own to wait in: run it on somebody who has.</summary>
    public static IEnumerator<Wait> CallWithDelay(float delay, Action? action)
    {
        yield return Wait.Seconds(delay);
        action.Raise();
    }

    void SetRvAvailable(bool isAvailable)
    {
        rvAvailable = isAvailable;
        RvAvailabilityChangedEvent.Raise(isAvailable);
    }

    public void ShowInterstitialAd(string? adTag) => ShowInterstitialAd(adTag, null, null);

    public void ShowInterstitialAd(string? adTag, Action<string?>? onSuccess, Action<string?>? onFail)
    {
        if (!TryOpenStage(interstitials, out var clip))
        {
            onFail.Raise(adTag);
            return;
        }
        stage!.Clicked += () => InterstitialClickedEvent.Raise(adTag);
        stage.Play(clip, false, (_, _) => onSuccess.Raise(adTag));
        InterstitialShowedEvent.Raise(adTag);
        Report(clip, adTag, interstitials, "INTER", InterstitialRevenuePaidEventEvent);
    }

    public void ShowRewardedAd(string? adTag, Action<string?>? onSuccess, Action<string?>? onFail)
    {
        if (!TryOpenStage(rewardeds, out var clip))
        {
            onFail.Raise(adTag);
            return;
        }
        stage!.Clicked += () => RvClickedEvent.Raise(adTag);
        stage.Play(clip, true, Ended);
        RvShowedEvent.Raise(adTag);
        Report(clip, adTag, rewardeds, "REWARDED", RvRevenuePaidEventEvent);

        void Ended(AdStage _, bool seen)
        {
            RvClosedEvent.Raise(adTag);
            if (seen)
                onSuccess.Raise(adTag);
        }
    }

    /// <summary>One at a time: a second one would count down behind the first.</summary>
    bool TryOpenStage(AdLoader loader, out AdClip clip)
    {
        clip = null!;
        if (
            stage.OrNull() is { IsOver: false }
            || !loader.IsReady
            || AdNetworkConfig.Instance is not { } network
        )
            return false;
        var made = Assets.Load<Template>(network.stage.Key)?.Instantiate().Get<AdStage>();
        if (!made.Alive())
            return false;
        made.Object.SurviveLoads();
        stage = made;
        clip = loader.Take()!;
        return true;
    }

    static void Report(AdClip clip, string? adTag, AdLoader loader, string format, AdRevenuePaid? paid)
    {
        AdAddress.Call(clip, AdClip.Impression);
        AdAddress.Call(clip, AdClip.Start);
        if (clip.Revenue > 0)
            paid.RaiseEach(heard =>
                heard(
                    adTag,
                    clip.Revenue,
                    clip.Network,
                    loader.UnitId,
                    format,
                    new()
                    {
                        ["placement"] = adTag ?? "",
                        ["creativeId"] = clip.Id,
                        ["revenuePrecision"] = "exact",
                        ["networkPlacement"] = loader.UnitId,
                        ["countryCode"] = "",
                    }
                )
            );
    }
}
