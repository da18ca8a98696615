namespace quillmoor.offlinerewards.runtime;

/// <summary>What the field post and the energy remember. Times are Unix seconds; 0 = not begun.</summary>
public sealed class OfflineRewardSaveData
{
    /// <summary>Rewards count from here: the last claim.</summary>
    public long lastSessionTimestamp;

    /// <summary>The next energy counts from here.</summary>
    public long lastEnergyRechargeTime;
    public int cachedEnergyCount;
    public int adRefillsToday;

    /// <summary>The day of that count in UTC, "20251224".</summary>
    public string adRefillDate = "";

    /// <summary>The player has had his first energy.</summary>
    public bool energyInitialized;
    public string version = "1.0.0";
}

/// <summary>One pending reward.</summary>
public sealed class OfflineRewardResult
{
    public string groupName = "";
    public KVR_Item? item;
    public int amount;
    public int minutesCounted;
    public bool reachedCap;
}
