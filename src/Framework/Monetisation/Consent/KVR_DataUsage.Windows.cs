namespace Duskline.Framework;

/// <summary>The two windows: the question at the first start, and the same again from the settings.</summary>
public sealed partial class KVR_DataUsage
{
    int _isDefaultPopupOpen;

    /// <summary>
    /// Asks the player. Closing the window counts as an answer, too: whatever is stored by then.
    /// </summary>
    internal void ShowDefaultUI(Action? onDismissed)
    {
        var config = Config!;
        config.DebugLog("Opening Default Popup...");
        if (Interlocked.CompareExchange(ref _isDefaultPopupOpen, 1, 0) == 1)
        {
            config.DebugLog("Default Popup is already open. Skipping duplicate spawn.");
            return;
        }
        Spawn(
            config.DataUsageUIName,
            config.DataUsageUIPrefab,
            () => _isConsentUiDisplayed = true,
            Dismiss,
            Fail
        );

        void Dismiss()
        {
            DispatchPolicyAccepted(MayIdentify);
            onDismissed.Raise();
            config.DebugLog("Data Usage Popup Closed.");
            _isConsentUiDisplayed = false;
            Interlocked.Exchange(ref _isDefaultPopupOpen, 0);
        }

        // Nothing to read: the time-out lets the start go on.
        void Fail() => Interlocked.Exchange(ref _isDefaultPopupOpen, 0);
    }

    /// <summary>Shows what the player has agreed to.</summary>
    public static void ShowConfirmedUI()
    {
        if (Config is not { } config)
            return;
        config.DebugLog("Opening Confirmed Popup...");
        if (Instance.OrNull() is { } gate)
            gate.Spawn(
                config.DataUsageConfirmedUIName,
                config.DataUsageConfirmedUIPrefab,
                null,
                null,
                null,
                Here.Screens?.Page
            );
        else
            config.DebugLogError(
                "Add KVR_DataUsage to the scene: without it there is no place for its windows."
            );
    }

    void Spawn(
        string name,
        Template? template,
        Action? onSpawned,
        Action? onClosed,
        Action? onFailed,
        SceneObject? asker = null
    )
    {
        var config = Config!;
        if (Here.Screens is not { } windows)
        {
            config.DebugLogError("There is no KVR_UIManager to show the consent window.");
            onFailed.Raise();
        }
        else if (config.spawnUiWithAddressables)
            windows.SpawnPopup(
                new(name, uiSpawnTransform, uiSpawnPositionOffset, Asker: asker),
                actions: new(SetUp, onClosed),
                onFailed: onFailed
            );
        else if (template is not null)
            SetUp(
                windows
                    .SpawnPopupWithPrefab(
                        new(template.Root, uiSpawnTransform, uiSpawnPositionOffset),
                        onClosed: onClosed
                    )
                    .Object
            );
        else
        {
            config.DebugLogError($"The consent settings hold no template in place of '{name}'.");
            onFailed.Raise();
        }

        void SetUp(SceneObject window)
        {
            window.GetInChildren<KVR_DataUsageUI>(inactive: true)?.Initialize(config);
            window.LocalPosition = uiSpawnPositionOffset;
            window.LocalEuler = uiSpawnRotationOffset;
            onSpawned.Raise();
        }
    }

    /// <summary>Lets the player think again, in whichever form he was asked. Always true.</summary>
    public static bool OpenPrivacySettings()
    {
        var provider = Instance.OrNull()?.CurrentProvider;
        try
        {
            if (provider is not null)
            {
                Config?.DebugLog($"Opening privacy settings via provider: {provider.GetType().Name}");
                provider.ShowPrivacyOptions();
                return true;
            }
            Config?.DebugLogWarning(
                "No active consent provider found. Falling back to confirmed privacy UI."
            );
        }
        catch (Exception e)
        {
            Config?.DebugLogError(
                $"Failed to open provider privacy settings. Falling back to confirmed privacy UI. Error: {e.Message}"
            );
        }
        Config?.DebugLog("Opening fallback confirmed privacy UI.");
        ShowConfirmedUI();
        return true;
    }
}
