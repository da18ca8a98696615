namespace quillmoor.piggybank.runtime;

/// <summary>
/// A wider record around the bank, for whoever looks at a player's history. The bank itself is loaded from its
/// own.
/// </summary>
public sealed class PiggyBankSaveData
{
    public PiggyBankData piggyData = new();
    public int currentStreak;

    /// <summary>Unix seconds, as the other times.</summary>
    public long lastPlayTime;
    public int totalEarnings;
    public int totalPurchases;
    public float totalSpentTime;
    public long firstInstallTime;
    public string version = "1.0.0";

    /// <summary>For this run only: maps are not part of the stored text.</summary>
    public Dictionary<string, object?> customData = [];

    public static PiggyBankSaveData New() =>
        new() { firstInstallTime = World.Clock.GetUtcNow().ToUnixTimeSeconds() };
}
