namespace quillmoor.dailyquest.runtime;

/// <summary>The quests of one day, in the order in which they are shown.</summary>
public sealed class TypeDailyQuest
{
    public List<QuestDatas> QuestDatas = [];
}

/// <summary>One quest: what to do, how far the player is, what it brings.</summary>
public sealed class QuestDatas
{
    /// <summary>The reward was taken in this period.</summary>
    public bool _Claimed;

    /// <summary>
    /// Progress is reported under this name, and the words of the quest stand under it. No "_" in it: saved
    /// progress is split there.
    /// </summary>
    public string QuestName = "";

    /// <summary>Shown where quests are not translated.</summary>
    public string Description = "";
    public int TaskNumber;

    /// <summary>Counts on after the quest is done.</summary>
    public int CurrentTaskNumber;
    public List<RewardData> RewardDatas = [];

    public bool IsComplete => CurrentTaskNumber >= TaskNumber;
    public bool IsClaimable => IsComplete && !_Claimed;

    /// <summary>As players see it: never more than there is to do.</summary>
    public int ShownTaskNumber => Math.Clamp(CurrentTaskNumber, 0, Math.Max(0, TaskNumber));
}

/// <summary>An item by its unique name, and how many of it.</summary>
public sealed class RewardData
{
    public string RewardName = "";
    public int RewardNumber;
}
