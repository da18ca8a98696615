namespace Duskline.Framework;

/// <summary>Which service tells the player's region.</summary>
public enum GeoLocationDetectionURL
{
    AdService,
    EngineService,
}

/// <summary>Where the player reads the policy and the terms.</summary>
public enum PrivacyPolicyMode
{
    /// <summary>In his browser.</summary>
    Webpage,

    /// <summary>In a window of the game.</summary>
    InGameModel,
}

/// <summary>How the player is asked, what he can read about it, and how long anything may take.</summary>
public sealed class KVR_DataUsageConfig : KVR_Config
{
    /// <summary>Whose form asks the player.</summary>
    public enum ConsentProvider
    {
        /// <summary>The game's own.</summary>
        Custom,
        ConsentPlatform,
        Mediation,
        SecondAdSdk,
    }

    /// <summary>Off: nobody is asked, and nothing that identifies the player is ever sent.</summary>
    public bool useDataUsage = true;

    /// <summary>Off: windows come from the templates below in place of the names.</summary>
    public bool spawnUiWithAddressables = true;

    [AssetKey(typeof(Template))]
    public string DataUsageUIName = "Data Usage UI";

    [AssetKey(typeof(Template))]
    public string DataUsageConfirmedUIName = "Data Usage UI - Confirmed";
    public Template? DataUsageUIPrefab;
    public Template? DataUsageConfirmedUIPrefab;
    public int minimumAge = 16;
    public GeoLocationDetectionURL GeoLocationDetectionMethod = GeoLocationDetectionURL.AdService;

    /// <summary>
    /// The service's address without a path, such as "https://regions.example.org". Blank = nobody is asked,
    /// and the region counts as unknown.
    /// </summary>
    public string regionServiceAddress = "";
    public KVR_DataUsageKeys Keys = new();
    public PrivacyPolicyMode Mode = PrivacyPolicyMode.Webpage;

    [AssetKey(typeof(Template))]
    public string portraitUIName = "Privacy Policy UI Portrait";

    [AssetKey(typeof(Template))]
    public string wideScreenName = "Privacy Policy UI Landscape";
    public Template? portraitPrefab;
    public Template? wideScreenPrefab;

    // Where newer texts than the game's own are served; blank = there are none.
    public string privacyPolicyTextFetchURL = "";
    public string termsAndConditionsTextFetchURL = "";

    // For the browser.
    public string privacyPolicyURL = "";
    public string termsAndConditionsURL = "";

    /// <summary>The text itself, or the term under which the word lists have it.</summary>
    public string privacyPolicyText = "";
    public string termsAndConditionsText = "";

    /// <summary>
    /// The longest that any step towards the answer may take, except for the player's reading.
    /// </summary>
    public int globalConsentTimeoutSeconds = 10;
    public ConsentProvider consentProvider = ConsentProvider.Custom;
    public string secondAdSdkAppKey = "";
    public bool secondAdSdkIsUnderAgeToConsent;

    public static KVR_DataUsageConfig? Instance => Instance<KVR_DataUsageConfig>();

    public bool ShouldShowInGameModalConfig() => Mode == PrivacyPolicyMode.InGameModel;

    public bool ShowWebpageConfig() => Mode == PrivacyPolicyMode.Webpage;

    /// <summary>At least one second, whatever the asset says.</summary>
    public int TimeoutSeconds => Math.Max(1, globalConsentTimeoutSeconds);
}

/// <summary>The terms under which the word lists have the texts of the consent window.</summary>
public sealed class KVR_DataUsageKeys
{
    public string ThanksForDownloading = "KVR_DU_ThanksForDownloading";
    public string DataConsentCheck = "KVR_DU_DataConsentCheck";
    public string DataConsentCheck_Confirmed = "KVR_DU_DataConsentCheck_Confirmed";
    public string DataConsentCheckPP = "KVR_DU_DataConsentCheckPP";
    public string DataConsentCheckToS = "KVR_DU_DataConsentCheckToS";
    public string ConfirmAndPlay = "KVR_DU_ConfirmAndPlay";
}
