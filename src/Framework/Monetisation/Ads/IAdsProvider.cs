namespace Duskline.Framework;

/// <summary>What an advert earned, reported once it has been seen.</summary>
/// <param name="adTag">The place that the format was last shown at.</param>
/// <param name="revenue">In the currency of the ad network.</param>
/// <param name="extraParameters">More about it, for analytics.</param>
public delegate void AdRevenuePaid(
    string? adTag,
    double revenue,
    string networkName,
    string adUnitId,
    string adFormat,
    Dictionary<string, object?> extraParameters
);

/// <summary>
/// Brings the adverts of one network into the game. Everything is called and reported on the main thread; a
/// show answers with what is loaded at that moment and never waits.
/// </summary>
public interface IAdsProvider
{
    /// <summary>Called once. Begins to load every format.</summary>
    void Initialize();

    void ShowBanner(string? adTag);

    void HideBanner();

    void ShowMRec(string? adTag);

    void HideMRec();

    /// <summary>Nothing happens when none is ready.</summary>
    void ShowInterstitialAd(string? adTag);

    /// <param name="adTag">The place that asks.</param>
    /// <param name="onSuccess">The video has run to its end.</param>
    /// <param name="onFail">
    /// None is ready (then inside this call), or it could not be shown. A video that the player closes early
    /// calls neither.
    /// </param>
    void ShowRewardedAd(string? adTag, Action<string?>? onSuccess, Action<string?>? onFail);

    bool rvAvailable { get; set; }

    event Action<string?>? BannerClickedEvent;
    event AdRevenuePaid? BannerRevenuePaidEventEvent;
    event Action<string?>? MrecClickedEvent;
    event AdRevenuePaid? MrecRevenuePaidEventEvent;
    event Action<string?>? InterstitialClickedEvent;
    event Action<string?>? InterstitialShowedEvent;
    event AdRevenuePaid? InterstitialRevenuePaidEventEvent;
    event Action<string?>? RvShowedEvent;
    event Action<string?>? RvClickedEvent;
    event AdRevenuePaid? RvRevenuePaidEventEvent;
    event Action<bool>? RvAvailabilityChangedEvent;
}
