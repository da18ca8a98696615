using quillmoor.bridge;
using quillmoor.uimanager.runtime;

namespace Duskline.Game;

/// <summary>How long the soldier may stay out of cover in a level before enemies can hit him.</summary>
public sealed class LevelCoverTimeData
{
    public int LevelIndex;
    public float CoverTime;
}

/// <summary>
/// The play loop: begins levels, hands a finished one on to the next without a break, fails, retries and
/// revives. Also holds what everybody in a level shares.
/// </summary>
[Order(-1)]
public sealed partial class GameManager : Component
{
    public static GameManager? Instance { get; private set; }

    public PlayerManager? _playerManager;

    /// <summary>The soldiers, hostages and stops of the segment that is played.</summary>
    [State] public EnemyLevelManager? _enemyLevelManager;
    public CheckPointManager? _checkPointManager;

    /// <summary>One HUD lives across all retries.</summary>
    [State] public KVR_UIElement? currentInGame;

    // How strong enemies are. 0 computes it from the level.

    public int enemyDifficulty_Damage;
    public float enemyDamageMultipliar = 1.1f;
    public int enemyBaseDamage = 10;
    public float Remote_EnemyDamageMultipliar = 1;
    public int enemyDifficulty_Health;
    public float enemyHealthMultipliar = 1.1f;
    public int enemyBaseHealth = 100;

    /// <summary>At most so many soldiers come to a stop; 0 or less: all of them.</summary>
    public int enemyDifficulty_SpawnLimit = -1;
    public bool isChapterInfoAssigned = true;

    /// <summary>Nobody shoots while it is set.</summary>
    public bool IsInCheckPoint;
    public bool CheckPointSystemOn;
    [State] public bool IsChestMenuActive;
    [State] public bool IsInventoryActive;
    [State] public bool IsInputActive;

    /// <summary>The road of a retry stands.</summary>
    [State] public bool IsEnvSpawned;
    [State] public bool enemyLevelManagerAssigned;
    [State] public bool isGameSettingsEventsBound;

    public float CameraDefaultSensitivity = 1;
    public float CameraPistolAndRifletSensitivity = 1;
    public float CameraSensitivityMultipliar = 1;
    public float CameraZoomTransitionTime = 1;
    public Layers groundLayerMask;
    public Layers humanLayerMask;

    /// <summary>How fast people still move in a slow moment.</summary>
    public float SlowMotionMultiplier = 1;

    /// <summary>Seconds out of cover until enemies can hit.</summary>
    public float CoverTime = 5;
    public float checkpointStartDelay;
    public List<LevelCoverTimeData> coverTimePerLevel = [];
    public float lastCoverTime = 5;
    public float itemBackpackAnimJumpPower = 1000;
    public float itemBackpackAnimDuration = 1;
    public string bulletHitDecalName = "DirtImpact Variant";
    public string bloodVfxName = "";

    /// <summary>How loud the menu's music goes on below that of a fight: one that suits it can lie under it.</summary>
    public float MenuMusicInBattle = 0.35f;

    /// <summary>Seconds until it is so.</summary>
    public float MenuMusicFade = 10;
    public KVR_AudioPlay? BattleStart;
    public KVR_AudioPlay? OpenInventorySFX;
    public KVR_AudioPlay? CloseInventorySFX;

    public AssetRef<Template> upgradeMenuPrefab;
    public AssetRef<Template> itemBackpackAnimPrefab;
    public AssetRef<Template> inventoryPrefab;
    public AssetRef<Template> DamageImage;
    public AssetRef<Template> OnboardingInteractionBlocker;
    public AssetRef<Template> characterUpgradePrefab;
    public AssetRef<Template> characterStatPrefab;
    public AssetRef<Template> gunItemUIPrefab;
    public AssetRef<Template> gunItemDetailsUIPrefab;
    public AssetRef<Template> currencyInfoPrefab;
    public AssetRef<Template> selectSlotPrefab;
    public AssetRef<Template> inventoryProductPrefab;
    public AssetRef<Template> gunChangeInfoPrefab;

    public event Action? OnPlayerSpawned;

    /// <summary>The level's screen is there; from the next moment on people can be hurt.</summary>
    public event Action? OnLevelStart;
    public event Action? OnLevelFailed;
    public event Action? OnLevelReset;
    public event Action? OnLevelComplete;
    public event Action<EnemyLevelManager>? OnEnemyLevelManagerAssigned;
    public event Action? OnInventoryOpened;
    public event Action? OnInventoryClosed;
    public event Action? OnOpenChestMenu;
    public event Action? OnCloseChestMenu;

    /// <summary>The player did something that an order may ask for, under its name.</summary>
    public event Action<string>? OnDailyQuest;

    public PlayerManager? playerManager => _playerManager;

    /// <summary>The level's number and the stop that the soldier walks to.</summary>
    public (int, int) currentLevelAndTriggerIndex =>
        (
            Here.Hub?.globalLevelIndex ?? 0,
            _playerManager.OrNull()?._playerTriggerIndex ?? 0
        );

    Action? waitingForLevel;

    [OnReset]
    static void Forget() => Instance = null;

    /// <summary>The soldier's figure has come into the scene.</summary>
    public void RaisePlayerSpawned() => OnPlayerSpawned.Raise();

    /// <summary>
    /// Calls back once, as soon as the level runs: now, at its start, or when he gets up after a defeat.
    /// </summary>
    public void OnLevelStarted(Action callback)
    {
        if (IsLevelStarted)
            callback.Raise();
        else
            waitingForLevel += callback;
    }

    void LevelRuns()
    {
        var waiting = waitingForLevel;
        waitingForLevel = null;
        waiting.Raise();
    }

    public float GetCoverTimeForLevel(int levelIndex)
    {
        if (coverTimePerLevel.Count == 0)
            return lastCoverTime;
        foreach (var entry in coverTimePerLevel)
            if (entry.LevelIndex == levelIndex)
                return lastCoverTime = entry.CoverTime;
        lastCoverTime = coverTimePerLevel[^1].CoverTime;
        Log.Info(
            $"[GameManager] No CoverTime entry for level {levelIndex}. "
                + $"Using last configured CoverTime {lastCoverTime}.",
            this
        );
        return lastCoverTime;
    }

    /// <summary>The level by which enemies grow stronger.</summary>
    public int RequestLevelScalingValue() => Here.Hub?.globalLevelIndex ?? 1;

    public void IncreaseDailyQuest(string quest) => OnDailyQuest.Raise(quest);
}
