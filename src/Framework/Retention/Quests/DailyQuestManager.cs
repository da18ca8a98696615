using quillmoor.dailyquest.runtime.configuration;

namespace quillmoor.dailyquest.runtime;

/// <summary>
/// One cycle of quests: a table of quests for each day, a period after which the next day comes, the player's
/// progress, and what he gets for it. A scene may hold several, each under a name of its own.
/// </summary>
public sealed partial class DailyQuestManager : KVR_MonoInitializableBase
{
    const string Category = "DailyQuestManager";

    /// <summary>Every stored key begins with it, and buttons find their manager by it.</summary>
    public string QuestGenericName = "DailyQuest";
    public AssetRef<KVR_DailyQuestData> AR_QuestData;

    /// <summary>Pictures by the names of rewards and of quests.</summary>
    public List<DQ_RewardIcon> _DQ_RewardIcons = [];

    // How long a day is.
    public int hours = 24;
    public int minutes;

    /// <summary>There are no quests for the player below this level; 0 = from the beginning.</summary>
    public int UnlockLevel;

    /// <summary>Until then the button stands there locked.</summary>
    public bool LockButton;
    public bool TranslateRequest;

    /// <summary>A reward can be multiplied by watching a video.</summary>
    public bool quests_reward_multiplier_rv;
    public int RewardMultiplierValue = 2;

    /// <summary>The more quests of a day are claimed, the more prizes.</summary>
    public bool Progress_Reward;

    /// <summary>A claimed quest can be changed for another one by watching a video.</summary>
    public bool NewQuestOfferAfterClaimed;

    /// <summary>A notice says when a quest is done, and stays so many seconds.</summary>
    public bool _showCompletedQuest = true;
    public float _CompletedQuestDuration = 2;
    public List<RewardData> _Progress_Rewards = [];
    public Color DescriptionNumberColor = Color.White;

    // How the lines of the window come.
    public float _QuestSpawnDelay = 0.05f;
    public bool _AnimationHover = true;
    public float _AnimationHoverValue = 0.2f;

    public Button? dailyQuestButton;
    public AssetRef<Template> AR_QuestWindow;
    public AssetRef<Template> AR_QuestPrefab;

    /// <summary>What a quest brings, in its line; none = the tiles that windows have.</summary>
    public AssetRef<Template> AR_QuestReward;
    public AssetRef<Template> AR_MultiplierWindow;
    public AssetRef<Template> AR_ProgressPrizePrefab;
    public AssetRef<Template> AR_ShowQuestCompletedPrefab;

    /// <summary>Tells the player that his reward has to wait.</summary>
    public LocalizationInfo NotReady = new("DQ_NotReady", "Not ready yet");

    /// <summary>Where the window hangs; none = where all windows do.</summary>
    [State] public SceneObject? QuestWindowParent;

    /// <summary>The button in the menu; it tells by itself.</summary>
    [State] public DailyQuestButton? DailyQuestButton;

    /// <summary>The window's second button leads to the quests of this one.</summary>
    public DailyQuestManager? OpenNextQuest;

    public bool _EnableAnalytics = true;
    public string DailyQuestGlobalEventName = "DailyQuest";
    public string DailyQuestOpenEventName = "Open";
    public string DailyQuestCloseEventName = "Closed";
    public string DailyQuestClaimEventName = "Claim";
    public string DailyQuestClaimWithRVEventName = "ClaimWithRV";
    public string DailyQuestMultiplierTag = "DQMultiplier";
    public string DailyQuestNewQuestTag = "DQNewQuest";

    /// <summary>What was given, how many of each, and from where in the scene.</summary>
    public SceneEvent<(List<string> Names, List<int> Amounts, List<Vector3> Places)> OnClaimReward = new();
    public SceneEvent OnClaimButtonClicked = new();
    public SceneEvent RWMultiplierButtonClicked = new();
    public SceneEvent RWMultiplierSuccess = new();
    public SceneEvent RWNewQuestButtonClicked = new();
    public SceneEvent RWNewQuestSuccessEvent = new();
    public SceneEvent<string> LockButtonClick = new();

    /// <summary>New quests are there while the game runs, and nobody has seen them yet.</summary>
    public event Action? OnDayBegan;

    [Authored] internal QuestSystemConfig enhancedConfig = new();

    /// <summary>The quests are there: buttons may ask and deeds may be reported.</summary>
    [State] public bool IsInitialized;

    KVR_DailyQuestData? _questDataObject;
    KVR_GameSettings? followedHub;
    string instanceId = "";

    public override string Id =>
        instanceId == "" ? instanceId = $"{QuestGenericName}_{((EngineObject)this).Id}" : instanceId;

    public string InstanceId => Id;
    public override IReadOnlyList<string> DependsOn => [];
    public override bool IsCritical => true;

    /// <summary>The quests of the present day; none before they have loaded.</summary>
    List<QuestDatas> Today =>
        _questDataObject?._typeDailyQuests.ElementAtOrDefault(QuestDay)?.QuestDatas ?? [];

    /// <summary>The one with this name; null if the scene has none.</summary>
    [LiveOrNull]
    public static DailyQuestManager? Find(string questGenericName)
    {
        var all = new List<DailyQuestManager>();
        World.FindAll(all);
        return all.Find(manager => manager.QuestGenericName == questGenericName);
    }

    protected override async Task InitializeStart(CancellationToken token)
    {
        FollowHub();
        _questDataObject = await Assets.LoadAsync(AR_QuestData);
        if (!this.Alive())
            return;
        if (_questDataObject is null)
            DebugKVR.LogError("Failed to load quest data asset", Category);
        else
        {
            NormalizeQuestDayIndex();
            IsInitialized = true;
            LoadQuestData();
            AwakeCheck();
            Run(HandOutEarned()); // what an earlier game could not
        }
        InitializeSuccess();
    }

    void FollowHub()
    {
        LeaveHub();
        if (KVR_GameSettings.Instance.OrNull() is not { } hub)
        {
            DebugKVR.Log(
                "KVR_GameSettings Instance is null, please check KVR_GameSettingsInstance.",
                Category
            );
            return;
        }
        followedHub = hub;
        CurrentLevel = hub.globalLevelIndex;
        hub.OnGetGlobalLevelIndex += SetUnlockLevel;
        hub.OnChangedGlobalLevelIndex += SetUnlockLevel;
        hub.OnWinStarted += SaveCachedQuestData;
        hub.OnFailStarted += SaveCachedQuestData;
        hub.OnMainMenuStarted += SaveCachedQuestData;
    }

    void LeaveHub()
    {
        if (!followedHub.Alive())
            return;
        followedHub.OnGetGlobalLevelIndex -= SetUnlockLevel;
        followedHub.OnChangedGlobalLevelIndex -= SetUnlockLevel;
        followedHub.OnWinStarted -= SaveCachedQuestData;
        followedHub.OnFailStarted -= SaveCachedQuestData;
        followedHub.OnMainMenuStarted -= SaveCachedQuestData;
    }

    protected override void Update() => CheckTimer();

    protected override void OnApplicationQuitCustom() => SaveCachedQuestData();

    protected override void OnDestroy() => LeaveHub();

    void Say(string line)
    {
        if (enhancedConfig.enableVerboseLogging)
            DebugKVR.Log(line, Category);
    }

    void Warn(string line)
    {
        if (enhancedConfig.enableVerboseLogging)
            DebugKVR.LogWarning(line, Category);
    }

    void Complain(string line)
    {
        if (enhancedConfig.enableEnhancedErrorHandling)
            DebugKVR.LogError(line, Category);
    }
}
