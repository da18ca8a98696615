namespace Duskline.Framework;

/// <summary>What the adapter reports goes on to analytics.</summary>
public sealed partial class KVR_Ads
{
    [LiveOrNull]
    static KVR_Analytics? Hub => KVR_Analytics.Instance.OrNull();

    /// <summary>Analytics services know the network by its adapter's class name.</summary>
    static string ProviderName => Ad_provider?.GetType().Name ?? "";

    string GetProviderName()
    {
        if (Ad_provider is not null)
            return ProviderName;
        var configured = Config?.provider.ToString() ?? "Unknown";
        Rules.DebugLogWarning(
            $"Ad provider missing while sending analytics, fallback to config value: {configured}"
        );
        return configured;
    }

    static string NormalizeAdTag(string? adTag) => string.IsNullOrWhiteSpace(adTag) ? "default" : adTag;

    void ListenToReports(IAdsProvider from)
    {
        from.BannerClickedEvent += OnBannerAdClickedEvent;
        from.BannerRevenuePaidEventEvent += OnBannerAdRevenuePaidEvent;
        from.InterstitialClickedEvent += OnInterstitialClickedEvent;
        from.InterstitialShowedEvent += OnInterstitialShowedEvent;
        from.InterstitialRevenuePaidEventEvent += OnInterstitialAdRevenuePaidEvent;
        from.RvShowedEvent += OnRewardedAdDisplayedEvent;
        from.RvClickedEvent += OnRewardedAdClickedEvent;
        from.RvRevenuePaidEventEvent += OnRewardedAdRevenuePaidEvent;
        from.RvAvailabilityChangedEvent += RVAvailabilityChanged;
        from.MrecClickedEvent += OnMrecAdClickedEvent;
        from.MrecRevenuePaidEventEvent += OnMrecAdRevenuePaidEvent;
        // A manager that comes later, with a new scene, finds a video that was loaded before.
        if (from.rvAvailable)
            RVAvailabilityChanged(true);
    }

    void StopListeningToReports(IAdsProvider from)
    {
        from.BannerClickedEvent -= OnBannerAdClickedEvent;
        from.BannerRevenuePaidEventEvent -= OnBannerAdRevenuePaidEvent;
        from.InterstitialClickedEvent -= OnInterstitialClickedEvent;
        from.InterstitialShowedEvent -= OnInterstitialShowedEvent;
        from.InterstitialRevenuePaidEventEvent -= OnInterstitialAdRevenuePaidEvent;
        from.RvShowedEvent -= OnRewardedAdDisplayedEvent;
        from.RvClickedEvent -= OnRewardedAdClickedEvent;
        from.RvRevenuePaidEventEvent -= OnRewardedAdRevenuePaidEvent;
        from.RvAvailabilityChangedEvent -= RVAvailabilityChanged;
        from.MrecClickedEvent -= OnMrecAdClickedEvent;
        from.MrecRevenuePaidEventEvent -= OnMrecAdRevenuePaidEvent;
    }

    void RVAvailabilityChanged(bool isAvailable)
    {
        rvAvailable = isAvailable;
        OnRvAvailabilityChangedEvent.Raise(isAvailable);
        RvAvailabilityChangedEvent.Raise(isAvailable);
    }

    void OnBannerAdClickedEvent(string? adTag) => Hub?.SendBannerClickedEvent(ProviderName, adTag ?? "");

    public void OnBannerAdRevenuePaidEvent(
        string? adTag,
        double revenue,
        string networkName,
        string adUnitId,
        string adFormat,
        Dictionary<string, object?> extra
    ) => Hub?.SendBannerRevenuePaidEvent(revenue, networkName, adUnitId, adFormat, ProviderName, extra);

    void OnInterstitialClickedEvent(string? adTag) =>
        Hub?.SendInterstitialClickedEvent(ProviderName, adTag ?? "");

    void OnInterstitialShowedEvent(string? adTag)
    {
        if (Hub is not { } hub)
        {
            Rules.DebugLogWarning("Interstitial shown event received but analytics is not initialized.");
            return;
        }
        IncrementInterstitialAnalyticsStats();
        hub.SendInterstitialShownEvent(GetProviderName(), NormalizeAdTag(adTag));
    }

    void OnInterstitialAdRevenuePaidEvent(
        string? adTag,
        double revenue,
        string networkName,
        string adUnitId,
        string adFormat,
        Dictionary<string, object?> extra
    ) => Hub?.SendInterstitialRevenuePaidEvent(revenue, networkName, adUnitId, adFormat, ProviderName, extra);

    void OnRewardedAdDisplayedEvent(string? adTag)
    {
        if (Hub is { } hub)
            hub.SendRewardedVideoShownEvent(GetProviderName(), NormalizeAdTag(adTag));
        else
            Rules.DebugLogWarning("Rewarded shown event received but analytics is not initialized.");
    }

    void OnRewardedAdClickedEvent(string? adTag) =>
        Hub?.SendRewardedVideoClickedEvent(ProviderName, adTag ?? "");

    void OnRewardedAdRevenuePaidEvent(
        string? adTag,
        double revenue,
        string networkName,
        string adUnitId,
        string adFormat,
        Dictionary<string, object?> extra
    ) =>
        Hub?.SendRewardedVideoRevenuePaidEvent(revenue, networkName, adUnitId, adFormat, ProviderName, extra);

    void OnMrecAdClickedEvent(string? adTag) =>
        Hub?.SendCustomEvent(
            "mrec_clicked",
            new Dictionary<string, object?> { ["provider"] = ProviderName, ["adTag"] = adTag }
        );

    public void OnMrecAdRevenuePaidEvent(
        string? adTag,
        double revenue,
        string networkName,
        string adUnitId,
        string adFormat,
        Dictionary<string, object?> extra
    ) =>
        Hub?.SendCustomEvent(
            "mrec_revenue",
            new Dictionary<string, object?>
            {
                ["revenue"] = revenue,
                ["networkName"] = networkName,
                ["adUnitId"] = adUnitId,
                ["adFormat"] = adFormat,
                ["provider"] = ProviderName,
            }
        );
}
