using System.Globalization;

namespace quillmoor.dailyquest.runtime;

/// <summary>One row of the designers' sheet: a quest of a day.</summary>
public sealed class KVR_DailyQuestRemoteData
{
    /// <summary>The quest's place in its day.</summary>
    public int OrderList;
    public string QuestName = "";
    public string QuestDescription = "";
    public int TaskNumber;
    public int CurrentTaskNumber;

    // Several rewards are joined by "_": "Money_Bullet" and "100_5".
    public string RewardName = "";
    public string RewardAmount = "";
    public int QuestDay;
}

/// <summary>Fills a table of quests from a spreadsheet.</summary>
public sealed class KVR_DailyQuestSheetReader : Asset
{
    const string Category = "DailyQuest";

    public string sheetId = "";
    public string gridId = "";
    public KVR_DailyQuestData? dailyQuestData;

    /// <summary>The rows of the last import.</summary>
    [State] public List<KVR_DailyQuestRemoteData> items = [];

    /// <summary>A sheet that can't be had, or has a mistake, changes nothing.</summary>
    public void Sync()
    {
        items = [];
        ReadSheets.FillData<KVR_DailyQuestRemoteData>(sheetId, gridId, AssignValues);
    }

    void AssignValues(List<KVR_DailyQuestRemoteData> rows)
    {
        items = rows;
        if (dailyQuestData is null)
        {
            DebugKVR.LogError("DailyQuestData is null. Please assign it in the inspector.", Category);
            return;
        }
        List<TypeDailyQuest> days =
        [
            .. rows.GroupBy(row => row.QuestDay).OrderBy(day => day.Key).Select(DayOf),
        ];
        dailyQuestData._typeDailyQuests = days;
        DebugKVR.Log(
            $"Successfully assigned {days.Count} day(s) of quests with total {rows.Count} quests.",
            Category
        );
        dailyQuestData.SelectRandomQuest();
        ReadSheets.SetDirty(dailyQuestData);
    }

    static TypeDailyQuest DayOf(IEnumerable<KVR_DailyQuestRemoteData> rows) =>
        new() { QuestDatas = [.. rows.OrderBy(row => row.OrderList).Select(QuestOf)] };

    static QuestDatas QuestOf(KVR_DailyQuestRemoteData row) =>
        new()
        {
            QuestName = row.QuestName,
            Description = row.QuestDescription,
            TaskNumber = row.TaskNumber,
            CurrentTaskNumber = row.CurrentTaskNumber,
            RewardDatas = GetRewardData(row.RewardName, row.RewardAmount),
        };

    static List<RewardData> GetRewardData(string RewardName, string RewardAmount)
    {
        var (names, amounts) = (RewardName.Split('_'), RewardAmount.Split('_'));
        var fault =
            RewardName == "" || RewardAmount == "" ? "RewardName or RewardAmount is empty."
            : names.Length != amounts.Length ? "RewardName and RewardAmount length mismatch."
            : null;
        if (fault is not null)
        {
            DebugKVR.LogError($"{fault} Please check the data in the chart.", Category);
            return [];
        }
        return [.. names.Zip(amounts, RewardOf)];
    }

    static RewardData RewardOf(string name, string amount) =>
        new()
        {
            RewardName = name,
            RewardNumber = int.Parse(amount, NumberStyles.Integer, CultureInfo.InvariantCulture),
        };

    public void OpenSheetFile() => ReadSheets.OpenUrl(sheetId, gridId);
}
