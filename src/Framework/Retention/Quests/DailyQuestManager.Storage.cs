using System.Globalization;
using quillmoor.dailyquest.runtime.helpers;

namespace quillmoor.dailyquest.runtime;

/// <summary>What is stored of a cycle: its day, the end of the period, each quest, the prizes taken.</summary>
public sealed partial class DailyQuestManager
{
    const int PartsOfQuest = 7;

    string DayKey => QuestGenericName + ":QuestDay";
    string PeriodKey => QuestGenericName + ":DailyQuestTimerCheck";

    /// <summary>The number of the present day's table.</summary>
    public int QuestDay
    {
        get => PlayerPrefsKVR.GetInt(DayKey, 0);
        set => PlayerPrefsKVR.SetInt(DayKey, value);
    }

    string QuestKey(int index) => FormattableString.Invariant($"{QuestGenericName}:{QuestDay}:{index}:");

    void SaveQuestData(int QuestIndex, QuestDatas questData, int _newQuestRequest = 0) =>
        PlayerPrefsKVR.SetString(
            QuestKey(QuestIndex),
            new SaveDataComponents(
                QuestDay,
                QuestIndex,
                questData.CurrentTaskNumber,
                questData._Claimed,
                _newQuestRequest,
                questData.QuestName,
                questData.TaskNumber
            ).ToSaveDataString()
        );

    string LoadQuesDataString(int index) =>
        PlayerPrefsKVR.GetString(QuestKey(index), FormattableString.Invariant($"{QuestDay}_0_0_false_0"));

    /// <summary>
    /// Reads the progress of every quest of the day. One that is damaged begins anew as it was authored:
    /// without a name and a number of steps it would be done at once.
    /// </summary>
    public void LoadQuestData()
    {
        var quests = Today;
        for (var i = 0; i < quests.Count; i++)
        {
            ResetQuestDataState(quests[i]);
            if (!PlayerPrefsKVR.HasKey(QuestKey(i)))
                continue;
            var saved = ReadQuest(LoadQuesDataString(i), out var fault);
            if (saved is { QuestName: not "", TaskNumber: > 0, CurrentTaskNumber: >= 0 })
                Take(quests[i], saved);
            else
                ReportBadQuest(fault == "" ? $"Invalid save data detected for quest {saved}" : fault);
        }
    }

    /// <summary>
    /// Also finds and moves what older versions stored. False: the quest is as it was before.
    /// </summary>
    public bool LoadQuestDataEnhanced(QuestDatas questData, int questIndex)
    {
        try
        {
            var key = QuestKey(questIndex);
            if (enhancedConfig.enableSaveDataMigration && !PlayerPrefsKVR.HasKey(key))
                MoveLegacyData(key, questData, questIndex);
            if (!PlayerPrefsKVR.HasKey(key))
            {
                Warn($"No saved data found for quest: {questData.QuestName}");
                return false;
            }
            var text = LoadQuesDataString(questIndex);
            if (enhancedConfig.enableSaveDataMigration)
                text = QuestSaveDataMigrator.MigrateIfNeeded(text, questData.QuestName, questData.TaskNumber);
            var saved = GetSavedDataFromString(text);
            var isSound = saved is { QuestDay: >= 0, Index: >= 0, CurrentTaskNumber: >= 0, TaskNumber: > 0 };
            if (enhancedConfig.enableDataValidation && !isSound)
            {
                Complain($"Invalid save data detected for quest {questData.QuestName}");
                return false;
            }
            Take(questData, saved);
            Say(
                $"Successfully loaded quest data for {saved.QuestName}: "
                    + $"{saved.CurrentTaskNumber}/{saved.TaskNumber}, Claimed: {saved.Claimed}"
            );
            return true;
        }
        catch (Exception error)
        {
            Complain($"Error loading quest data for {questData.QuestName}: {error.Message}");
            return false;
        }
    }

