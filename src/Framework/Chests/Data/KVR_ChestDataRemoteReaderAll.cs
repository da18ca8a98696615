namespace quillmoor.chestsytem.runtime;

/// <summary>Several readers at once, also before each build.</summary>
public sealed class KVR_ChestDataRemoteReaderAll : Asset
{
    public bool SyncAutomaticallyBeforeBuildStart = true;
    public List<KVR_ChestDataRemoteReader> AllRemoteSyncData = [];

    public void SyncAllManuel()
    {
        foreach (var reader in AllRemoteSyncData)
            reader.Sync();
    }

    /// <summary>For whatever builds the game.</summary>
    public void AutoSync()
    {
        if (SyncAutomaticallyBeforeBuildStart)
            SyncAllManuel();
    }

    public void AssignABTestDatas(int index)
    {
        foreach (var reader in AllRemoteSyncData)
            reader.AssignABTestData(index);
    }

    public void OpenSheetFile() => AllRemoteSyncData.FirstOrDefault()?.OpenSheetFile();
}
