namespace Duskline.Framework;

/// <summary>How long the start-up waits for remote values.</summary>
public sealed class KVR_RemoteManagerConfig : KVR_Config
{
    public int remotevaluesFetchTimeOut = 5;

    /// <summary>Where a JSON map of remote values is served; blank = there are none.</summary>
    public string remoteValuesAddress = "";

    // Read by build tools only.
    public bool assignInventoryVariablesPreBuild = true;
    public List<string> inventoryPaths = [];
    public bool assignStoreVariablesPreBuild = true;
    public string KVR_StoreRemoteDataReaderAllSyncPath = "";
    public string KVR_StoreABTestAssignerPath = "";
    public bool assignBattlePassVariablesPreBuild = true;
    public string KVR_BattlePassSheetReaderAllPath = "";
    public bool assignChestSystemVariablesPreBuild = true;
    public string KVR_ChestDataRemoteReaderAllPath = "";
    public bool assignDailyQuestSystemVariablesPreBuild = true;
    public string KVR_DailyQuestRemoteReaderAllPath = "";

    public static KVR_RemoteManagerConfig? Instance => Instance<KVR_RemoteManagerConfig>();
}
