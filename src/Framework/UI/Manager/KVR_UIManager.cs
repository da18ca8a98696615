using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>
/// Puts every window, notice, hint and reward on the screen, keeps them in order and takes them away again.
/// </summary>
[Order(-1)]
public sealed partial class KVR_UIManager : KVR_MonoInitializableBase
{
    const string Category = "UIManager";

    /// <summary>Where windows hang that name no parent.</summary>
    public SceneObject? defaultPopupParent;

    /// <summary>On which they are drawn.</summary>
    public Canvas? defaultPopupCanvas;
    public KVR_AudioPlay? defaultOpenSFX;
    public KVR_AudioPlay? defaultCloseSFX;

    /// <summary>The camera that looks at the fight; none = the main one.</summary>
    public Camera? _camera;

    [State]
    public bool isInitialized;

    /// <summary>None while the player isn't asked.</summary>
    [State]
    public KVR_RatePopupManager? ratePopupManager;

    bool tailStarted;

    public static KVR_UIManager? Instance { get; private set; }

    public override string Id => "UIManager";
    public override bool IsCritical => true;

    [LiveOrNull]
    public Camera? mainCamera => _camera.OrNull() ?? Camera.Main;

    [OnReset]
    static void Forget() => Instance = null;

    protected override void OnAwake()
    {
        if (this.IsSpare(Instance))
            return;
        Instance = this;
    }

    /// <summary>Whoever shows something first makes it ready; the start-up does the rest.</summary>
    public void Initialize()
    {
        if (isInitialized)
            return;
        isInitialized = true;
        PrepareSettings();
    }

    protected override Task InitializeStart(CancellationToken cancellation)
    {
        Initialize();
        if (!tailStarted)
        {
            tailStarted = true;
            if (poolTextBoxes)
                FillTextBoxPool();
            Here.When(this, () => KVR_GameSettings.Ready, FollowGame);
        }
        InitializeSuccess();
        return Task.CompletedTask;
    }

    void FollowGame(KVR_GameSettings hub)
    {
        KVR_RewardsScreenUIManager.RegisterInventoryListeners();
        if (hub.GameSettingsManager is not { enableRatePopup: true })
            return;
        ratePopupManager = Object.Add<KVR_RatePopupManager>();
        ratePopupManager.Initialize();
    }

    protected override void OnDestroy()
    {
        // A second manager that goes at once must not take the first one's work along.
        if (Instance != this)
            return;
        KVR_RewardsScreenUIManager.UnregisterInventoryListeners();
        KVR_RewardsScreenUIManager.ClearRewardState();
        SettingsMenuClosed();
        Instance = null;
    }

    public Vector3 WorldToViewportPoint(Vector3 position) => mainCamera?.WorldToViewport(position) ?? default;

    /// <summary>
    /// Ties a label to its term. Without a translation it stays as it is, and the default comes out.
    /// </summary>
    public static bool Localize(Text? tmp, LocalizationData localizationData, out string localizedString)
    {
        var source =
            localizationData.localizationSource.OrNull()
            ?? KVR_LocalizationManager.Instance.OrNull()?.LocalizationSource.OrNull();
        var key = localizationData.key ?? "";
        // Asked first: a source takes a missing term for a mistake, but a plain text with a default is none.
        var known = localizationData.defaultValue is null || !string.IsNullOrEmpty(Words.Find(key));
        localizedString =
            known && tmp.Alive() && source.Alive()
                ? source.GetLocalizedValueAndAddLocalizeComponent(key, tmp, localizationData.valueDict)
                : "";
        if (localizedString != "")
            return true;
        // Or what it said before would come back with the next change of language.
        if (!known && tmp.OrNull()?.Get<TextBinding>() is { } binding)
            binding.Term = "";
        localizedString = localizationData.defaultValue ?? key;
        return false;
    }
}
