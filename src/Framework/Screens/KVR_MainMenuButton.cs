using quillmoor.uimanager.runtime;

namespace Duskline.Framework;

/// <summary>
/// A tab of the main menu. Opens its window while the tab that was open closes its own; waits locked until
/// the player has come far enough.
/// </summary>
public sealed partial class KVR_MainMenuButton : Component
{
    const string Category = "GameTools";
    const float TweenTime = 0.3f;
    const float NoticeTime = 2;

    public delegate void MainMenuButtonClicked(KVR_MainMenuButton mainMenuButton, string menuName);

    public static event MainMenuButtonClicked? OnMainMenuButtonClicked;

    /// <summary>Others know the tab by it, and its label is this term.</summary>
    public string _buttonName = "";

    /// <summary>Button 0, text 0, image 0; objects: the body that rises, the notification dot.</summary>
    public KVR_UIElement? uiElement;
    public AssetRef<Template> SpawnThisPrefab;
    public SceneObject? spawnLocation;

    /// <summary>The window is made early and only hidden when another tab opens.</summary>
    public bool CacheSpawnedInAwake;

    /// <summary>Follows the player's level by itself.</summary>
    public bool AutoInitialize;

    /// <summary>A window that was made early stays open for so long.</summary>
    public float closeDelay;
    public float lockScale = 1;
    public Sprite? lockIcon;
    public Color lockTextColor = new(0.5f, 0.5f, 0.5f);
    public Color lockIconColor = new(0.5f, 0.5f, 0.5f);
    public float unlockScale = 1;
    public Sprite? DefaultIcon;
    public Color DefaultTextColor = new(1, 1, 1);
    public Color DefaultIconColor = new(1, 1, 1);
    public bool iconSetNativeSize = true;
    public float ClickIconAnimScale = 1.2f;
    public float ClickIconMoveY;

    /// <summary>The level that opens it.</summary>
    public int unlockLevel;
    public bool unlockButtonAnimShow = true;
    public bool comingSoon;
    public bool IAmDefaultButton;
    [State] public bool isLocked;

    /// <summary>How far the body of the open tab rises.</summary>
    public float YOffsetAnimDistance = 50;
    public bool Haptic;
    public bool DisableAnimations;
    public bool DestroyWhenClose;
    public KVR_AudioEvent? ButtonClickAudioEvent;
    [State] public KVR_UIElement? _SpawnedWindow;
    [State] public int _CurrentLevel;
    [State] public float cacheYPosIcon;
    public SceneEvent UnlockedEvent = new();
    public SceneEvent MenuOpenedEvent = new();
    public SceneEvent MenuClosedEvent = new();

    /// <summary>Nobody has asked yet whether it is locked.</summary>
    [State] public bool doOnce = true;
    [State] public bool isOpened;

    /// <summary>The default tab has opened by itself; from now on it can be heard.</summary>
    [State] public bool SkipFirstClick;
    [State] public bool isSpawning;

    [LiveOrNull]
    static KVR_GameSettings? Hub => Here.Hub;

    [LiveOrNull]
    Button? TapTarget => uiElement.OrNull()?.buttons.FirstOrDefault().OrNull();

    [LiveOrNull]
    Text? Label => uiElement.OrNull()?.texts.FirstOrDefault().OrNull();

    [LiveOrNull]
    Image? Icon => uiElement.OrNull()?.images.FirstOrDefault().OrNull();

    [LiveOrNull]
    SceneObject? Body => uiElement.OrNull()?.gameObjects.ElementAtOrDefault(0).OrNull();

    [LiveOrNull]
    SceneObject? Dot => uiElement.OrNull()?.gameObjects.ElementAtOrDefault(1).OrNull();

    static bool AreServicesReady =>
        Here.Screens is { IsInitializationCompleted: true }
        && Hub is { IsInitializationCompleted: true };

    [OnReset]
    static void Forget() => OnMainMenuButtonClicked = null;

    protected override void Awake() => Run(SpawnEarly());

    protected override void OnEnable()
    {
        // Whoever hid the window may have shown only the menu again.
        if (isOpened && _SpawnedWindow.Alive())
            _SpawnedWindow.Object.SetActive(true);
        if (!AutoInitialize)
            return;
        Here.When(this, () => KVR_GameSettings.Ready, FollowHub);
        if (Hub is not null)
            OnInitialized();
    }

    protected override void Start() => Run(Begin());

    protected override void OnDisable()
    {
        if (!AutoInitialize || Hub is not { } hub)
            return;
        hub.OnGetGlobalLevelIndex -= OnInitialized;
        hub.OnChangedGlobalLevelIndex -= OnInitialized;
        hub.OnInitializedCompleted -= OnInitialized;
        hub.OnGameStateChanged -= OnInitialized;
    }

    protected override void OnDestroy() => OnMainMenuButtonClicked -= CheckButton;

