namespace quillmoor.dailyquest.runtime.helpers;

/// <summary>Brings the stored quests of older versions into the present form.</summary>
public static class QuestSaveDataMigrator
{
    const string Category = "QuestSaveDataMigrator";

    public static bool NeedsMigration(string? saveData) =>
        !string.IsNullOrEmpty(saveData) && !QuestDataValidator.ValidateSaveData(saveData).Item1;

    public static string MigrateIfNeeded(string saveData, string questName, int taskNumber)
    {
        if (!NeedsMigration(saveData))
            return saveData;
        DebugKVR.Log($"Migrating save data for quest '{questName}': {saveData}", Category);
        var result = MigrateLegacySaveData(saveData, questName, taskNumber);
        DebugKVR.Log($"Migration result: {result}", Category);
        return result;
    }

    /// <summary>Whatever comes in, a text that can be read goes out.</summary>
    public static string MigrateLegacySaveData(string? legacyData, string questName, int taskNumber)
    {
        if (string.IsNullOrEmpty(legacyData))
        {
            DebugKVR.LogWarning("Legacy data is empty, creating default save data", Category);
            return CreateDefaultSaveData(questName, taskNumber);
        }
        if (legacyData.Contains(','))
            return MigrateCommaSeparatedFormat(legacyData, questName, taskNumber);
        if (legacyData.Contains('_'))
            return MigrateUnderscoreFormat(legacyData.Split('_'), questName, taskNumber);
        if (NumberText.TryInt(legacyData, out var progress))
            return CreateSaveDataFromProgress(progress, questName, taskNumber);
        DebugKVR.LogWarning($"Unknown legacy format: {legacyData}, using default", Category);
        return CreateDefaultSaveData(questName, taskNumber);
    }

    public static string CreateDefaultSaveData(string questName, int taskNumber) =>
        FormattableString.Invariant($"0_0_0_false_0_{questName}_{taskNumber}");

    public static string CreateSaveDataFromProgress(int progress, string questName, int taskNumber) =>
        Write(0, progress, progress >= taskNumber, questName, taskNumber);

    static string MigrateCommaSeparatedFormat(string legacyData, string questName, int taskNumber)
    {
        var parts = legacyData.Split(',');
        return Write(0, Number(parts[0]), Flag(parts[1]), questName, taskNumber);
    }

    static string MigrateUnderscoreFormat(string[] parts, string questName, int taskNumber)
    {
        switch (parts.Length)
        {
            case 3:
                return Write(0, Number(parts[0]), Flag(parts[1]), parts[2], taskNumber);
            case 4:
                return Write(Number(parts[0]), Number(parts[1]), Flag(parts[2]), parts[3], taskNumber);
            case 5:
                return FormattableString.Invariant($"{string.Join('_', parts)}_{questName}_{taskNumber}");
            case 6:
                return FormattableString.Invariant($"{string.Join('_', parts)}_{taskNumber}");
            default:
                DebugKVR.LogWarning($"Unexpected legacy format with {parts.Length} parts", Category);
                return CreateDefaultSaveData(questName, taskNumber);
        }
    }

    static string Write(int index, int progress, bool claimed, string questName, int taskNumber) =>
        new SaveDataComponents(0, index, progress, claimed, 0, questName, taskNumber).ToSaveDataString();

    static int Number(string part) => NumberText.TryInt(part, out var number) ? number : 0;

    static bool Flag(string part) => bool.TryParse(part, out var flag) && flag;
}
