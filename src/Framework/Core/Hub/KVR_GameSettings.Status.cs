using Duskline.Framework;

namespace quillmoor.bridge;

/// <summary>
/// The hub's own life: creation, start-up step, status announcements, focus and the internet check.
/// </summary>
public sealed partial class KVR_GameSettings
{
    public delegate void StatusChangedEventHandler(string status);

    public event StatusChangedEventHandler? OnStatusChanged;
    public event Action? OnGameAwake;
    public SceneEvent OnGameAwakeEvent = new();
    public event Action? OnGameStarted;
    public SceneEvent OnGameStartedEvent = new();
    public event Action? OnGameFirstSessionStarted;
    public SceneEvent OnGameFirstSessionStartedEvent = new();
    public event Action? OnGamePaused;
    public SceneEvent OnGamePausedEvent = new();
    public event Action? OnGameResumed;
    public SceneEvent OnGameResumedEvent = new();
    public event Action? OnGameEnded;
    public SceneEvent OnGameEndedEvent = new();

    public event Action? OnInitializedCompleted;
    public event Action<bool>? OnApplicationFocusChanged;
    public SceneEvent<bool> OnApplicationFocusChangedEvent = new();

    bool WaitsForRemoteConfig => GameSettingsManager?.IsRequiredForRemoteConfig ?? false;

    public override string Id => "GameSettings";
    public override IReadOnlyList<string> DependsOn => WaitsForRemoteConfig ? ["RemoteManager"] : [];
    public override bool IsCritical => false;

    public void SetGameSettings(KVR_GameSettingsManager? settings) => GameSettingsManager = settings;

    public KVR_GameSettingsManager? GetGameSettings() => GameSettingsManager;

    protected override void OnAwake()
    {
        if (this.IsSpare(Instance))
            return;
        Instance = this;
        Object.Name = "--GameSettings--";
        IsAddressableReady = areAssetsReady;
        GameSettingsManager ??= KVR_ConfigUtility.LoadConfig<KVR_GameSettingsManager>();
        LoadLevelIndices();
        // Now, not in Start: a short start-up can be over before this hub's Start comes.
        KVR_Bootstrapper.OnAllPackagesInitializedSuccessfully += AllPackagesInitialized;
        KVR_Bootstrapper.OnInitializationFailedEvent += AllPackagesInitializationFailed;
        Run(Announce("Awake"));
    }

    protected override void OnDestroy()
    {
        KVR_Bootstrapper.OnAllPackagesInitializedSuccessfully -= AllPackagesInitialized;
        KVR_Bootstrapper.OnInitializationFailedEvent -= AllPackagesInitializationFailed;
    }

    protected override async Task InitializeStart(CancellationToken token)
    {
        await RunOnMainThread(StartGame);
        InitializeSuccess();
        OnInitializedCompleted.Raise();
    }

    void StartGame()
    {
        Run(Announce("Start"));
        if (GameSettingsManager is { IsInternetRequired: true })
            Run(WatchInternet());
        if (FirstSession.IsFirst)
            Run(Announce("FirstSession"));
    }

    /// <summary>
    /// Tells the scene how far the game is; held back until remote values are in, if they are required.
    /// </summary>
    IEnumerator<Wait> Announce(string status)
    {
        if (WaitsForRemoteConfig)
            yield return Wait.Until(() => IsRemoteConfigInitialized);
        Say($"Game Status: {status}");
        OnStatusChanged.RaiseEach(heard => heard(status));
        var (twin, own) = status switch
        {
            "Awake" => (OnGameAwakeEvent, OnGameAwake),
            "Start" => (OnGameStartedEvent, OnGameStarted),
            "FirstSession" => (OnGameFirstSessionStartedEvent, OnGameFirstSessionStarted),
            "Paused" => (OnGamePausedEvent, OnGamePaused),
            "Resumed" => (OnGameResumedEvent, OnGameResumed),
            "Ended" => (OnGameEndedEvent, OnGameEnded),
            _ => (null, null),
        };
        twin?.Raise();
        own.Raise();
    }

    protected override void OnFocus(bool focused)
    {
        OnApplicationFocusChangedEvent.Raise(focused);
        OnApplicationFocusChanged.Raise(focused);
        Say($"Application Focus Changed: {focused}");
    }
}