    IEnumerator<Wait> SpawnEarly()
    {
        yield return Wait.Until(static () => AreServicesReady);
        if (CacheSpawnedInAwake && SpawnThisPrefab.IsSet)
            SpawnUi(SpawnThisPrefab, spawnInWake: true);
    }

    void FollowHub(KVR_GameSettings hub)
    {
        hub.OnGetGlobalLevelIndex += OnInitialized;
        hub.OnChangedGlobalLevelIndex += OnInitialized;
        hub.OnInitializedCompleted += OnInitialized;
        hub.OnGameStateChanged += OnInitialized;
    }

    IEnumerator<Wait> Begin()
    {
        yield return Wait.Until(static () => AreServicesReady);
        if (CacheSpawnedInAwake && SpawnThisPrefab.IsSet)
            yield return Wait.Until(() => _SpawnedWindow.Alive());
        OnMainMenuButtonClicked += CheckButton;
        cacheYPosIcon = Icon?.Object.LocalPosition.Y ?? 0;
        if (IAmDefaultButton)
            ButtonClicked();
        if (AutoInitialize)
            OnInitialized(Hub!.globalLevelIndex);
    }

    // Locked or not.

    /// <summary>
    /// The player has come far enough, and still it is locked: no number of levels to tell him.
    /// </summary>
    bool NoLevelOpensIt => comingSoon && unlockLevel <= _CurrentLevel;

    public void AssignValues(int newUnlockLevel, bool forceLock) =>
        (unlockLevel, comingSoon) = (newUnlockLevel, forceLock);

    public void OnInitialized() => OnInitialized(Hub?.globalLevelIndex ?? 0);

    public void OnInitialized(GameState state) => OnInitialized();

    public void OnInitialized(int LevelNumber)
    {
        _CurrentLevel = LevelNumber;
        if (TapTarget is { } button)
        {
            button.OnClick.Remove(ButtonClicked);
            button.OnClick.Add(ButtonClicked);
        }
        if (comingSoon || _CurrentLevel < unlockLevel)
        {
            (isLocked, doOnce) = (true, false);
            Dress(lockIcon, lockIconColor, lockTextColor, lockScale, nativeSize: true);
            if (NoLevelOpensIt)
                Localize("ComingSoon");
            else
                Localize("MM_locked", LockValues);
        }
        else
        {
            if (isLocked && !doOnce)
            {
                isLocked = false;
                UnlockedEvent.Raise();
                NotificationPipControl(true);
            }
            if (unlockLevel >= 1 && unlockButtonAnimShow)
                ShowUnlock();
            (isLocked, doOnce) = (false, false);
            Dress(DefaultIcon, DefaultIconColor, DefaultTextColor, unlockScale, iconSetNativeSize);
            Localize(_buttonName);
        }
        CheckLockedAndShowLockedText(isLocked);
    }

    public void CheckLockedAndShowLockedText(bool Islocked)
    {
        if (!Islocked || NoLevelOpensIt)
            return;
        Label?.Color = lockTextColor;
        Localize("locked", LockValues);
    }

    void Dress(Sprite? sprite, Color iconColor, Color textColor, float scale, bool nativeSize)
    {
        Label?.Color = textColor;
        if (Icon is not { } icon)
            return;
        (icon.Sprite, icon.Color) = (sprite, iconColor);
        if (nativeSize)
            icon.SetNativeSize();
        // The open tab's icon stays as large as opening has made it.
        if (!isOpened)
            icon.Object.LocalScale = new(scale);
    }

    void Localize(string term, Dictionary<string, string>? values = null)
    {
        if (Label is not { } label)
            return;
        if (KVR_LocalizationManager.Instance.OrNull()?.LocalizationSource.OrNull() is not { } words)
        {
            DebugKVR.LogError(
                "Localization Manager is not initialized. Please ensure KVR_LocalizationManager is set up correctly.",
                Category
            );
            return;
        }
        words.GetLocalizedValueAndAddLocalize(term, label, values);
    }

    Dictionary<string, string> LockValues =>
        LockWords.Of(_buttonName, unlockLevel, unlockLevel - _CurrentLevel);

    void ShowUnlock()
    {
        if (Here.Screens is { IsInitializationCompleted: true } manager)
            manager.Unlock(_buttonName, DefaultIcon, (Icon?.Object).OrNull() ?? Object);
        else
            Here.When(
                World.Host,
                () => Here.Screens is { IsInitializationCompleted: true } ready ? ready : null,
                UnlockLate
            );
    }

    void UnlockLate(KVR_UIManager manager)
    {
        if (this.Alive() && !isLocked)
            manager.Unlock(_buttonName, DefaultIcon, (Icon?.Object).OrNull() ?? Object);
    }

    public void NotificationPipControl(bool activate) => Dot?.SetActive(activate && !isLocked);
}
