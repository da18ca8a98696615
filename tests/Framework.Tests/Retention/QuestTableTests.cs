using Duskline.Framework;
using quillmoor.dailyquest.runtime;

namespace Duskline.Tests.Retention;

public class QuestTableTests
{
    const string Columns = "QuestDay,OrderList,QuestName,TaskNumber,RewardName,RewardAmount\nnotes\n";

    static void Import(string rows)
    {
        var sheet = Path.GetTempFileName();
        File.WriteAllText(sheet, Columns + rows);
        var reader = Assets.Load<KVR_DailyQuestSheetReader>("quests/table")!;
        reader.sheetId = sheet;
        try
        {
            reader.Sync();
        }
        finally
        {
            File.Delete(sheet);
        }
    }

    [Fact]
    public void Designers_days_replace_the_old_ones_and_a_mistake_changes_nothing()
    {
        using var game = new TestHost();
        var table = Assets.Load<KVR_DailyQuestData>("quests/days")!;
        var before = table._typeDailyQuests;
        Assert.ThrowsAny<Exception>(() => Import("1,1,Run,3,Money,many\n"));
        Assert.Same(before, table._typeDailyQuests);

        game.Log.Expect("length mismatch");
        Import(
            "5,1,Aim,1,Money,5\n1,2,Run,3,Money_Bullet,100_5\n1,1,Jump,2,Money,1\n2,1,Wait,1,Money_Key,1\n"
        );
        Assert.Equal(
            ["Jump 1, Run 2", "Wait 0", "Aim 1"],
            table._typeDailyQuests.Select(day =>
                string.Join(
                    ", ",
                    day.QuestDatas.Select(quest => $"{quest.QuestName} {quest.RewardDatas.Count}")
                )
            )
        );
        Assert.Equal(table.RandomQuestNumber, table.RandomNewQuestData.Count);
    }
}
