namespace quillmoor.dailyquest.runtime.configuration;

/// <summary>Switches of one quest manager.</summary>
public sealed class QuestSystemConfig
{
    /// <summary>Says more in the log when something goes wrong.</summary>
    public bool enableEnhancedErrorHandling;

    /// <summary><c>CreateQuestWindowAsync</c> loads the window before it opens it.</summary>
    public bool useAsyncOperations;

    /// <summary>Checks names, quests and stored texts before it uses them.</summary>
    public bool enableDataValidation;

    /// <summary>Reads what older versions stored.</summary>
    public bool enableSaveDataMigration = true;
    public bool useEnhancedTimers;

    /// <summary>Writes down each step.</summary>
    public bool enableVerboseLogging;
}
