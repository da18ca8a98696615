using System.Globalization;
using quillmoor.dailyquest.runtime.helpers;

namespace quillmoor.dailyquest.runtime;

/// <summary>How one day of quests follows the other.</summary>
public sealed partial class DailyQuestManager
{
    /// <summary>
    /// An end further away than so many periods was written by a clock that ran ahead. Waiting for it would
    /// lock the player out.
    /// </summary>
    const int FurthestPeriods = 2;

    DateTime endTime;

    /// <summary>Tells days apart even when the clock, and with it the end of one, is moved.</summary>
    int daysBegun;
    float timerDuration;
    int shownSecond = -1;
    bool DailyQuestActive;

    static DateTime UtcNow => World.Clock.GetUtcNow().UtcDateTime;

    void NormalizeQuestDayIndex()
    {
        var day = QuestDay;
        var last = Math.Max(0, (_questDataObject?._typeDailyQuests.Count ?? 0) - 1);
        if (day >= 0 && day <= last)
            return;
        QuestDay = Math.Clamp(day, 0, last);
        Warn($"QuestDay out of range. Adjusted from {day} to {QuestDay}");
    }

    /// <summary>The present day has ended once already while the game was closed.</summary>
    string MissedKey => QuestGenericName + ":Missed";

    /// <summary>
    /// Goes on with a period that still runs. One that ended while the game was closed leaves the player his
    /// unfinished day, but only once: an order that he can't fulfil would hold it for ever. When he had claimed
    /// everything the next begins.
    /// </summary>
    public void AwakeCheck()
    {
        timerDuration = Math.Max(60, hours * 3600 + minutes * 60);
        var isKnown = TryReadEnd(out endTime);
        if (isKnown && IsRunning(endTime - UtcNow))
        {
            DailyQuestActive = true;
            CheckNotifications();
            return;
        }
        var isMissed = isKnown && endTime <= UtcNow;
        var isDone = Today is { Count: > 0 } quests && quests.TrueForAll(quest => quest._Claimed);
        if (isDone || isMissed && PlayerPrefsKVR.HasKey(MissedKey))
            BeginNextDay();
        else
            PlayerPrefsKVR.Together(() =>
            {
                StartTimer();
                if (isMissed)
                    PlayerPrefsKVR.SetBool(MissedKey, true);
            });
        SelectDailyQuest();
        CheckNotifications();
    }

    bool TryReadEnd(out DateTime end)
    {
        end = default;
        var text = PlayerPrefsKVR.GetString(PeriodKey, "");
        if (!long.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var packed))
            return false;
        try
        {
            end = DateTime.FromBinary(packed).ToUniversalTime();
            return true;
        }
        catch (ArgumentException)
        {
            return false;
        }
    }

    bool IsRunning(TimeSpan left) =>
        left > TimeSpan.Zero && left.TotalSeconds <= (double)FurthestPeriods * timerDuration;

    void StartTimer()
    {
        DailyQuestActive = true;
        endTime = QuestTimerManager.CreateEndTime(timerDuration);
        PlayerPrefsKVR.SetString(PeriodKey, endTime.ToBinary().ToString(CultureInfo.InvariantCulture));
    }

    void CheckTimer()
    {
        if (!DailyQuestActive)
            return;
        var left = endTime - UtcNow;
        if (left <= TimeSpan.Zero)
        {
            BeginNextDay();
            Run(HandOutEarned());
            OnDayBegan.Raise();
            SelectDailyQuest();
            CreateQuest();
        }
        else if (!IsRunning(left))
            StartTimer(); // the clock was set back
        else
            ShowTimeLeft(left);
    }

    /// <summary>All of it is stored together: a crash must not leave one day's progress to another.</summary>
    void BeginNextDay() =>
        PlayerPrefsKVR.Together(() =>
        {
            daysBegun++;
            CachedSavedDataLater.Clear();
            NoteEarned();
            DeleteQuestData();
            DeletePrizeMarks();
            PlayerPrefsKVR.DeleteKey(MissedKey);
            IncreaseQuestDay();
            StartTimer();
        });

    void IncreaseQuestDay()
    {
        var next = QuestDay + 1;
        QuestDay = next < _questDataObject!._typeDailyQuests.Count ? next : 0;
    }

    void SelectDailyQuest()
    {
        CheckNotifications();
        DestroyMultiplierWindow();
        ProgressRewardUpdate();
    }

    void ShowTimeLeft(TimeSpan left)
    {
        if (!TimerForDailyQuest.Alive() || shownSecond == (int)left.TotalSeconds)
            return;
        shownSecond = (int)left.TotalSeconds;
        TimerForDailyQuest.Text = FormatTimeLeftEnhanced(left);
    }

    /// <summary>Both ways write the same.</summary>
    public string FormatTimeLeftEnhanced(TimeSpan timeLeft) =>
        QuestTimerManager.FormatTimeDisplay(timeLeft, showDays: true);
}
