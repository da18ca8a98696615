using quillmoor.dailyquest.runtime.helpers;

namespace quillmoor.dailyquest.runtime;

/// <summary>What the player does, counted for the quests that ask for it.</summary>
public sealed partial class DailyQuestManager
{
    /// <summary>Quests whose progress is stored only when a level ends, with their places in the day.</summary>
    readonly Dictionary<QuestDatas, int> CachedSavedDataLater = [];

    /// <summary>One step for every quest of the day that has this name.</summary>
    /// <param name="name">As the table has it, exactly.</param>
    /// <param name="saveLater">In a fight: stored when the level ends, not at every shot.</param>
    public void IncreaseQuestTask(string name, bool saveLater)
    {
        if (_questDataObject is not { _typeDailyQuests.Count: > 0 })
        {
            DebugKVR.LogWarning(
                $"Cannot increase quest task '{name}': Quest data not yet initialized. This usually happens "
                    + "when IncreaseQuestTask is called before DailyQuestManager finishes initializing.",
                Category
            );
            return;
        }
        var day = QuestDay;
        if (day < 0 || day >= _questDataObject._typeDailyQuests.Count)
        {
            DebugKVR.LogWarning(
                $"Cannot increase quest task '{name}': Invalid QuestDay index {day}",
                Category
            );
            return;
        }
        var quests = Today;
        for (var i = 0; i < quests.Count; i++)
            if (quests[i].QuestName == name)
                Advance(quests[i], i, saveLater);
    }

    void Advance(QuestDatas quest, int index, bool saveLater)
    {
        if (quest.CurrentTaskNumber < int.MaxValue)
            quest.CurrentTaskNumber++;
        ShowCompletedQuest(quest);
        if (saveLater)
        {
            CachedSavedDataLater.TryAdd(quest, index);
            return;
        }
        SaveQuestData(index, quest);
        CheckNotifications();
    }

    /// <summary>The same with a check of the name; false and the reason when it went wrong.</summary>
    public bool IncreaseQuestTask(string name, bool saveLater, out string errorMessage)
    {
        errorMessage = "";
        if (enhancedConfig.enableDataValidation && !QuestDataValidator.ValidateQuestName(name))
        {
            errorMessage =
                $"Invalid quest name: '{name}'. Quest names cannot contain underscores or special characters.";
            Warn(errorMessage);
            return false;
        }
        Say($"Attempting to increase quest task for '{name}', saveLater: {saveLater}");
        try
        {
            IncreaseQuestTask(name, saveLater);
            Say($"Successfully increased quest task for '{name}'");
            return true;
        }
        catch (Exception error)
        {
            errorMessage = $"Error increasing quest task '{name}': {error.Message}";
            Complain(errorMessage);
            return false;
        }
    }

    /// <summary>Several steps at once.</summary>
    public bool IncreaseQuestTask(string name, int incrementAmount, bool saveLater, out string errorMessage)
    {
        errorMessage = "";
        if (incrementAmount <= 0)
        {
            errorMessage = "Increment amount must be positive";
            return false;
        }
        for (var i = 0; i < incrementAmount; i++)
            if (!IncreaseQuestTask(name, saveLater, out errorMessage))
                return false;
        return true;
    }

    /// <summary>Stores what was put off.</summary>
    public void SaveCachedQuestData()
    {
        if (CachedSavedDataLater.Count == 0)
            return;
        PlayerPrefsKVR.Together(() =>
        {
            foreach (var (quest, index) in CachedSavedDataLater)
                SaveQuestData(index, quest);
        });
        CachedSavedDataLater.Clear();
        CheckNotifications();
    }

    bool _CheckNotification() => Today.Exists(static quest => quest.IsClaimable);

    /// <summary>Marks the button in the menu while there is something to claim.</summary>
    public void CheckNotifications()
    {
        if (DailyQuestButton.OrNull()?.NotificationIcon.OrNull() is { } mark)
            mark.SetActive(_CheckNotification());
    }

    /// <summary>For trying things out: all quests of the day are done. Nothing is stored.</summary>
    public void CompleteAllQuest()
    {
        foreach (var quest in Today)
            (quest.CurrentTaskNumber, quest._Claimed) = (quest.TaskNumber, false);
        CheckNotifications();
    }
}
