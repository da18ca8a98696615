using System.Globalization;

namespace quillmoor.offlinerewards.runtime;

/// <summary>Keeps the record of field post and energy, twice: one damaged text costs nothing.</summary>
public sealed class KVR_OfflineRewardPersistence : Component
{
    const string Category = "OfflineRewards";
    const string SaveKey = "OfflineRewardData";
    const string BackupKey = "OfflineRewardData_Backup";

    [State] public OfflineRewardSaveData currentData = new();

    /// <summary>For whoever looks at the running game.</summary>
    [State] public string lastSavedAt = "";

    public OfflineRewardSaveData Data => currentData;

    /// <summary>The game's clock in Unix seconds.</summary>
    internal static long Now => World.Clock.GetUtcNow().ToUnixTimeSeconds();

    protected override void Awake() => LoadData();

    public void LoadData()
    {
        var loaded = LoadFromPrefs(SaveKey);
        // A new player misses nothing.
        if (loaded is null && PlayerPrefsKVR.HasKey(BackupKey))
        {
            DebugKVR.LogWarning("OfflineRewardPersistence: main save missing, trying backup", Category);
            loaded = LoadFromPrefs(BackupKey);
        }
        currentData = loaded ?? new();
        ResetAdRefillsIfNeeded();
    }

    public static OfflineRewardSaveData? LoadFromPrefs(string key)
    {
        try
        {
            var text = PlayerPrefsKVR.GetString(key, "");
            return text == "" ? null : Json.Read<OfflineRewardSaveData>(text);
        }
        catch (Exception error)
        {
            DebugKVR.LogError($"OfflineRewardPersistence: load failed for {key} - {error.Message}", Category);
            return null;
        }
    }

    public void SaveData()
    {
        ResetAdRefillsIfNeeded();
        var text = Json.Write(currentData);
        PlayerPrefsKVR.Together(() =>
        {
            PlayerPrefsKVR.SetString(SaveKey, text);
            PlayerPrefsKVR.SetString(BackupKey, text);
        });
        lastSavedAt = World.Clock.GetUtcNow().ToString("HH:mm:ss", CultureInfo.InvariantCulture);
    }

    /// <summary>A new day brings new videos.</summary>
    public void ResetAdRefillsIfNeeded()
    {
        var today = World.Clock.GetUtcNow().ToString("yyyyMMdd", CultureInfo.InvariantCulture);
        if (currentData.adRefillDate != today)
            (currentData.adRefillDate, currentData.adRefillsToday) = (today, 0);
    }

    // Changes below are kept with the next SaveData.

    public void IncrementAdRefill()
    {
        ResetAdRefillsIfNeeded();
        currentData.adRefillsToday++;
    }

    public void TouchSessionTimestamp() => SetLastSession(Now);

    public void SetLastSession(long timestamp) => currentData.lastSessionTimestamp = timestamp;

    public void SetLastEnergyRecharge(long timestamp) => currentData.lastEnergyRechargeTime = timestamp;

    public void SetCachedEnergy(int amount) => currentData.cachedEnergyCount = amount;

    public void MarkEnergyInitialized() => currentData.energyInitialized = true;

    public bool IsEnergyInitialized() => currentData.energyInitialized;

    protected override void OnPause(bool paused)
    {
        if (paused)
            SaveData();
    }

    protected override void OnFocus(bool focused)
    {
        if (!focused)
            SaveData();
    }
}
