namespace Duskline.Framework;

/// <summary>The screen after a won level: go on, or play it again.</summary>
public sealed partial class KVR_GameScreenManager
{
    public void HandleWinStarted()
    {
        if (!ValidateDependencies())
            return;
        Say("WinStarted event received - spawning win screen");
        isScreenActionHandled = false;
        SpawnWinScreen(Continue, CloseWinScreenReplayLogic);

        void Continue()
        {
            Say("[KVR_GameScreenManager] Continue button clicked.");
            CloseWinScreenContinueLogic();
        }
    }

    public void SpawnWinScreen(Action? onContinue, Action? onReplay)
    {
        if (!ValidateDependencies())
            return;
        int level = Hub!.globalLevelIndex;
        Show(
            winScreenPrefab,
            ["UI_Victory", "UI_LevelComplete", "UI_LevelNumber"],
            ["Victory!", "Level Complete!", LevelText(level)],
            [
                () => LeaveWinScreen("Continue", showAdOnWinContinue, win_continue_ad_tag, onContinue),
                null,
                () => LeaveWinScreen("Replay", showAdOnWinReplay, win_replay_ad_tag, onReplay),
            ],
            screen =>
            {
                currentWinScreen = screen;
                OnWinScreenSpawned.Raise(screen);
                CloseAtNextLoad(screen);
            },
            () =>
            {
                currentWinScreen = null;
                OnWinScreenClosed.Raise();
            }
        );
        Say($"Win screen spawned for completed Level {NumberText.Of(level)}");
        if (showAdOnWinScreenAuto)
            Run(ShowWinScreenAutoAd());
    }

    /// <summary>Comes whether or not the player has gone on meanwhile.</summary>
    public IEnumerator<Wait> ShowWinScreenAutoAd()
    {
        yield return Wait.Seconds(winScreenAdDelay);
        OnRequestInterstitialAd.Raise(win_screen_auto_ad_tag);
    }

    void LeaveWinScreen(string button, bool withAdvert, string tag, Action? step)
    {
        if (isScreenActionHandled)
            return;
        BlockScreenActions();
        Say($"{button} button clicked");
        if (withAdvert)
            OnRequestInterstitialAd.Raise(tag);
        step.Raise();
    }

    public void CloseWinScreenContinueLogic()
    {
        if (WinLoadingTransition)
        {
            Later(
                winLoadingDelay,
                () =>
                {
                    StartLoadingScreenForHub(() => ShowMainMenuAgain("Win"));
                    NextLevel();
                }
            );
            return;
        }
        NextLevel();
        ShowMainMenuAgain("Win");
        CloseWinScreen();
    }

    static void NextLevel()
    {
        Hub?.IncreaseLevelIndex();
        Hub?.WinClosed();
    }

    public void CloseWinScreenReplayLogic()
    {
        if (ReplayLoadingTransition)
        {
            Later(
                replayLoadingDelay,
                () =>
                {
                    StartLoadingScreenForHub();
                    Hub?.WinClosed();
                }
            );
            return;
        }
        Hub?.WinClosed();
        CloseWinScreen();
    }

    void CloseWinScreen()
    {
        if (currentWinScreen.Alive())
            currentWinScreen.ForceClose();
    }
}