    void MoveLegacyData(string key, QuestDatas quest, int index)
    {
        int day = QuestDay;
        string[] oldKeys =
        [
            FormattableString.Invariant($"DailyQuest_{day}_{index}"),
            FormattableString.Invariant($"{QuestGenericName}_{day}_{index}"),
            FormattableString.Invariant($"Quest_{index}_{day}"),
        ];
        if (Array.Find(oldKeys, PlayerPrefsKVR.HasKey) is not { } oldKey)
            return;
        Say($"Found legacy save data: {oldKey}");
        var text = QuestSaveDataMigrator.MigrateIfNeeded(
            PlayerPrefsKVR.GetString(oldKey, ""),
            quest.QuestName,
            quest.TaskNumber
        );
        PlayerPrefsKVR.Together(() =>
        {
            PlayerPrefsKVR.SetString(key, text);
            PlayerPrefsKVR.DeleteKey(oldKey);
        });
    }

    static void Take(QuestDatas quest, SaveDataComponents saved)
    {
        quest.QuestName = saved.QuestName;
        quest.TaskNumber = saved.TaskNumber;
        quest.CurrentTaskNumber = saved.CurrentTaskNumber;
        quest._Claimed = saved.Claimed;
    }

    /// <summary>Fills up what is missing at the end of a text; all zero when it cannot be read.</summary>
    SaveDataComponents GetSavedDataFromString(string savedData)
    {
        var unread = new SaveDataComponents { QuestName = "" };
        if (enhancedConfig.enableDataValidation)
        {
            var (isValid, message, found) = QuestDataValidator.ValidateSaveData(savedData);
            if (isValid)
                return found ?? unread;
            if (enhancedConfig.enableSaveDataMigration)
                Warn($"Save data validation failed, attempting migration: {message}");
        }
        var saved = ReadQuest(savedData, out var fault);
        if (fault == "")
            return saved;
        ReportBadQuest(fault);
        var parts = savedData.Split('_');
        if (!enhancedConfig.enableSaveDataMigration || parts.Length is < 4 or >= PartsOfQuest)
            return unread;
        Warn($"Attempting to handle partial save data with {parts.Length} parts");
        string[] missing = ["0", "MigratedQuest", "0"];
        saved = ReadQuest(string.Join('_', [.. parts, .. missing[(parts.Length - 4)..]]), out fault);
        if (fault != "")
            ReportBadQuest(fault);
        return saved;
    }

    SaveDataComponents ReadQuest(string text, out string fault)
    {
        fault = "";
        var parts = text.Split('_');
        if (parts.Length < PartsOfQuest)
            fault = enhancedConfig.enableEnhancedErrorHandling
                ? $"Invalid saved data format (expected {PartsOfQuest} parts, got {parts.Length}): {text}"
                : $"Invalid saved data format: {text}";
        else
            try
            {
                return new(
                    Number(parts[0]),
                    Number(parts[1]),
                    Number(parts[2]),
                    bool.Parse(parts[3]),
                    Number(parts[4]),
                    parts[5],
                    Number(parts[6])
                );
            }
            catch (Exception error) when (error is FormatException or OverflowException)
            {
                var kind = error is OverflowException ? "Overflow error while parsing" : "Error parsing";
                fault = $"{kind} saved data: {error.Message} - Data: {text}";
            }
        return new() { QuestName = "" };
    }

    static int Number(string part) => int.Parse(part, NumberStyles.Integer, CultureInfo.InvariantCulture);

    void ReportBadQuest(string fault)
    {
        if (enhancedConfig.enableEnhancedErrorHandling)
            DebugKVR.LogError(fault, Category);
        else
            Log.Error(fault, this);
    }

    public bool ValidateQuestData(QuestDatas questData)
    {
        if (!enhancedConfig.enableDataValidation)
            return true;
        var (isValid, message) = QuestDataValidator.ValidateQuestData(questData);
        if (!isValid)
            Complain($"Quest validation failed: {message}");
        return isValid;
    }

    void DeleteQuestData()
    {
        for (var i = Today.Count - 1; i >= 0; i--)
            DeleteQuestDataByIndex(i);
    }

    void DeleteQuestDataByIndex(int index)
    {
        PlayerPrefsKVR.DeleteKey(QuestKey(index));
        ResetQuestDataState(Today.ElementAtOrDefault(index));
    }

    static void ResetQuestDataState(QuestDatas? questData)
    {
        if (questData is null)
            return;
        questData._Claimed = false;
        questData.CurrentTaskNumber = 0;
    }
}
