namespace quillmoor.chestsytem.runtime;

/// <summary>Every chest of the game, and other values that a trial may give them.</summary>
public sealed class KVR_AllChestDatas : Asset
{
    public KVR_ChestsManager? kvrChestsManager;
    public List<KVR_ChestData> ChestDatas = [];

    /// <summary>For each chest, by its place in the list above.</summary>
    public List<PossibleChestData> PossibleChestDatas = [];
    public bool autoAssignID;

    /// <summary>Numbers the chests in their order.</summary>
    public void AssignChestID()
    {
        for (var i = 0; i < ChestDatas.Count; i++)
            ChestDatas[i].chestID = i;
    }

    public void InitializeChestData()
    {
        foreach (var chest in ChestDatas)
        {
            chest.chestStateSprites = kvrChestsManager?.GetStateSprites(chest.chestID) ?? [];
            chest.CalculateContentDropChances();
        }
    }

    /// <summary>Gives every chest its values of this number; chests that have none keep theirs.</summary>
    public void AssignABTestValue(int index)
    {
        for (var i = 0; i < ChestDatas.Count; i++)
        {
            if (i == PossibleChestDatas.Count)
            {
                Log.Error($"{Name} has more data than the PossibleChestDatas", this);
                break;
            }
            if (PossibleChestDatas[i].possibleChestValues.ElementAtOrDefault(index) is not { } values)
                continue;
            var chest = ChestDatas[i];
            chest.timerInMinutes = values.timerInMinutes;
            chest.intervalNeededToOpen = values.intervalNeededToOpen;
            chest.intervalRequireRV = values.intervalRequireRV;
            chest.Contents = values.Contents;
            chest.rarity = values.rarity;
            chest.contentOpenAmount = values.contentOpenAmount;
        }
        InitializeChestData();
    }
}

/// <summary>What one chest could be.</summary>
public sealed class PossibleChestData
{
    public int chestID;
    public string chestName = "";
    public List<PossibleChestValues> possibleChestValues = [];
}

/// <summary>How long a kind of chest stays locked, and what can be in it.</summary>
public sealed class PossibleChestValues
{
    public int timerInMinutes;
    public int intervalNeededToOpen;
    public bool intervalRequireRV = true;
    public KVR_ChestsManager.Rarity rarity;
    public List<Content> Contents = [];
    public int contentOpenAmount;
}
