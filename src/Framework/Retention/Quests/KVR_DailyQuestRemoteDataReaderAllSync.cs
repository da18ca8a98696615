namespace quillmoor.dailyquest.runtime;

/// <summary>Fills several tables of quests in one go.</summary>
public sealed class KVR_DailyQuestRemoteDataReaderAllSync : Asset
{
    public bool SyncAutomaticallyBeforeBuildStart;
    public List<KVR_DailyQuestSheetReader> AllRemoteSyncData = [];

    /// <summary>For scripts that build the game.</summary>
    public void AutoSync()
    {
        if (SyncAutomaticallyBeforeBuildStart)
            SyncAllManuel();
    }

    public void SyncAllManuel() => AllRemoteSyncData.ForEach(reader => reader.Sync());

    /// <summary>So the import command finds it.</summary>
    public void Sync() => SyncAllManuel();

    public void OpenSheetFile() => AllRemoteSyncData.FirstOrDefault()?.OpenSheetFile();
}
