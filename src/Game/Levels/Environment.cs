namespace Duskline.Game;

/// <summary>
/// A piece of road: where the soldier comes in, where he stops, and where the next piece joins.
/// </summary>
public sealed class Environment : Component
{
    public enum SpawnDirection
    {
        Left,
        Right,
        Front,
    }

    /// <summary>A place where the next segment can join.</summary>
    public sealed class SpawnPointData
    {
        public SceneObject? Point;
        public SpawnDirection Direction;
    }

    public List<SpawnPointData> spawnPoints = [];

    /// <summary>Switched off when the segment begins: aids for whoever builds it.</summary>
    public List<SceneObject> HidenObjects = [];
    public EnemyLevelManager? EnemyLevelManager;
    public SceneObject? PlayerSpawnPosition;
    public string id = "";
    public int selectedSpawnPointIndex;
    public SpawnDirection nextSpawnDirection = SpawnDirection.Front;
    bool waitsForSpawn;

    public List<SpawnPointData> SpawnPoints => spawnPoints;
    public string ID => id;
    public int SelectedSpawnPointIndex => selectedSpawnPointIndex;
    public SpawnDirection NextSpawnDirection => nextSpawnDirection;

    public void SetId(string value) => id = value;

    protected override void OnEnable()
    {
        if (Here.Road is { } road)
        {
            road.EnvSpawnAction += OnSpawned;
            waitsForSpawn = true;
            return;
        }
        InitializeStops();
        Here.Game?.FirstEnvSpawned(this);
    }

    protected override void OnDisable() => StopWaiting();

    protected override void Start() => HideObjects();

    public void HideObjects()
    {
        foreach (var hidden in HidenObjects)
            if (hidden.Alive())
                hidden.SetActive(false);
    }

    // A segment is enabled while it is being made, and announced right after: the first announcement is its
    // own.
    void OnSpawned(EnvironmentManager.SpawnedEnvironment _)
    {
        StopWaiting();
        InitializeStops();
    }

    void StopWaiting()
    {
        if (waitsForSpawn && Here.Road is { } road)
            road.EnvSpawnAction -= OnSpawned;
        waitsForSpawn = false;
    }

    void InitializeStops()
    {
        if (!EnemyLevelManager.Alive())
            return;
        foreach (var stop in EnemyLevelManager._playerTrigger)
            if (stop.Alive())
                stop.Initialize(EnemyLevelManager);
    }

    public SpawnPointData? GetSelectedSpawnPoint() =>
        spawnPoints.Count == 0
            ? null
            : spawnPoints[Math.Clamp(selectedSpawnPointIndex, 0, spawnPoints.Count - 1)];

    /// <summary>The exit in the direction the road shall take, else the selected one.</summary>
    public SpawnPointData? GetSelectedSpawnPointByDirection()
    {
        foreach (var point in spawnPoints)
            if (point.Point.Alive() && point.Direction == nextSpawnDirection)
                return point;
        return GetSelectedSpawnPoint();
    }
}
