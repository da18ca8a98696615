using quillmoor.uimanager.runtime;

namespace Duskline.Framework;

/// <summary>The screen of a fight, and what follows a lost one.</summary>
public sealed partial class KVR_GameScreenManager
{
    const int VideoRevive = 2;
    const int PlainRevive = 3;

    public void HandleInGame() => SpawnInGame(null);

    /// <summary>Every start of a level brings one; whoever runs the level keeps the one he wants.</summary>
    public void SpawnInGame(Action<KVR_UIElement>? onSpawned)
    {
        if (!InGamePrefab.IsSet)
        {
            DebugKVR.LogWarning("In Game Prefab is not assigned!", Category);
            return;
        }
        int level = Hub?.globalLevelIndex ?? 0;
        Show(
            InGamePrefab,
            // Without a word list the label shows its key.
            [KVR_LocalizationManager.Instance.Alive() ? "UI_LevelNumber" : LevelText(level)],
            [LevelText(level)],
            [],
            screen =>
            {
                currentInGame = screen;
                UpdateInGameLevelText(Hub?.globalLevelIndex ?? level);
                onSpawned.Raise(screen);
                Say("In Game spawned and cached.");
            }
        );
    }

    public void HandleLevelCompleted()
    {
        if (currentInGame.Alive())
            currentInGame.ForceClose();
        currentInGame = null;
    }

    public void HandleGlobalLevelIndexChanged(int newLevel)
    {
        if (currentInGame.Alive() && currentInGame.Object.Active)
            UpdateInGameLevelText(newLevel);
    }

    public void UpdateInGameLevelText(int level)
    {
        if (currentInGame.OrNull()?.texts.FirstOrDefault().OrNull() is not { } label)
            return;
        var text = KVR_LocalizationManager.Instance.OrNull()?.GetLocalizedValueAndAddLocalizeComponent(
            "UI_LevelNumber",
            label,
            new Dictionary<string, string> { ["level"] = NumberText.Of(level) }
        );
        label.Text = string.IsNullOrEmpty(text) ? LevelText(level) : text;
    }

    /// <summary>From the midst of a level to the main menu.</summary>
    /// <param name="takeDown">Ends the level, behind the loading screen.</param>
    /// <param name="isReady">What the menu shows stands.</param>
    public void LeaveLevel(Action takeDown, Func<bool> isReady) => Run(LeaveInTurn(takeDown, isReady));

    /// <summary>
    /// While the level's own loading screen still slides away, a second one would be refused, and he would never
    /// get home.
    /// </summary>
    IEnumerator<Wait> LeaveInTurn(Action takeDown, Func<bool> isReady)
    {
        yield return Wait.Until(() => !isLoadingScreenActive);
        StartLoadingScreenForHub(() => ShowMainMenuAgain("Level"), isReady, takeDown);
    }

    // Defeat.

    public void HandleFailStarted() => HandleFailStarted(null);

    public void HandleFailStarted(KVR_GameSettings.FailStartArgs? args)
    {
        if (!ValidateDependencies())
            return;
        Say("FailStarted event received - spawning fail screen");
        args ??= new();
        SpawnFailScreen(() => TryAgain(args), () => GoHome(args));
    }

    public void SpawnFailScreen(Action? onRetry, Action? onReturnHome)
    {
        if (!ValidateDependencies())
            return;
        isScreenActionHandled = false;
        int level = Hub!.globalLevelIndex;
        Show(
            failScreenPrefab,
            ["UI_Defeat", "UI_TryAgain", "UI_LevelNumber"],
            ["Defeat", "Try Again!", LevelText(level)],
            [() => RetryClicked(onRetry), () => HomeClicked(onReturnHome), VideoReviveClicked, ReviveClicked],
            screen =>
            {
                currentFailScreen = screen;
                OfferRevive(screen);
                OnFailStarted.Raise(screen);
                CloseAtNextLoad(screen);
            },
            () =>
            {
                currentFailScreen = null;
                OnFailClosed.Raise();
            }
        );
        Say($"Fail screen spawned for Level {NumberText.Of(level)}");
    }

