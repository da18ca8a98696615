using Duskline.Framework;

namespace quillmoor.bridge;

/// <summary>Settings of the game-state hub, the internet check and the rate popup.</summary>
public sealed class KVR_GameSettingsManager : KVR_Config
{
    [Authored] bool editorMode;
    public bool IsInternetRequired;

    /// <summary>Seconds of play between two checks.</summary>
    public float internetCheckInterval = 20;

    /// <summary>Any public page that always answers.</summary>
    public string internetCheckAddress = "https://example.com/";
    public AssetRef<Template> AR_NoInternetPrefab;

    /// <summary>Hold the game's announcements back until remote values are in.</summary>
    public bool IsRequiredForRemoteConfig;
    public bool InitializeAddressableInStart = true;

    public bool enableRatePopup;
    public int ratePopupInitialLevel = 7;

    /// <summary>Levels between two popups: 0 = only the first time, -1 = at every level.</summary>
    public int ratePopupRepeatInterval = 7;
    public string androidStoreUrl = "https://store.example/apps/details?id={package}";
    public string iosStoreUrl = "https://apps.example/app/idYOURAPPID";
    public bool showInMainMenu = true;
    public bool showInWin;
    public bool showInGlobalLevelChanged;

    /// <summary>Seconds until an idle screen may go dark; -1 = never.</summary>
    public int SleepTimeout = -1;
    public bool MultiTouchEnabled = true;

    /// <summary>Never true in the game.</summary>
    public bool EditorMode
    {
        get => App.InTool && editorMode;
        set => editorMode = value;
    }

    [LoadHook(When.CodeLoaded)]
    static void ApplyRuntimeMobileSettings()
    {
        if (Instance<KVR_GameSettingsManager>() is not { } settings)
            return;
        App.SleepTimeout = settings.SleepTimeout;
        App.MultiTouch = settings.MultiTouchEnabled;
        DebugKVR.Log(
            $"Applied Runtime Settings: Sleep={settings.SleepTimeout}, MultiTouch={settings.MultiTouchEnabled}",
            "GameSettings"
        );
    }
}
