namespace quillmoor.dailyquest.runtime.helpers;

/// <summary>A quest as it is stored: "2_0_3_True_0_KillEnemies_5".</summary>
public record struct SaveDataComponents(
    int QuestDay,
    int Index,
    int CurrentTaskNumber,
    bool Claimed,
    int NewQuestRequest,
    string QuestName,
    int TaskNumber
)
{
    public readonly string ToSaveDataString() =>
        FormattableString.Invariant(
            $"{QuestDay}_{Index}_{CurrentTaskNumber}_{Claimed}_{NewQuestRequest}_{QuestName}_{TaskNumber}"
        );
}
