namespace quillmoor.piggybank.runtime;

/// <summary>Where an earning comes from.</summary>
public enum PiggyBankEarnSource
{
    LevelRewards = 0,
    DebugGrants = 1,
    DailyGifts = 2,
    Other = 3,
}

/// <summary>How much of an earning goes into the bank.</summary>
public enum PiggyBankEarnRule
{
    Percentage = 0,
    FlatBonus = 1,
    Combined = 2,
}

/// <summary>How the piggy bank fills, and what it costs to open it.</summary>
public sealed class KVR_PiggyBankConfig : KVR_Config
{
    [RemoteParameter]
    public bool isEnabled = true;
    public PiggyBankEarnRule earnRule;

    [RemoteParameter]
    public float earnPercent = 100;

    [RemoteParameter]
    public float flatEarn = 5;
    public List<PiggyBankEarnSource> includedSources =
    [
        PiggyBankEarnSource.LevelRewards,
        PiggyBankEarnSource.DailyGifts,
        PiggyBankEarnSource.DebugGrants,
    ];

    // What fits in: the base and more for each level, up to the maximum.
    [RemoteParameter]
    public float capBase = 1000;

    [RemoteParameter]
    public float capPerLevel = 50;

    [RemoteParameter]
    public float capMax = 10000;

    /// <summary>It can be bought for so long.</summary>
    [RemoteParameter]
    public float offerHours = 24;

    /// <summary>After that, or a purchase, it rests.</summary>
    [RemoteParameter]
    public float cooldownHours = 12;
    public string iapProductId = "com.quillmoor.GameName.piggybank";

    /// <summary>Percent more for the first purchase.</summary>
    [RemoteParameter]
    public float firstBonus = 50;

    /// <summary>The window offers the purchase from so many percent on.</summary>
    [RemoteParameter]
    public float purchaseThresh = 50;

    /// <summary>The item that it holds.</summary>
    public string softCurrencyName = "Gold";

    // Served to every version of the game; this one opens no bank for a video.
    [RemoteParameter]
    public float adUnlockPercent = 25;

    [RemoteParameter]
    public int maxAdUnlocks = 3;

    /// <summary>The picture pulses from so many percent on.</summary>
    [RemoteParameter]
    public float pulseThreshold = 80;

    [RemoteParameter]
    public bool enableFullFx = true;

    /// <summary>A cleared level puts something in, and a notice says so.</summary>
    public bool addToPiggyBankOnWin = true;
    public float delayStart = 1;
    public int valuesPerLevel = 10;
    public float activeDuration = 3;
    public float textAnimDuration = 1;
    public AssetRef<Template> AR_PiggyBankValueTransferAnim;

    KVR_MyParameters? _remoteConfig;

    public static KVR_PiggyBankConfig? Instance => Instance<KVR_PiggyBankConfig>();

    public override void RegisterMarkedFieldsToRemoteConfig()
    {
        base.RegisterMarkedFieldsToRemoteConfig();
        _remoteConfig ??= KVR_ConfigUtility.LoadRemoteConfig<KVR_MyParameters, KVR_PiggyBankConfig>();
        ListRemoteParameters(_remoteConfig);
    }
}
