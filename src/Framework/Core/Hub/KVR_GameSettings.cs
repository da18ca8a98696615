using Duskline.Framework;

namespace quillmoor.bridge;

/// <summary>Where the player is.</summary>
public enum GameState
{
    InMainMenu,
    InLevel,
    InWinMenu,
    InFailMenu,
}

/// <summary>
/// Tells every package where the player is: in the menu, in a level, on the win or the fail screen, and which
/// level comes next. Others call its state methods and follow its events.
/// </summary>
[Order(-1000), CreatePrefabVariant]
public sealed partial class KVR_GameSettings : KVR_MonoInitializableBase, IPrefabVariantCreator
{
    const string Category = "Game Settings";

    public static KVR_GameSettings? Instance;

    /// <summary>It has read how far the player is.</summary>
    [LiveOrNull]
    internal static KVR_GameSettings? Ready =>
        Instance.OrNull() is { IsInitializationCompleted: true } hub ? hub : null;

    [State] public bool IsRemoteConfigInitialized;
    [State] public bool IsAddressableReady;
    [State] public bool IsAllPackagesInitialized;
    [State] public GameState CurrentGameState;
    public int levelToSet;
    public int StartGlobalLevelIndex = 1;
    public int MaxDefaultLevels = 10;
    public AssetRef<Template> ratePopupPrefab;
    public KVR_GameSettingsManager? GameSettingsManager;

    [OnReset]
    static void Forget()
    {
        Instance = null;
        areAssetsReady = false;
    }

    /// <summary>What a fail screen does when the player tries again or goes home.</summary>
    public sealed class FailStartArgs(
        Action? retry = null,
        Func<bool>? waitRetryUntilCondition = null,
        Action? onReturnHome = null,
        Func<bool>? waitReturnUntilCondition = null
    )
    {
        public Action? Retry = retry;
        public Func<bool>? WaitRetryUntilCondition = waitRetryUntilCondition;
        public Action? OnReturnHome = onReturnHome;
        public Func<bool>? WaitReturnUntilCondition = waitReturnUntilCondition;
    }

    // Of each pair the scene's own event comes first, except for the state itself.
    public event Action<GameState>? OnGameStateChanged;
    public SceneEvent<GameState> OnGameStateChangedEvent = new();
    public event Action? OnMainMenuStarted;
    public SceneEvent OnMainMenuStartedEvent = new();
    public event Action? OnMainMenuClosed;
    public SceneEvent OnMainMenuClosedEvent = new();

    /// <summary>
    /// The player wants to play: the menu goes, the level's screen is still to come. After the scene's own calls.
    /// </summary>
    public event Action? OnLevelStarted;

    /// <summary>The same for the scene, which hears of it first.</summary>
    public SceneEvent OnLevelStartedEvent = new();

    public event Action? OnLevelCompleted;
    public SceneEvent OnLevelCompletedEvent = new();
    public event Action? OnWinStarted;
    public SceneEvent OnWinStartedEvent = new();
    public event Action? OnWinClosed;
    public SceneEvent OnWinClosedEvent = new();
    public event Action<FailStartArgs>? OnFailStartedWithArgs;
    public event Action? OnFailStarted;
    public SceneEvent OnFailStartedEvent = new();
    public event Action? OnFailClosed;
    public SceneEvent OnFailClosedEvent = new();
    public event Action? OnRevived;
    public SceneEvent OnRevivedEvent = new();
    public event Action? OnRetry;
    public SceneEvent OnRetryEvent = new();

    public event Action? OnLoadStarted;
    public event Action? OnLoadScreenShown;
    public event Action? OnLoadBegin;
    public event Action? OnLoadComplete;
    public event Action? OnScreenHidden;

    public event Action? OnGlobalPackagesInitialized;
    public event Action<Exception>? OnGlobalPackagesInitializationFailedEvent;

    static void Say(string line) => DebugKVR.Log(line, Category);

    /// <summary>Announced each time, also when the state stays the same.</summary>
    void Enter(GameState state)
    {
        CurrentGameState = state;
        OnGameStateChanged.Raise(state);
        OnGameStateChangedEvent.Raise(CurrentGameState);
    }

    public void MainMenuStarted()
    {
        Enter(GameState.InMainMenu);
        OnMainMenuStartedEvent.Raise();
        OnMainMenuStarted.Raise();
        Say("Main Menu Started");
    }

    public void MainMenuClosed()
    {
        Enter(GameState.InLevel);
        OnMainMenuClosedEvent.Raise();
        OnMainMenuClosed.Raise();
        Say("Main Menu Closed");
    }

    /// <summary>Announces a level, before anything of it is there.</summary>
    public void LevelStarted()
    {
        Enter(GameState.InLevel);
        OnLevelStartedEvent.Raise();
        OnLevelStarted.Raise();
        Say("Level Started");
    }

    /// <summary>The level is won: the win screen follows at once.</summary>
    public void LevelCompleted()
    {
        OnLevelCompletedEvent.Raise();
        OnLevelCompleted.Raise();
        WinStarted();
        Say("Level Completed");
    }

    public void WinStarted()
    {
        Enter(GameState.InWinMenu);
        OnWinStartedEvent.Raise();
        OnWinStarted.Raise();
        Say("Win Started");
    }

    public void WinClosed()
    {
        Enter(GameState.InMainMenu);
        OnWinClosedEvent.Raise();
        OnWinClosed.Raise();
        Say("Win Closed");
    }

    public void FailStarted() => FailStarted(null, null, null, null);

    public void FailStarted(
        Action? retry,
        Func<bool>? waitRetryUntilCondition,
        Action? onReturnHome,
        Func<bool>? waitReturnUntilCondition
    )
    {
        Enter(GameState.InFailMenu);
        OnFailStartedEvent.Raise();
        OnFailStartedWithArgs.Raise(
            new(retry, waitRetryUntilCondition, onReturnHome, waitReturnUntilCondition)
        );
        OnFailStarted.Raise();
        Say("Fail Started");
    }

    public void FailClosed()
    {
        Enter(GameState.InMainMenu);
        OnFailClosedEvent.Raise();
        OnFailClosed.Raise();
        Say("Fail Closed");
    }

    public void Revive()
    {
        Enter(GameState.InLevel);
        OnRevivedEvent.Raise();
        OnRevived.Raise();
        Say("Revive");
    }

    public void RetryPressed()
    {
        OnRetryEvent.Raise();
        OnRetry.Raise();
        Say("RetryPressed");
    }

    public void StartLoadingScreen()
    {
        OnLoadStarted.Raise();
        Say("Loading Started");
    }

    public void InvokeOnLoadScreenShown() => OnLoadScreenShown.Raise();

    public void InvokeOnLoadBegin() => OnLoadBegin.Raise();

    public void InvokeOnLoadComplete() => OnLoadComplete.Raise();

    public void InvokeOnScreenHidden() => OnScreenHidden.Raise();

    void AllPackagesInitialized()
    {
        IsAllPackagesInitialized = true;
        OnGlobalPackagesInitialized.Raise();
    }

    public void AllPackagesInitializationFailed(Exception error) =>
        OnGlobalPackagesInitializationFailedEvent.Raise(error);

    public void SetIsRemoteConfigInitialized(bool value)
    {
        IsRemoteConfigInitialized = value;
        Say($"Remote Config Initialized: {value}");
    }
}
