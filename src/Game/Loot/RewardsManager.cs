namespace Duskline.Game;

/// <summary>
/// Decides what a fallen enemy drops. Every segment has its stock of loot, which lies in portions that go one
/// by one; what the player needs most goes first.
/// </summary>
public sealed partial class RewardsManager : Component
{
    const string Holder = "InGameShootable";

    /// <summary>He gets it first while he has fewer than that.</summary>
    public sealed class GuaranteeData
    {
        public SpawnableItem? item;
        public int checkBelowThisValue;
    }

    /// <summary>What one enemy drops.</summary>
    public sealed record DropChunk(SpawnableItem item, int quantity, float weight);

    public static RewardsManager? Instance { get; private set; }

    /// <summary>Metres above the fallen enemy.</summary>
    public float spawnYOffset = 1.5f;
    public List<LevelRewardData> levelRewards = [];

    /// <summary>These come in one piece, and early.</summary>
    public List<SpawnableItem> distinctRewards = [];

    /// <summary>Percent, while there are more enemies than portions.</summary>
    public float globalSpawnChance = 35;

    /// <summary>One grenade does not rain loot.</summary>
    public float minSecondsBetweenSpawns = 0.15f;
    public List<GuaranteeData> guaranteeList = [];
    [State] public List<DropChunk> activeDrops = [];
    int lastSpawnFrame = -1;
    double lastSpawnTime = -999;
    bool isEnvAreaEnterSubscribed;
    int spawnedForTesting;

    [OnReset]
    static void Forget() => Instance = null;

    protected override void Awake()
    {
        if (this.IsSpare(Instance))
            return;
        Instance = this;
        foreach (var segment in levelRewards)
        foreach (var reward in segment.rewards)
            reward.CalculateDropChance(this);
    }

    protected override void OnEnable()
    {
        Here.When(this, () => GameManager.Instance, Follow);
        FollowRoad();
    }

    void Follow(GameManager game)
    {
        game.OnLevelStart -= LevelStarted;
        game.OnLevelComplete -= LevelStarted;
        game.OnLevelStart += LevelStarted;
        game.OnLevelComplete += LevelStarted;
    }

    protected override void OnDisable()
    {
        if (Here.Game is { } game)
        {
            game.OnLevelStart -= LevelStarted;
            game.OnLevelComplete -= LevelStarted;
        }
        if (isEnvAreaEnterSubscribed && Here.Road is { } road)
            road.EnvAreaEnterAction -= SegmentEntered;
        isEnvAreaEnterSubscribed = false;
    }

    void FollowRoad()
    {
        if (isEnvAreaEnterSubscribed || Here.Road is not { } road)
            return;
        road.EnvAreaEnterAction += SegmentEntered;
        isEnvAreaEnterSubscribed = true;
    }

    void LevelStarted()
    {
        FollowRoad();
        if (CurrentSegment is { } id)
            RebuildActiveDropsForEnvironment(id);
    }

    void SegmentEntered(EnvironmentManager.SpawnedEnvironment entered)
    {
        if (entered.Environment.OrNull()?.ID is { } id && !string.IsNullOrWhiteSpace(id))
            RebuildActiveDropsForEnvironment(id);
    }

    static string? CurrentSegment =>
        Here.Road?.GetCurrentEnvironment().OrNull()?.ID is { } id
        && !string.IsNullOrWhiteSpace(id)
            ? id
            : null;

    public bool IsDistinct(string name)
    {
        foreach (var item in distinctRewards)
            if (item?.Name == name)
                return true;
        return false;
    }

    // Portions.

    /// <summary>Divides what is left of a segment's stock into portions.</summary>
    public void RebuildActiveDropsForEnvironment(string environmentId)
    {
        activeDrops.Clear();
        EnsureVisitState(environmentId);
        foreach (var segment in levelRewards)
            if (string.Equals(segment.level, environmentId, StringComparison.OrdinalIgnoreCase))
            {
                foreach (var reward in segment.rewards)
                    if (reward.item is { } item)
                        Divide(
                            item,
                            Stock(item, reward.quantity) - Given(environmentId, item.Name),
                            reward.dropWeight
                        );
                return;
            }
    }

