namespace quillmoor.offlinerewards.runtime;

/// <summary>How energy comes back. Videos for it are offered in any case.</summary>
public enum EnergyRechargeMode
{
    TimeBasedAuto = 0,
    AdsOnly = 1,
    Combined = 2,
}

/// <summary>One thing that piles up while the player is away.</summary>
public sealed class OfflineRewardGroup
{
    public string groupName = "Default";
    public KVR_Item? rewardItem;
    public int amountPerMinute = 1;

    /// <summary>0 or less: only the time sets an end.</summary>
    public int maxAccumulation = 100;
}

/// <summary>What piles up while the player is away, and the energy that playing costs.</summary>
public sealed class KVR_OfflineRewardConfig : KVR_Config
{
    [RemoteParameter]
    public bool offlineRewardsOn = true;

    /// <summary>For groups that have no rate of their own.</summary>
    [RemoteParameter]
    public int rewardsPerMin = 1;

    [RemoteParameter]
    public int maxOfflineMins = 480;

    /// <summary>So many times as much after a video.</summary>
    [RemoteParameter]
    public float multiClaimVal = 2;

    /// <summary>The window comes by itself when the player is back in the menu.</summary>
    [RemoteParameter]
    public bool showOnMenu = true;

    [RemoteParameter]
    public float autoShowDelay = 1;

    /// <summary>Counts again and again while the game runs.</summary>
    [RemoteParameter]
    public bool autoAccumulate = true;

    [RemoteParameter]
    public float updateInterval = 5;

    [AssetKey(typeof(Template))]
    public string offlineRewardPopupName = "OfflineRewardPopup";
    public List<OfflineRewardGroup> rewardGroups = [];

    [RemoteParameter]
    public bool energySystemOn;

    [RemoteParameter]
    public int maxEnergy = 5;

    [RemoteParameter]
    public int energyPerPlay = 1;

    /// <summary>Minutes for one energy.</summary>
    [RemoteParameter]
    public int rechargeMins = 5;

    [RemoteParameter]
    public int energyPerAd = 1;

    /// <summary>Videos for energy a day; 0 or less: as many as he likes.</summary>
    [RemoteParameter]
    public int maxAdRefills = 3;
    public EnergyRechargeMode rechargeMode = EnergyRechargeMode.Combined;
    public KVR_Item? energyItem;
    public string energyAdTag = "EnergyRefill";

    /// <summary>A new player begins with more than there is room for later.</summary>
    [RemoteParameter]
    public int firstEnergyValue = 15;

    KVR_MyParameters? remoteConfig;

    public static KVR_OfflineRewardConfig? Instance => Instance<KVR_OfflineRewardConfig>();

    public KVR_MyParameters? RemoteConfig =>
        remoteConfig ??= KVR_ConfigUtility.LoadRemoteConfig<KVR_MyParameters, KVR_OfflineRewardConfig>();

    public override void RegisterMarkedFieldsToRemoteConfig()
    {
        base.RegisterMarkedFieldsToRemoteConfig();
        ListRemoteParameters(RemoteConfig);
    }
}
