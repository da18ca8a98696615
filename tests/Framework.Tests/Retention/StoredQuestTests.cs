using quillmoor.dailyquest.runtime.helpers;

namespace Duskline.Tests.Retention;

public class StoredQuestTests
{
    [Theory]
    [InlineData("2_0_3_True_0_KillEnemies_5", "2_0_3_True_0_KillEnemies_5")]
    [InlineData("", "")]
    [InlineData("4,true", "0_0_4_True_0_Aim_5")]
    [InlineData("x,y", "0_0_0_False_0_Aim_5")]
    [InlineData("7", "0_0_7_True_0_Aim_5")]
    [InlineData("3", "0_0_3_False_0_Aim_5")]
    [InlineData("12_True_OldName", "0_0_12_True_0_OldName_5")]
    [InlineData("x_2_true_OldName", "0_0_2_True_0_OldName_5")]
    [InlineData("x_0_3_true_0", "x_0_3_true_0_Aim_5")]
    [InlineData("x_0_3_true_0_Old", "x_0_3_true_0_Old_5")]
    [InlineData("a_b", "0_0_0_false_0_Aim_5")]
    [InlineData("rubbish", "0_0_0_false_0_Aim_5")]
    public void Texts_of_older_versions_are_brought_up_to_date(string stored, string now)
    {
        using var game = new TestHost();
        Assert.Equal(now, QuestSaveDataMigrator.MigrateIfNeeded(stored, "Aim", 5));
    }

    [Theory]
    [InlineData("KillEnemies", true)]
    [InlineData("", false)]
    [InlineData("Kill_Boss", false)]
    [InlineData("Kill:Boss", false)]
    [InlineData("Kill\tBoss", false)]
    public void Names_that_would_break_a_stored_text_are_refused(string name, bool isSound)
    {
        using var game = new TestHost();
        Assert.Equal(isSound, QuestDataValidator.ValidateQuestName(name));
    }
}
