using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>Asks now and then whether the player likes the game, until he has said so in the store.</summary>
public sealed class KVR_RatePopupManager : Component
{
    const string Category = "RatePopup";
    const string CompletedKey = "KVR_RatePopup_Completed";
    const string LastShownKey = "KVR_RatePopup_LastShownLevel";
    const int NoLevel = -1;
    const int NoStar = -1;
    const int Stars = 5;
    const int RateButton = 5;

    /// <summary>0 to 4, or −1 as long as he hasn't tapped one.</summary>
    [State] public int selectedRateStarIndex = NoStar;

    [State] public bool isInitialized;

    static KVR_GameSettingsManager? Settings => Here.Hub?.GameSettingsManager;

    public void Initialize()
    {
        if (isInitialized)
            return;
        if (KVR_GameSettings.Instance.OrNull() is not { } hub)
        {
            DebugKVR.LogError(
                "KVR_GameSettings.Instance is null, cannot initialize Rate Popup Manager",
                Category
            );
            return;
        }
        hub.OnMainMenuStarted += MainMenuStarted;
        hub.OnWinStarted += WinStarted;
        hub.OnChangedGlobalLevelIndex += LevelChanged;
        isInitialized = true;
        CheckAtHome();
        DebugKVR.Log("Rate Popup Manager initialized", Category);
    }

    protected override void OnDestroy()
    {
        if (KVR_GameSettings.Instance.OrNull() is not { } hub)
            return;
        hub.OnMainMenuStarted -= MainMenuStarted;
        hub.OnWinStarted -= WinStarted;
        hub.OnChangedGlobalLevelIndex -= LevelChanged;
    }

    void MainMenuStarted()
    {
        if (Settings is { showInMainMenu: true })
            CheckAtHome();
    }

    void WinStarted()
    {
        if (Settings is { showInWin: true })
            CheckAndShowRatePopup();
    }

    void LevelChanged(int level)
    {
        if (Settings is { showInGlobalLevelChanged: true })
            CheckAndShowRatePopup();
    }

    /// <summary>
    /// Not only the window waits for its turn: the check notes that this level has had it, and PLAY may come
    /// first.
    /// </summary>
    void CheckAtHome() => Here.Screens?.ShowAtHome(HomeWindow.Rating, CheckAndShowRatePopup);

    void CheckAndShowRatePopup()
    {
        Log.Info("Rate Test");
        if (Settings is not { enableRatePopup: true } settings || PlayerPrefsKVR.GetInt(CompletedKey, 0) == 1)
            return;
        int level = Here.Hub!.globalLevelIndex;
        int since = level - settings.ratePopupInitialLevel;
        bool isDue =
            since == 0
            || (since > 0 && settings.ratePopupRepeatInterval is var every and not 0 && since % every == 0);
        if (!isDue || level == PlayerPrefsKVR.GetInt(LastShownKey, NoLevel))
            return;
        PlayerPrefsKVR.SetInt(LastShownKey, level);
        SpawnRatePopup();
    }

    void SpawnRatePopup()
    {
        selectedRateStarIndex = NoStar;
        Here.Screens?.SpawnPopup(
            new(Here.Hub!.ratePopupPrefab.Key, Asker: Here.Screens.Page),
            onUISpawned: Fill,
            // He has gone into a fight meanwhile, and may be asked when he is back.
            onFailed: () => PlayerPrefsKVR.SetInt(LastShownKey, NoLevel)
        );
        DebugKVR.Log("Rate popup spawned", Category);
    }

    void Fill(KVR_UIElement popup)
    {
        Paint(popup);
        for (var star = 0; star < Stars; star++)
        {
            var tapped = star;
            popup.OnlyClick(star, () => OnRateStarClicked(tapped, popup));
        }
        popup.OnlyClick(RateButton, () => OnRateButtonClicked(popup));
    }

    void OnRateStarClicked(int star, KVR_UIElement popup)
    {
        selectedRateStarIndex = star;
        Paint(popup);
        DebugKVR.Log($"Star {NumberText.Of(star + 1)} selected", Category);
    }

    /// <summary>All stars up to the tapped one shine.</summary>
    void Paint(KVR_UIElement popup)
    {
        for (var star = 0; star < Stars; star++)
            popup
                .ButtonAt(star)
                ?.Get<KVR_UIColorTemplateBinder>()
                ?.SetColorSlot(star <= selectedRateStarIndex ? "Select" : "UnSelect");
    }

    void OnRateButtonClicked(KVR_UIElement popup)
    {
        OpenStoreForRating();
        PlayerPrefsKVR.SetInt(CompletedKey, 1);
        popup.Close();
    }

    static void OpenStoreForRating()
    {
        if (Settings?.androidStoreUrl is not { Length: > 0 } link)
        {
            DebugKVR.LogWarning("Store URL is empty, cannot open store", Category);
            return;
        }
        Device.OpenLink(link);
        DebugKVR.Log("Opening store: " + link, Category);
    }
}