    /// <summary>The economy makes an item scarcer or more plentiful by a percentage of its name.</summary>
    static int Stock(SpawnableItem item, int quantity) =>
        KVR_EconomyManager.Instance.HasParameter(item.Name)
            ? quantity * KVR_EconomyManager.Instance.GetInt(item.Name) / 100
            : quantity;

    void Divide(SpawnableItem item, int open, float weight)
    {
        if (open <= 0)
            return;
        if (IsDistinct(item.Name))
        {
            activeDrops.Add(new(item, open, weight));
            return;
        }
        int usual = Math.Max(1, open / 4);
        int spread = Math.Max(1, usual / 3);
        float rest = Math.Max(1, open * 0.1f);
        while (open > 0)
        {
            int portion =
                rest >= open
                    ? open
                    : Math.Clamp(World.Random.Range(usual - spread, usual + spread + 1), 1, open);
            activeDrops.Add(new(item, portion, weight));
            open -= portion;
        }
    }

    // Drops.

    /// <summary>Perhaps drops something where an enemy fell.</summary>
    public void ChooseRewardToSpawn(Vector3 position)
    {
        if (
            activeDrops.Count == 0
            || lastSpawnFrame == Clock.Frame
            || Clock.Now - lastSpawnTime < minSecondsBetweenSpawns
            || (Guaranteed() ?? Distinct() ?? Drawn()) is not { } chosen
        )
            return;
        SpawnReward(position, chosen.item, chosen.quantity);
        activeDrops.Remove(chosen);
        lastSpawnFrame = Clock.Frame;
        lastSpawnTime = Clock.Now;
    }

    DropChunk? Guaranteed()
    {
        if (Here.Items?.DefaultInventory is not { } owned)
            return null;
        foreach (var need in guaranteeList)
            if (need.item is { } item && owned.GetQuantity(item.Name) < need.checkBelowThisValue)
                foreach (var chunk in activeDrops)
                    if (string.Equals(chunk.item.Name, item.Name, StringComparison.OrdinalIgnoreCase))
                        return chunk;
        return null;
    }

    DropChunk? Distinct()
    {
        foreach (var chunk in activeDrops)
            if (IsDistinct(chunk.item.Name))
                return chunk;
        return null;
    }

    /// <summary>
    /// By chance; certain as soon as there are enough portions for everybody who still stands.
    /// </summary>
    DropChunk? Drawn()
    {
        if (activeDrops.Count < Standing() && World.Random.Range(0f, 100f) >= globalSpawnChance)
            return null;
        float total = 0;
        foreach (var chunk in activeDrops)
            total += chunk.weight;
        float drawn = World.Random.Range(0f, total);
        float sum = 0;
        foreach (var chunk in activeDrops)
            if (drawn <= (sum += chunk.weight))
                return chunk;
        return null;
    }

    static int Standing()
    {
        int living = 0;
        foreach (var enemy in Here.Game?._enemyLevelManager.OrNull()?._allEnemyList ?? [])
            if (enemy.OrNull() is { _isDead: false })
                living++;
        return Math.Max(1, living);
    }

    public void SpawnReward(SceneObject at, SpawnableItem item, int quantity) =>
        SpawnReward(at.Position, item, quantity);

    public void SpawnReward(Vector3 position, SpawnableItem item, int quantity) =>
        KVR_ObjectPooler.Instance.OrNull()?.GetPooledObject(
            Holder,
            holder =>
            {
                if (CurrentSegment is { } id)
                    Record(id, item.Name, quantity);
                holder.SetActive(true);
                holder.SetPose(position + Vector3.UnitY * spawnYOffset, Quaternion.Identity);
                holder.LocalScale = Vector3.One;
                if (holder.Get<InGameShootable>().OrNull() is not { } find)
                    return;
                find.droppedIn = CurrentSegment;
                find.Initialize(item, quantity, null);
            }
        );

    public void ChooseRewardToSpawn_Test() =>
        ChooseRewardToSpawn(Vector3.UnitX * spawnedForTesting++);
}
