using quillmoor.dailyquest.runtime.configuration;
using quillmoor.dailyquest.runtime.helpers;

namespace quillmoor.dailyquest.runtime.tests;

/// <summary>One call through all helpers of the quests: a line in the log says that they answer.</summary>
public sealed class CompilationTest : Component
{
    public void TestCompilation()
    {
        var isValid = QuestDataValidator.ValidateQuestName("TestQuest");
        var time = QuestTimerManager.FormatTimeDisplay(TimeSpan.FromHours(1), true);
        _ = QuestSaveDataMigrator.NeedsMigration("test_data");
        _ = new QuestSystemConfig();
        _ = QuestDataValidator.ValidateQuestData(new());
        var save = new SaveDataComponents { QuestName = "Test", TaskNumber = 10 }.ToSaveDataString();
        Log.Info($"Compilation test passed! Valid name: {isValid}, Time: {time}, Save: {save}");
    }
}
