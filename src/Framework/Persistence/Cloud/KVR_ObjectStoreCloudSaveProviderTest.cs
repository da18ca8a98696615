namespace Duskline.Framework;

/// <summary>Tries the store's cloud copies by hand, from buttons of a test scene.</summary>
public sealed class KVR_ObjectStoreCloudSaveProviderTest : Component
{
    const string Category = "Test";

    public string testUserId = "test_user_123";
    public string testProjectName = "TestProject";

    public void TestSavePlayerPrefs() => Try("save", PlayerPrefsKVR.SaveDataForCloud);

    public void TestLoadPlayerPrefs() => Try("load", PlayerPrefsKVR.LoadDataFromCloud);

    void Try(string what, Action<string?, Action?, Action?, Action<string>?> call)
    {
        try
        {
            call(testUserId, () => Log.Info("Save Start"), () => Log.Info("Save Completed as Success"), null);
        }
        catch (Exception e)
        {
            DebugKVR.LogError($"Real data {what} failed: {e.Message}", Category);
        }
    }

    public void TestPlayerPrefSave() => PlayerPrefsKVR.SetInt("Test02", 123);

    public void TestExportAllPlayerPrefs() =>
        Log.Info($"ExportAllPlayerPrefs:{PlayerPrefsKVR.ExportAllPlayerPrefs().Count}");

    public void LogLoadedData()
    {
        DebugKVR.Log("=== Real PlayerPrefs Data Loaded ===", Category);
        DebugKVR.Log("Your PlayerPrefs data has been restored from cloud", Category);
        DebugKVR.Log("All your saved keys and values are now available via PlayerPrefsKVR", Category);
    }
}
