namespace Duskline.Framework;

/// <summary>One kind of enemy and the name under which the pool lends him.</summary>
public class EnemyDefinition
{
    public string enemyID = "";

    [AssetKey(typeof(Template))]
    public string poolTag = "";
}

/// <summary>All kinds of enemies that can come in waves.</summary>
public class KVR_SpawnerConfig : KVR_Config
{
    public List<EnemyDefinition> Enemies = [];
    public List<string> DefinedEnemyIDs = [];

    public static KVR_SpawnerConfig? Instance => Instance<KVR_SpawnerConfig>();

    public string? GetPoolTag(string enemyID) => Enemies.Find(kind => kind.enemyID == enemyID)?.poolTag;

    public static string? GetGlobalPoolTag(string enemyID) => Instance?.GetPoolTag(enemyID);

    public List<string> GetEnemyIDs() =>
        [.. Enemies.Select(kind => kind.enemyID).Where(id => id != ""), .. DefinedEnemyIDs];

    public static List<string> GetGlobalEnemyIDs() => Instance?.GetEnemyIDs() ?? [];
}
