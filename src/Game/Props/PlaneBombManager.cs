namespace Duskline.Game;

/// <summary>Sends planes over the battlefield, each above a marker that the player can see.</summary>
public sealed class PlaneBombManager : Component
{
    public static PlaneBombManager? Instance { get; private set; }

    [State] public List<PlaneBombPoint> VisibleBombPoints = [];

    /// <summary>Pooled planes.</summary>
    public List<string> PlaneNames = [];

    /// <summary>Shortest and longest pause, in any order.</summary>
    public Vector2 SpawnIntervalRange = new(1, 3);

    /// <summary>Markers farther from the camera don't count as seen.</summary>
    public float maxVisibleDistance = 120;

    /// <summary>Each marker measures its distance only every so many frames.</summary>
    public int distanceCheckIntervalFrames = 4;
    public bool startSpawnRepeatingOnStart;
    Routine? spawnRoutine;

    public float MaxVisibleDistance { get; private set; }
    public int DistanceCheckIntervalFrames { get; private set; }

    /// <summary>Grows with every change of the two, so that markers need not compare them.</summary>
    public int SettingsVersion { get; private set; }

    [OnReset]
    static void Forget() => Instance = null;

    protected override void Awake()
    {
        if (this.IsSpare(Instance))
            return;
        RefreshVisibilitySettings(true);
        Instance = this;
    }

    protected override void OnDestroy()
    {
        if (Instance == this)
            Instance = null;
    }

    public void RefreshVisibilitySettings(bool forceBumpVersion)
    {
        maxVisibleDistance = Math.Max(maxVisibleDistance, 0);
        distanceCheckIntervalFrames = Math.Max(distanceCheckIntervalFrames, 1);
        if (
            !forceBumpVersion
            && Maths.Near(maxVisibleDistance, MaxVisibleDistance)
            && distanceCheckIntervalFrames == DistanceCheckIntervalFrames
        )
            return;
        MaxVisibleDistance = maxVisibleDistance;
        DistanceCheckIntervalFrames = distanceCheckIntervalFrames;
        SettingsVersion++;
    }

    protected override void Start()
    {
        if (startSpawnRepeatingOnStart)
            StartSpawnRepeating();
    }

    protected override void OnDisable() => StopSpawnRepeating();

    public void StartSpawnRepeating() => spawnRoutine ??= Run(FlyOver());

    public void StopSpawnRepeating()
    {
        spawnRoutine?.Stop();
        spawnRoutine = null;
    }

    IEnumerator<Wait> FlyOver()
    {
        while (true)
        {
            SpawnPlane();
            var (a, b) = (SpawnIntervalRange.X, SpawnIntervalRange.Y);
            yield return Wait.Seconds(World.Random.Range(Math.Min(a, b), Math.Max(a, b)));
        }
    }

    public void AddVisiblePoint(PlaneBombPoint? point)
    {
        if (point.Alive() && !VisibleBombPoints.Contains(point))
            VisibleBombPoints.Add(point);
    }

    public void RemoveVisiblePoint(PlaneBombPoint point) => VisibleBombPoints.Remove(point);

    public void SpawnPlane()
    {
        VisibleBombPoints.RemoveAll(static point => !point.Alive());
        if (VisibleBombPoints.Count == 0 || PlaneNames.Count == 0)
            return;
        var point = VisibleBombPoints[World.Random.Range(0, VisibleBombPoints.Count)];
        string name = PlaneNames[World.Random.Range(0, PlaneNames.Count)];
        if (name == "")
            return;
        if (KVR_ObjectPooler.Instance.OrNull() is not { } pool)
        {
            Log.Error("PlaneBombManager SpawnPlane failed. PoolerCenter is null.", this);
            return;
        }
        var heading = Maths.FromEuler(0, World.Random.Range(0f, 360), 0);
        pool.GetPooledObject(
            name,
            plane =>
            {
                if (!point.Alive())
                    return;
                plane.SetPose(point.Object.Position, heading);
                plane.SetActive(true);
            },
            () =>
                Log.Error(
                    $"PlaneBombManager SpawnPlane failed. Could not get pooled object for '{name}'.",
                    this
                )
        );
    }
}
