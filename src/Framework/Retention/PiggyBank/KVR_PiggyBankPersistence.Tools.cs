using System.Globalization;

namespace quillmoor.piggybank.runtime;

/// <summary>Custom values, copies by hand, and a way to begin anew.</summary>
public sealed partial class KVR_PiggyBankPersistence
{
    public void UpdateCustomData(string key, object? value)
    {
        if (currentSaveData is not { } record)
            return;
        record.customData[key] = value;
        isDirty = true;
    }

    public T GetCustomData<T>(string key, T defaultValue)
    {
        if (currentSaveData is null || !currentSaveData.customData.TryGetValue(key, out var value))
            return defaultValue;
        if (value is T found)
            return found;
        DebugKVR.LogWarning($"Failed to cast custom data key '{key}' to type {typeof(T).Name}", Category);
        return defaultValue;
    }

    /// <summary>Of this record only: the bank keeps what it holds.</summary>
    public void ClearAllData()
    {
        foreach (var key in (string[])[MainKey, BackupKey, IntegrityKey])
            PlayerPrefsKVR.DeleteKey(key);
        foreach (var key in (string[])[MainKey, BackupKey])
            Prefs.Delete(key);
        currentSaveData = PiggyBankSaveData.New();
        isDirty = true;
        DebugKVR.Log("All piggy bank save data cleared", Category);
    }

    public void ExportSaveData()
    {
        if (currentSaveData is null)
            return;
        var text = Json.Write(currentSaveData, indented: true);
        var time = World.Clock.GetLocalNow().ToString("yyyyMMdd_HHmmss", CultureInfo.InvariantCulture);
        DebugKVR.Log($"Export data (copy to clipboard):\n{text}", Category);
        Device.Copy(text);
        DebugKVR.Log($"Save data exported to clipboard as PiggyBankSave_{time}.json", Category);
    }

    /// <summary>The bank itself stays as it is.</summary>
    public bool ImportSaveData(string json)
    {
        try
        {
            currentSaveData = Json.Read<PiggyBankSaveData>(json);
        }
        catch (Exception error)
        {
            DebugKVR.LogError($"Failed to import save data: {error.Message}", Category);
            return false;
        }
        SaveData();
        DebugKVR.Log("Save data imported successfully", Category);
        return true;
    }

    public void DebugForceSave()
    {
        MarkDirty();
        SaveData();
    }

    public void DebugForceLoad() => LoadData();

    public void DebugClearAllData() => ClearAllData();

    public void DebugExportData() => ExportSaveData();

    public void DebugSimulateCorruption()
    {
        PlayerPrefsKVR.SetString(MainKey, "corrupted_data_test");
        DebugKVR.Log("Simulated data corruption", Category);
    }
}
