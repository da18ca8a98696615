using System.Buffers;

namespace quillmoor.dailyquest.runtime.helpers;

/// <summary>Says what is wrong with a quest or with its stored text.</summary>
public static class QuestDataValidator
{
    const string Category = "QuestDataValidator";

    static readonly SearchValues<char> problematic = SearchValues.Create(":|\n\r\t");

    public static bool ValidateQuestName(string? questName)
    {
        if (string.IsNullOrEmpty(questName))
            return false;
        var fault =
            questName.Contains('_') ? "contains underscore which may cause issues with save data parsing"
            : questName.AsSpan().ContainsAny(problematic) ? "contains problematic characters"
            : null;
        if (fault is not null)
            DebugKVR.LogWarning($"Quest name '{questName}' {fault}", Category);
        return fault is null;
    }

    /// <summary>The message is empty when the quest is sound.</summary>
    public static (bool, string) ValidateQuestData(QuestDatas? questData)
    {
        var fault = FaultOf(questData);
        return (fault == "", fault);
    }

    static string FaultOf(QuestDatas? quest)
    {
        if (quest is null)
            return "QuestData is null";
        if (!ValidateQuestName(quest.QuestName))
            return $"Invalid quest name: '{quest.QuestName}'";
        if (string.IsNullOrEmpty(quest.Description))
            return "Quest description is empty";
        if (quest.TaskNumber <= 0)
            return $"Task number must be positive, got: {quest.TaskNumber}";
        if (quest.CurrentTaskNumber < 0)
            return $"Current task number cannot be negative, got: {quest.CurrentTaskNumber}";
        if (quest.CurrentTaskNumber > quest.TaskNumber)
            return $"Current task number ({quest.CurrentTaskNumber}) exceeds task number ({quest.TaskNumber})";
        if (quest.RewardDatas is not { Count: > 0 })
            return "Quest must have at least one reward";
        foreach (var reward in quest.RewardDatas)
            if (ValidateRewardData(reward) is (false, var fault))
                return $"Invalid reward: {fault}";
        return "";
    }

    public static (bool, string) ValidateRewardData(RewardData? rewardData)
    {
        var fault =
            rewardData is null ? "RewardData is null"
            : string.IsNullOrEmpty(rewardData.RewardName) ? "Reward name is empty"
            : rewardData.RewardNumber <= 0 ? $"Reward number must be positive, got: {rewardData.RewardNumber}"
            : "";
        return (fault == "", fault);
    }

    /// <summary>Four parts are enough; what is missing behind them gets a value of its own.</summary>
    public static (bool, string, SaveDataComponents?) ValidateSaveData(string? saveData)
    {
        if (string.IsNullOrEmpty(saveData))
            return (false, "Save data is null or empty", null);
        var parts = saveData.Split('_');
        if (parts.Length < 4)
            return (
                false,
                $"Save data has insufficient parts. Expected at least 4, got {parts.Length}",
                null
            );
        if (!NumberText.TryInt(parts[0], out var day))
            return (false, $"Invalid quest day: '{parts[0]}'", null);
        if (!NumberText.TryInt(parts[1], out var index))
            return (false, $"Invalid index: '{parts[1]}'", null);
        if (!NumberText.TryInt(parts[2], out var current))
            return (false, $"Invalid current task number: '{parts[2]}'", null);
        if (!bool.TryParse(parts[3], out var claimed))
            return (false, $"Invalid claimed status: '{parts[3]}'", null);
        var request = parts.Length > 4 && NumberText.TryInt(parts[4], out var number) ? number : 0;
        var name = parts.Length > 5 ? parts[5] : "Unknown";
        var tasks = parts.Length > 6 && NumberText.TryInt(parts[6], out number) ? number : 1;
        return (true, "", new(day, index, current, claimed, request, name, tasks));
    }
}
