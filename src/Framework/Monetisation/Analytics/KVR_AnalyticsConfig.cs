namespace Duskline.Framework;

/// <summary>The store through which the attribution service checks purchases.</summary>
public enum AttributionAppStore
{
    GooglePlay,
    Amazon,
    Other,
}

/// <summary>Which services take events, and which events the hub sends by itself.</summary>
public sealed class KVR_AnalyticsConfig : KVR_Config
{
    public bool sendToPrimaryAnalytics = true;

    /// <summary>Where the events go; without it they go nowhere, whatever the switch says.</summary>
    public string eventsAddress = "";
    public bool addSpecialEvents = true;
    public bool sendToAttribution = true;

    /// <summary>Where the service listens that tells which advert brought a player.</summary>
    public string attributionAddress = "";

    /// <summary>Never logged, and not part of the game's content: whoever publishes it sets it.</summary>
    public string attributionApiKey = "";
    public AttributionAppStore attributionAppStoreType = AttributionAppStore.GooglePlay;
    public bool sendToSocial = true;

    /// <summary>Where the social network takes milestones and earnings.</summary>
    public string socialAddress = "";

    /// <summary>Purchases reach the social service too.</summary>
    public bool sendSocialIAP;

    /// <summary>Report milestones of play, each once per install.</summary>
    public bool trackGenericEvents = true;

    /// <summary>Off: the hub reports no levels by itself, whatever the next two say.</summary>
    public bool TrackProgressAnalytics = true;
    public bool TrackFail = true;
    public bool TrackProgress = true;

    public static KVR_AnalyticsConfig? Instance => Instance<KVR_AnalyticsConfig>();
}
