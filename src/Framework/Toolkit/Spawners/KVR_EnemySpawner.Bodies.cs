namespace Duskline.Framework;

/// <summary>One enemy: his kind, his place, his way out of the pool.</summary>
public sealed partial class KVR_EnemySpawner
{
    /// <summary>How many of each kind have come, alive or not.</summary>
    readonly Dictionary<string, int> spawnedCount = [];

    /// <summary>How likely each kind is now. Weighed anew when somebody has come.</summary>
    readonly OrderedDictionary<string, float> cachedWeights = [];
    float cachedTotalWeight;
    int nextSpawnPointIndex;
    bool activeThresholdExceeded;
    bool spawnedThresholdExceeded;

    /// <summary>Leaves out the kinds of which all have come.</summary>
    static float Weigh(
        EnemySpawnInfo info,
        Dictionary<string, int> counts,
        OrderedDictionary<string, float> weights
    )
    {
        weights.Clear();
        foreach (var kind in info.enemyWeights)
            if (kind.maxSpawnCount < 0 || counts.GetValueOrDefault(kind.enemyID) < kind.maxSpawnCount)
                weights[kind.enemyID] = weights.GetValueOrDefault(kind.enemyID) + kind.spawnWeight;
        return weights.Values.Sum();
    }

    static string? Draw(OrderedDictionary<string, float> weights, float total)
    {
        float drawn = World.Random.Range(0, total);
        string? first = null;
        foreach (var (kind, weight) in weights)
        {
            if (weight <= 0)
                continue;
            if (drawn < weight)
                return kind;
            drawn -= weight;
            first ??= kind;
        }
        return first;
    }

    static bool HasEnoughOf(EnemySpawnInfo info, string kind, Dictionary<string, List<SceneObject>> alive) =>
        info.enemyWeights.Find(one => one.enemyID == kind) is { maxActive: >= 0 and var most }
        && (alive.GetValueOrDefault(kind)?.Count ?? 0) >= most;

    /// <summary>Runs by itself: who is on his way comes, even if the waves stop meanwhile.</summary>
    IEnumerator<Wait> SpawnOne(string kind)
    {
        var place = nextSpawnPosition;
        if (FindPoolTag(kind) is not { } tag)
            yield break;
        int mine = run;
        totalSpawned++;
        enemiesSpawnedInWave++;
        pendingSpawns++;
        if (spawnVfx.vfxName != "")
            KVR_VFXSpawner.Spawn(spawnVfx, effect => effect.Position = place + spawnVfx.positionOffset);
        if (spawnVfxDelay > 0)
            yield return Pause(spawnVfxDelay);
        if (mine != run)
            yield break;
        Request(tag, enemy => Welcome(kind, enemy, place));
        if (enemiesInWave > 0 && enemiesSpawnedInWave >= enemiesInWave)
            yield break;
        PrepareNextPosition();
        if (beforeSpawnVfxDelay > 0)
            yield return Pause(beforeSpawnVfxDelay);
    }

    string? FindPoolTag(string kind)
    {
        if (KVR_SpawnerConfig.GetGlobalPoolTag(kind) is { Length: > 0 } tag)
            return tag;
        DebugKVR.LogError($"{Name} No pool tag defined for ID: {kind} in KVR_SpawnerConfig", context: this);
        return null;
    }

    /// <summary>A pool that is empty must not keep the run from ending.</summary>
    void Request(string tag, Action<SceneObject> onDelivered)
    {
        int mine = run;
        if (KVR_ObjectPooler.Instance.OrNull() is { } pool)
            pool.GetPooledObject(tag, enemy => Settle(() => onDelivered(enemy)), () => Settle(CheckFinished));
        else
            Settle(CheckFinished);

        void Settle(Action rest)
        {
            if (!this.Alive() || mine != run)
                return;
            pendingSpawns--;
            rest();
        }
    }

    void Welcome(string kind, SceneObject enemy, Vector3 place)
    {
        Place(enemy, place, kind, spawnedEnemies, spawnedCount);
        CheckFinished();
        Tell(CurrentSpawnedEnemiesEvent, OnCurrentSpawnedEnemies, totalSpawned);
        TellActive();
        if (HasReached(EnemySpawnInfo.notifyTotalCount, totalSpawned, ref spawnedThresholdExceeded))
            Tell(SpawnedEnemiesExceededThresholdEvent, OnSpawnedEnemiesExceededThreshold);
        if (HasReached(EnemySpawnInfo.notifyActiveCount, cachedActiveEnemyCount, ref activeThresholdExceeded))
            Tell(ActiveEnemiesExceededThresholdEvent, OnActiveEnemiesExceededThreshold);
        EnemySpawnedEvent.Raise(enemy);
        EnemySpawnedWithTagEvent.Raise((kind, enemy));
        OnEnemySpawned.Raise(enemy);
        OnEnemySpawnedWithTag.Raise(kind, enemy);
    }

    static bool HasReached(int threshold, int count, ref bool told) =>
        !told && threshold > 0 && count >= threshold && (told = true);

    void Place(
        SceneObject enemy,
        Vector3 place,
        string kind,
        Dictionary<string, List<SceneObject>> alive,
        Dictionary<string, int> counts
    )
    {
        enemy.SetActive(true);
        enemy.Position = place;
        if (!alive.TryGetValue(kind, out var band))
            alive.Add(kind, band = []);
        band.Add(enemy);
        cachedActiveEnemyCount++;
        counts[kind] = counts.GetValueOrDefault(kind) + 1;
        cachedTotalWeight = 0;
    }

    void PrepareNextPosition()
    {
        nextSpawnPosition = DrawPosition();
        if (beforeSpawnVfx.vfxName != "")
            KVR_VFXSpawner.Spawn(beforeSpawnVfx, effect =>
                effect.Position = nextSpawnPosition + beforeSpawnVfx.positionOffset
            );
    }

    /// <summary>Around the next point in turn, or around this object if there is none.</summary>
    Vector3 DrawPosition()
    {
        var point = Object;
        if (enemySpawnTransforms.Count > 0)
        {
            nextSpawnPointIndex %= enemySpawnTransforms.Count;
            point = enemySpawnTransforms[nextSpawnPointIndex++].OrNull() ?? Object;
        }
        return KVR_Math.GetPositionAroundObject(point, spawnRadius);
    }
}
