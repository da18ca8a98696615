using System.Globalization;

namespace Duskline.Framework;

/// <summary>How many adverts this player has seen: today, in this session, ever.</summary>
public sealed partial class KVR_Ads
{
    const string RewardedCountKey = "KVR_Ads_RewardedAdsCount",
        InterstitialCountKey = "KVR_Ads_InterstitialAdsCount",
        DailyCountKey = "KVR_DailyReward_Count";

    /// <summary>The day that the count is about.</summary>
    internal const string LastDayKey = "KVR_DailyReward_LastDay";

    /// <summary>Rewarded videos and tickets of this install.</summary>
    public int _auditRewardedAdsCount { get; private set; }
    public int _auditInterstitialAdsCount { get; private set; }

    int _adsWatchedSession;

    /// <summary>Rewarded videos seen today. The day is that of the last start.</summary>
    public int DailyAdsWatchedCount { get; private set; }
    public event Action<int>? OnDailyAdsCountChanged;
    public event Action? OnDailyAdsReset;

    public int GetRewardedAdsCount() => _auditRewardedAdsCount;

    public int GetInterstitialAdsCount() => _auditInterstitialAdsCount;

    void LoadCounts()
    {
        _auditRewardedAdsCount = PlayerPrefsKVR.GetInt(RewardedCountKey, 0);
        _auditInterstitialAdsCount = PlayerPrefsKVR.GetInt(InterstitialCountKey, 0);
        _adsWatchedSession = 0;
        DailyAdsWatchedCount = PlayerPrefsKVR.GetInt(DailyCountKey, 0);
        CheckDailyAdsReset();
    }

    void CheckDailyAdsReset()
    {
        var today = Clock.GetLocalNow().ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
        if (PlayerPrefsKVR.GetString(LastDayKey, "") == today)
            return;
        ResetDailyAdsProgress();
        PlayerPrefsKVR.SetString(LastDayKey, today);
    }

    public void ResetDailyAdsProgress()
    {
        SetDailyCount(0);
        OnDailyAdsReset.Raise();
        Rules.DebugLog("Daily ads progress reset");
    }

    void IncrementDailyAdsCount() => SetDailyCount(DailyAdsWatchedCount + 1);

    void SetDailyCount(int count)
    {
        DailyAdsWatchedCount = count;
        PlayerPrefsKVR.SetInt(DailyCountKey, count);
        OnDailyAdsCountChanged.Raise(count);
    }

    void IncrementAnalyticsStats()
    {
        PlayerPrefsKVR.SetInt(RewardedCountKey, ++_auditRewardedAdsCount);
        _adsWatchedSession++;
    }

    void IncrementInterstitialAnalyticsStats() =>
        PlayerPrefsKVR.SetInt(InterstitialCountKey, ++_auditInterstitialAdsCount);

    void OnGlobalLevelChanged(int level) => CheckAdEvents();

    /// <summary>Milestones, each reported once in the life of an install.</summary>
    void CheckAdEvents()
    {
        if (Hub is not { Config.trackGenericEvents: true } hub)
            return;
        int level = Here.Hub?.globalLevelIndex ?? 1;
        int days = hub.Retention();
        if (level >= 5 && _auditRewardedAdsCount >= 5)
            hub.SendUniqueEvent(KVR_Analytics.EVT_L5_REW_5);
        if (days >= 3 && _auditRewardedAdsCount >= 5)
            hub.SendUniqueEvent(KVR_Analytics.EVT_RET_3D_REW_5);
        if (level >= 8 && hub.SeasonCount() == 1 && _adsWatchedSession >= 2)
            hub.SendUniqueEvent(KVR_Analytics.EVT_L8_SESS1_2_ADS);
        if (days == 7 && _auditRewardedAdsCount >= 10)
            hub.SendUniqueEvent(KVR_Analytics.EVT_RET_7D_REW_10);
    }
}
