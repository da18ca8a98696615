namespace Duskline.Framework;

/// <summary>
/// Rewarded videos: the question before, tickets in their place, and what follows each outcome.
/// </summary>
public sealed partial class KVR_Ads
{
    const string FirstVideoKey = "KVR_Ads_ShowPopupBeforeFirstRV",
        SinceQuestionKey = "KVR_Ads_RvPopupCounter";

    public void ShowRewardedAd(string? adTag) => ShowRewardedAd(adTag, null, null);

    /// <param name="adTag">The place that asks.</param>
    /// <param name="onSuccess">Called once, when the reward is earned: perhaps inside this call.</param>
    /// <param name="onFail">
    /// Called once when no video can be shown. Neither is called when the player closes the video early.
    /// </param>
    public void ShowRewardedAd(string? adTag, Action? onSuccess, Action? onFail)
    {
        Rules.DebugLog(
            $"ShowRewardedAd: {adTag}, rewarded {Rules.rvEnabled}, ads {Rules.adsEnabled}, "
                + $"initialized {isInitialized}, interval {Rules.RVIntervalPopup}, "
                + $"counter {GetRewardedAdsSinceLastPopup()}, asked before {PlayerPrefsKVR.HasKey(FirstVideoKey)}"
        );
        if (!IsReady() || !Rules.rvEnabled || !Rules.adsEnabled)
        {
            onFail.Raise();
            return;
        }
        if (ShouldShowPopupBeforeFirstRv())
        {
            Rules.DebugLog("Showing RV popup before ad due to interval/first-time gate.");
            ShowPopupBeforeFirstRv(adTag, onSuccess, onFail);
        }
        else if (TryConsumeTicket(adTag, onSuccess)) { }
        else if (rvAvailable)
        {
            IncrementRewardedPopupCounter();
            StartTimerFromRv();
            Ad_provider!.ShowRewardedAd(
                adTag,
                tag => RewardedSuccess(tag, onSuccess),
                _ => RewardedFailed(onFail)
            );
        }
        else
        {
            Rules.DebugLog("RV not available; skipping popup logic and handling fallback path.");
            if (Rules.showInterstitialsIfNoRvAvailable)
                ShowIntersInsteadRv(adTag, onSuccess, onFail);
            else
                onFail.Raise();
        }
    }

    void RewardedSuccess(string? adTag, Action? onSuccess)
    {
        onSuccess.Raise();
        RvSuccesfulEvent.Raise();
        IncrementAnalyticsStats();
        CheckAdEvents();
        IncrementDailyAdsCount();
        Hub?.SendRewardedVideoRewardReceivedEvent(ProviderName, adTag ?? "");
        Rules.DebugLog($"Rewarded video completed successfully for tag: {adTag}");
    }

    void RewardedFailed(Action? onFail)
    {
        onFail.Raise();
        RvFailEvent.Raise();
        Tell("Reward Video Failed");
    }

    void Tell(string words) =>
        Here.Screens?.SpawnDefaultTextbox(words, informationDisplayTime);

    void RewardedClosed(string? adTag) => OnRvClosedEvent.Raise();

    void ShowIntersInsteadRv(string? adTag, Action? onSuccess, Action? onFail)
    {
        StartTimerFromRv();
        if (Ad_provider is IExtendedAdsProvider extended)
        {
            extended.ShowInterstitialAd(adTag, _ => onSuccess.Raise(), _ => onFail.Raise());
            return;
        }
        Rules.DebugLogError("Interstitial as RV is not supported by the current provider.");
        onFail.Raise();
    }

    // The question before a video.

    int GetRewardedAdsSinceLastPopup() => PlayerPrefsKVR.GetInt(SinceQuestionKey, 0);

    void IncrementRewardedPopupCounter()
    {
        int count = GetRewardedAdsSinceLastPopup() + 1;
        PlayerPrefsKVR.SetInt(SinceQuestionKey, count);
        Rules.DebugLog($"IncrementRewardedPopupCounter -> {count}");
    }

    bool ShouldShowPopupBeforeFirstRv()
    {
        if (!Rules.ShowPopB4FirstRV)
            return false;
        if (HasTicketAvailable())
        {
            Rules.DebugLog("ShouldShowPopupBeforeFirstRv -> false (ticket available).");
            return false;
        }
        if (!PlayerPrefsKVR.HasKey(FirstVideoKey))
        {
            Rules.DebugLog("ShouldShowPopupBeforeFirstRv -> true (first-time popup).");
            return true;
        }
        int interval = Rules.RVIntervalPopup;
        if (interval <= 0)
            return false;
        int count = GetRewardedAdsSinceLastPopup();
        Rules.DebugLog(
            $"ShouldShowPopupBeforeFirstRv -> {count >= interval} (counter: {count}, interval: {interval})."
        );
        return count >= interval;
    }

    void ShowPopupBeforeFirstRv(string? adTag, Action? onSuccess, Action? onFail)
    {
        if (Here.Screens is not { } windows)
        {
            onFail.Raise();
            return;
        }
        KVR_UIElement? popup = null;
        bool isAnswered = false;
        List<string> words = ["ADS_Thanks", "ADS_ThanksDesc"];
        windows.SpawnPopup(
            // Who has closed what offered the video doesn't want it any more.
            new(Rules.PopupName, Asker: windows.TopWindow ?? windows.Page),
            new(words, Rules.Sprite is { } picture ? [picture] : null, [CancelRewarded, PlayRewarded]),
            new(null, Closed),
            spawned =>
            {
                popup = spawned;
                if (Rules.Sprite is null)
                    spawned.images.FirstOrDefault().OrNull()?.Object.SetActive(false);
            },
            new(defaultValues: words),
            onFail
        );

        // The second of two quick presses finds the window closing.
        bool Answer()
        {
            bool isFirst = !isAnswered;
            isAnswered = true;
            popup.OrNull()?.ForceClose();
            return isFirst;
        }

        void CancelRewarded()
        {
            Rules.DebugLog("RV popup Cancel clicked. Closing popup without playing.");
            if (Answer())
                onFail.Raise();
        }

        void PlayRewarded()
        {
            Rules.DebugLog("RV popup Play clicked. Marking first key and resetting counter.");
            if (!Answer())
                return;
            PlayerPrefsKVR.SetInt(FirstVideoKey, 1);
            PlayerPrefsKVR.SetInt(SinceQuestionKey, 0);
            ShowRewardedAd(adTag, onSuccess, onFail);
        }

        void Closed()
        {
            if (!isAnswered)
                OnRvClosedEvent.Raise();
        }
    }

    // The game's own screens.

    public void HandleGameScreenAdRequest(string adTag) => ShowInterstitialAd(adTag);

    public void HandleGameScreenRVAdRequest(string adTag)
    {
        // Its button has no word for "nothing there", and a press must not go unanswered.
        bool hadVideo = rvAvailable;
        ShowRewardedAd(
            adTag,
            () => KVR_GameScreenManager.Instance.OrNull()?.RequesteddRvSuccessful(adTag),
            () =>
            {
                if (!hadVideo && informUserIfNoRv)
                    Tell(NoRvLocalizationInfo);
            }
        );
    }

    /// <summary>A short notice.</summary>
    internal void Tell(LocalizationInfo words) =>
        Here.Screens?.SpawnDefaultTextbox(words, informationDisplayTime);
}
