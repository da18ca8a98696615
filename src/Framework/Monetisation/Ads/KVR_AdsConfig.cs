namespace Duskline.Framework;

/// <summary>
/// Which adverts the game shows, and how long it leaves the player alone between them. Times in seconds.
/// </summary>
public sealed class KVR_AdsConfig : KVR_Config
{
    /// <summary>Where the adapter pretends the player to be, for tests.</summary>
    public enum MediationDebugGeography
    {
        Disabled = 0,
        EEA = 1,
        NotEEA = 2,
    }

    /// <summary>Off: none at all, and the buttons that ask for a video give their reward at once.</summary>
    [RemoteParameter] public bool adsEnabled = true;
    [RemoteParameter] public bool intersEnabled = true;
    [RemoteParameter] public bool bannerEnabled = true;
    [RemoteParameter] public bool mrecEnabled = true;

    /// <summary>A medium rectangle in the settings panel.</summary>
    [RemoteParameter] public bool SettingsMrec = true;
    [RemoteParameter] public bool rvEnabled = true;

    /// <summary>A ticket can take the place of a rewarded video.</summary>
    [RemoteParameter] public bool TicketSystem;
    public KVR_Item? ticketItem;

    /// <summary>Interstitials come by themselves, each after a countdown.</summary>
    [RemoteParameter] public bool TimerBasedInters;

    [AssetKey(typeof(Template))]
    public string TimerBasedInters_PopupName = "TimerBasedInterstitialPopup";

    /// <summary>Explains the first interstitial before it comes.</summary>
    public bool ShowPopupBeforeFirstInters = true;

    [AssetKey(typeof(Template))]
    public string IntersFirstPopupName = "First Inters Popup";
    public bool showInterstitialsIfNoRvAvailable = true;

    /// <summary>Buttons that offer a video report each time they appear.</summary>
    public bool OfferAnalytics;

    /// <summary>Asks before the first rewarded video.</summary>
    [RemoteParameter] public bool ShowPopB4FirstRV = true;

    [AssetKey(typeof(Template))]
    public string PopupName = "RV Popup";

    /// <summary>Asks again after so many rewarded videos; 0 = only before the first.</summary>
    public int RVIntervalPopup;

    /// <summary>The picture of that question.</summary>
    public Sprite? Sprite;
    [RemoteParameter] public Providers provider = Providers.None;
    public bool disableAdsInEditor;
    public KVR_MyParameters? _remoteConfig;

    // "fs" = in the player's first session.
    [RemoteParameter] public int fsAdDelay = 120;
    [RemoteParameter] public int fsAdInterval = 60;
    [RemoteParameter] public int initialAdDelay = 120;
    [RemoteParameter] public int adInterval = 60;

    /// <summary>No interstitial for this long after a rewarded video.</summary>
    [RemoteParameter] public int postRvAdDelay = 60;
    [RemoteParameter] public int fsBannerDelay;
    [RemoteParameter] public int bannerInitDelay;
    [RemoteParameter] public int fsMrecDelay;
    [RemoteParameter] public int mrecInitDelay;

    // For adapters and their tests; keys of networks belong to the deployment, never into this file.
    public bool disableMediationLogsInEditor = true;
    public bool MediationTesting;
    public bool ShowMediationDebugger;
    public List<string> testDeviceIds = [];
    public MediationDebugGeography mediationDebugGeography;
    public bool AdSdk3Testing;
    public string AdSdk3_AppKey = "";
    public string AdSdk3_UserId = "";
    public string AdSdk4AndroidAppKey = "";
    public string AdSdk4IosAppKey = "";
    public bool AdSdk4EnablePrivacyDialog = true;
    public bool AdSdk4EnableAttAuthorization = true;
    public bool AdSdk5Testing;
    public string AdSdk5AppKey = "";

    public AdOptions? InterstitialAdOptions;
    public AdOptions? RewardedAdOptions;
    public BannerAdOptions? BannerAdOptions;
    public BannerAdOptions? MrecAdOptions;

    public static KVR_AdsConfig? Instance => Instance<KVR_AdsConfig>();

    // Which groups an authoring tool should show.
    public bool showMediationOptions => provider == Providers.Mediation;
    public bool showMediationTestingOptions => showMediationOptions && MediationTesting;
    public bool showAdSdk3Options => provider == Providers.AdSdk3;
    public bool showAdSdk4Options => provider == Providers.AdSdk4;
    public bool showAdSdk5Options => provider == Providers.AdSdk5;

    /// <summary>
    /// Also lists the marked fields among the remote parameters of this package, each once.
    /// </summary>
    public override void RegisterMarkedFieldsToRemoteConfig()
    {
        base.RegisterMarkedFieldsToRemoteConfig();
        _remoteConfig ??= KVR_ConfigUtility.LoadRemoteConfig<KVR_MyParameters, KVR_AdsConfig>();
        ListRemoteParameters(_remoteConfig);
    }
}
