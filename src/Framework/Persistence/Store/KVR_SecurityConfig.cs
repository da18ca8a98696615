namespace Duskline.Framework;

/// <summary>
/// Where the player's progress lies, whether it is encrypted, and which service keeps a copy.
/// </summary>
public sealed class KVR_SecurityConfig : Asset
{
    public bool EnableEnc = true;
    public bool DisableEncInEditor = true;
    public bool SaveJson;
    public bool DisableJsonInEditor;
    public bool CollectAllPlayerPrefs;
    public bool CloudSave;
    public string ProjectName = "";
    public bool ObjectStoreCloud;
    public bool RealtimeDb;

    /// <summary>Base address of the service that keeps the copies. Set per deployment.</summary>
    public string RealtimeDbDatabaseUrl = "https://database.example/";

    /// <summary>Cloud copies lie under the project's name, so they need one.</summary>
    public bool ValidateGameName() => !CloudSave || !(ObjectStoreCloud || RealtimeDb) || ProjectName != "";
}
