namespace Duskline.Game;

/// <summary>What to strew about, for tools that dress a level. Does nothing in play.</summary>
public sealed class RandomPrefabSpawner : Component
{
    public Template[] prefabs = [];
    public int spawnTotal = 10;
    public float spawnRadius = 10;
    public Layers surfaceLayer = Layers.All;
    public float raycastStartHeight = 100;
    public float raycastDistance = 200;
    public List<SceneObject> spawnedObjects = [];
}