    /// <summary>A video where one can be had; a button that could only disappoint is not shown.</summary>
    static void OfferRevive(KVR_UIElement screen)
    {
        bool hasVideos = KVR_Ads.OffersVideos;
        screen.buttons.ElementAtOrDefault(VideoRevive).OrNull()?.Object.SetActive(hasVideos);
        screen.buttons.ElementAtOrDefault(PlainRevive).OrNull()?.Object.SetActive(!hasVideos);
    }

    // Two fingers may press two buttons at once: the first one counts.

    void RetryClicked(Action? onRetry)
    {
        if (isScreenActionHandled)
            return;
        Say("Retry button clicked");
        if (showAdOnFailRetry)
            OnRequestInterstitialAd.Raise(fail_retry_ad_tag);
        onRetry.Raise();
        Hub?.RetryPressed();
    }

    void TryAgain(KVR_GameSettings.FailStartArgs args)
    {
        BlockScreenActions();
        args.Retry.Raise();
        if (!ReplayFailLoadingTransition)
        {
            LeaveFailScreenForLevel();
            CloseFailScreen();
            return;
        }
        Later(
            replayFailLoadingDelay,
            () =>
            {
                StartLoadingScreenForHub(null, args.WaitRetryUntilCondition);
                LeaveFailScreenForLevel();
            }
        );
    }

    /// <summary>
    /// The hub takes a closed fail screen for the way to the menu, but the next fight has begun already.
    /// </summary>
    static void LeaveFailScreenForLevel()
    {
        Hub?.FailClosed();
        Hub?.MainMenuClosed();
    }

    void HomeClicked(Action? onReturnHome)
    {
        if (isScreenActionHandled)
            return;
        Say("Return Home button clicked");
        onReturnHome.Raise();
        Hub?.FailClosed();
    }

    void GoHome(KVR_GameSettings.FailStartArgs args)
    {
        BlockScreenActions();
        args.OnReturnHome.Raise();
        if (!HomeFailLoadingTransition)
        {
            Hub?.FailClosed();
            ShowMainMenuAgain("Fail");
            CloseFailScreen();
            return;
        }
        Later(
            homeFailLoadingDelay,
            () =>
            {
                StartLoadingScreenForHub(() => ShowMainMenuAgain("Fail"), args.WaitReturnUntilCondition);
                Hub?.FailClosed();
            }
        );
    }

    void CloseFailScreen()
    {
        if (currentFailScreen.Alive())
            currentFailScreen.ForceClose();
    }

    void Later(float seconds, Action action) => Tween.Call(seconds, action).RealTime().Link(this);

    // Revive.

    /// <summary>
    /// A reward that comes late must not bring a soldier back whose level is being built anew.
    /// </summary>
    bool CanRevive => currentFailScreen.OrNull() is { isClosing: false } && !isScreenActionHandled;

    static void VideoReviveClicked()
    {
        Say("Revive RV button clicked");
        OnRequestRewardedAd.Raise(fail_revive_ad_tag);
    }

    void ReviveClicked()
    {
        Say("Revive  button clicked");
        if (CanRevive)
            Revive();
    }

    /// <summary>He gets up where he fell.</summary>
    public void Revive()
    {
        if (!TryGetHub(out var hub))
            return;
        hub.Revive();
        Say("Revive() called");
        if (autoCloseFailScreenOnRevive && currentFailScreen.Alive())
            currentFailScreen.Close();
    }

    /// <summary>The player has watched a video to its end.</summary>
    public void RequesteddRvSuccessful(string tag)
    {
        Say($"Rewarded Ad Successful for tag: {tag}");
        if (tag == fail_revive_ad_tag && CanRevive)
            Revive();
    }
}
