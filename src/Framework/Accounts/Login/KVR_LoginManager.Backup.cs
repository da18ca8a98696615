namespace quillmoor.loginmanager.runtime;

/// <summary>Sends a copy of the progress away whenever the player turns to something else.</summary>
public sealed partial class KVR_LoginManager
{
    const float SAVE_DEBOUNCE_SECONDS = 30;

    bool _isSaving;

    /// <summary>Real seconds since the game began.</summary>
    float _lastSaveTime;

    void SubscribeToAutoSaveEvents()
    {
        if (KVR_GameSettings.Instance.OrNull() is not { } hub)
        {
            Warn("KVR_GameSettings.Instance is null, cannot subscribe to auto-save events");
            return;
        }
        UnsubscribeFromAutoSaveEvents(); // the start-up may run again
        hub.OnApplicationFocusChanged += HandleApplicationFocusChanged;
        hub.OnLoadStarted += HandleLoadingScreenStarted;
        Say("Subscribed to auto-save events");
    }

    void UnsubscribeFromAutoSaveEvents()
    {
        if (KVR_GameSettings.Instance.OrNull() is not { } hub)
            return;
        hub.OnApplicationFocusChanged -= HandleApplicationFocusChanged;
        hub.OnLoadStarted -= HandleLoadingScreenStarted;
    }

    void HandleApplicationFocusChanged(bool hasFocus)
    {
        if (!hasFocus && Config is { autoCloudSave: true, SaveWhenApplicationFocusLost: true })
            AutoSaveToCloud("Application Focus Lost");
    }

    void HandleLoadingScreenStarted()
    {
        if (Config is { autoCloudSave: true, SaveOnLoadingScreen: true })
            AutoSaveToCloud("Loading Screen Started");
    }

    void AutoSaveToCloud(string reason)
    {
        if (!IsSignedIn)
        {
            Warn("Cannot auto-save: User not signed in");
            return;
        }
        // Guests have no copy: the server would refuse, at each look at another window.
        if (CurrentProvider == KVR_LoginConstants.PROVIDER_ANONYMOUS)
            return;
        if (_isSaving)
        {
            Warn("Auto-save skipped: Save already in progress");
            return;
        }
        float now = (float)World.Clock.UnscaledNow;
        if (now - _lastSaveTime < SAVE_DEBOUNCE_SECONDS)
        {
            Say(
                FormattableString.Invariant(
                    $"Auto-save skipped: Only {now - _lastSaveTime:F1}s since last save (minimum: {SAVE_DEBOUNCE_SECONDS}s)"
                )
            );
            return;
        }
        _isSaving = true;
        _lastSaveTime = now;
        Say($"Auto-save triggered: {reason}");
        var user = CurrentUserId;
        PlayerPrefsKVR.SaveDataForCloudUnasked(
            user,
            () => Say($"Auto-save started for user: {user}"),
            () =>
            {
                _isSaving = false;
                Say("Auto-save completed successfully");
            },
            error =>
            {
                _isSaving = false;
                if (error == OtherCopy.Reason)
                    Say($"Auto-save skipped: {error}");
                else
                    DebugKVR.LogError($"Auto-save failed: {error}", LOG_CATEGORY);
            }
        );
    }
}
