namespace Duskline.Game;

/// <summary>Decides what a fallen enemy drops.</summary>
public sealed partial class RewardsManager : Component
{
    public static RewardsManager? Instance { get; private set; }

    /// <summary>Metres above the fallen enemy.</summary>
    public float spawnYOffset = 1.5f;
    public List<LevelRewardData> levelRewards = [];
    public List<SpawnableItem> distinctRewards = [];
    public float globalSpawnChance = 35;
    public float minSecondsBetweenSpawns = 0.15f;

    [OnReset]
    static void Forget() => Instance = null;

    protected override void Awake() => Instance = this;

    /// <summary>Perhaps drops something where an enemy fell.</summary>
    public void ChooseRewardToSpawn(Vector3 position) { }

    public void RebuildActiveDropsForEnvironment(string environmentId) { }
}
