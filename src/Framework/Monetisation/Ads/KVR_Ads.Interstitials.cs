namespace Duskline.Framework;

/// <summary>
/// Full-screen adverts at natural breaks: when one may come, and the window that explains the first one.
/// </summary>
public sealed partial class KVR_Ads
{
    const string FirstInterstitialKey = "KVR_Ads_ShowPopupBeforeFirstInters";

    /// <summary>Closed while a delay runs. One timer serves all of them.</summary>
    bool canShowIntersitial;
    KVR_Timer interstitialTimer = new();

    /// <summary>Holds the game while the first one is explained.</summary>
    IDisposable? explaining;

    void StartInitialInterstitialTimer()
    {
        interstitialTimer = new();
        int delay = isFirstSession ? Rules.fsAdDelay : Rules.initialAdDelay;
        if (delay <= 0)
        {
            canShowIntersitial = true;
            Rules.DebugLog("No initial delay, canShowIntersitial set to true immediately");
            StartTimerBasedInterstitialLoop();
            return;
        }
        CloseFor(delay, $"Initial timer completed after {delay}s, starting timer-based interstitial loop");
    }

    /// <summary>After an interstitial was asked for, whether the network had one or not.</summary>
    void StartTimerFromInterstitial()
    {
        int interval = isFirstSession ? Rules.fsAdInterval : Rules.adInterval;
        canShowIntersitial = interval <= 0;
        StartTimerBasedInterstitialLoop();
        if (interval > 0)
            interstitialTimer.StartTimer(interval, () => canShowIntersitial = true);
    }

    /// <summary>Never shortens a delay that is under way.</summary>
    void StartTimerFromRv()
    {
        int delay = Rules.postRvAdDelay;
        if (delay > 0 && (!interstitialTimer.isTimerRunning || interstitialTimer.remainingTime < delay))
            CloseFor(
                delay,
                $"Post-RV timer completed after {delay}s, restarting timer-based interstitial loop"
            );
        else
            Rules.DebugLog(
                "Post-RV delay condition not met or timer already running with sufficient remaining time"
            );
    }

    void CloseFor(int seconds, string loopMessage)
    {
        canShowIntersitial = false;
        bool countsDown = Rules.TimerBasedInters;
        interstitialTimer.StartTimer(
            seconds,
            () =>
            {
                canShowIntersitial = true;
                if (!countsDown)
                    return;
                Rules.DebugLog(loopMessage);
                StartTimerBasedInterstitialLoop();
            }
        );
    }

    public void ShowInterstitialAd(string? adTag)
    {
        if (!Rules.intersEnabled || !Rules.adsEnabled || interstitialTimer.isTimerRunning)
            return;
        if (!IsReady() || !canShowIntersitial)
            return;
        Rules.DebugLog(
            $"ShowInterstitialAd called with tag: {adTag}. "
                + $"TimerBasedInters: {Rules.TimerBasedInters}, canShowIntersitial: {canShowIntersitial}"
        );
        if (IsFirstInterstitial)
            ShowPopupBeforeFirstInters(adTag);
        else
            ShowInterstitialAdInternal(adTag);
    }

    void ShowInterstitialAdInternal(string? adTag)
    {
        if (Rules.TimerBasedInters)
        {
            Rules.DebugLog("TimerBasedInters is enabled - showing countdown popup first");
            ShowTimerBasedInterstitialPopup(adTag);
            return;
        }
        Rules.DebugLog("TimerBasedInters is disabled - showing ad immediately");
        StartTimerFromInterstitial();
        Ad_provider?.ShowInterstitialAd(adTag);
    }

    bool IsFirstInterstitial =>
        Rules.ShowPopupBeforeFirstInters && !PlayerPrefsKVR.HasKey(FirstInterstitialKey);

    /// <summary>
    /// The game waits while the player reads; the advert follows however the window closes.
    /// </summary>
    void ShowPopupBeforeFirstInters(string? adTag)
    {
        if (explaining is not null || Here.Screens is not { } windows)
            return;
        // Before it opens, so that the window moves in real time.
        var pause = explaining = Clock.Hold("first advert");
        List<string> words = ["ADS_Inters", "ADS_IntersDesc"];
        KVR_UIElement? popup = null;
        windows.SpawnPopup(
            new(Rules.IntersFirstPopupName),
            new(words, Buttons: [ShowIntersAd]),
            new(null, Closed),
            spawned =>
            {
                popup = spawned;
                Rules.DebugLog("First interstitial popup spawned successfully");
                Run(GoOnWithout(spawned, pause));
            },
            new(defaultValues: words),
            () =>
            {
                Rules.DebugLogError("Failed to get KVR_UIElement component from first interstitial popup");
                GoOn(pause);
            }
        );

        void ShowIntersAd()
        {
            Rules.DebugLog(
                "User clicked button in first interstitial popup - marking as shown and displaying ad"
            );
            PlayerPrefsKVR.SetInt(FirstInterstitialKey, 1);
            popup.OrNull()?.ForceClose();
        }

        void Closed()
        {
            Rules.DebugLog("First interstitial popup closed - resuming game and showing ad");
            GoOn(pause);
            ShowInterstitialAdInternal(adTag);
        }
    }

    /// <summary>A window that is taken away without being closed must not leave the game standing.</summary>
    IEnumerator<Wait> GoOnWithout(KVR_UIElement popup, IDisposable pause)
    {
        yield return Wait.Until(() => !popup.Alive());
        GoOn(pause);
    }

    void GoOn(IDisposable pause)
    {
        pause.Dispose();
        if (explaining == pause)
            explaining = null;
    }
}
