namespace Duskline.Framework;

/// <summary>One wave after the other.</summary>
public sealed partial class KVR_EnemySpawner
{
    bool nextWaveTriggered;

    /// <summary>Lets the next wave come, if one waits for that now.</summary>
    public void TriggerNextWave() => nextWaveTriggered = true;

    bool HasBroughtAll => EnemySpawnInfo.maxTotalSpawnedEnemies is >= 0 and var most && totalSpawned >= most;

    bool AreEnoughAlive =>
        EnemySpawnInfo.maxTotalActiveEnemies is >= 0 and var most && cachedActiveEnemyCount >= most;

    /// <summary>It is known how many will come, so the run has an end.</summary>
    bool HasEnd => EnemySpawnInfo.waves >= 0 && totalSpawnableEnemies >= 0;

    IEnumerator<Wait> SpawnWaves()
    {
        // Whoever is told of the first wave may already stop or restart all this: it must be known by then.
        yield return Wait.Frame;
        for (int i = lastWave; i < totalWaves; i++)
        {
            (lastWave, enemiesSpawnedInWave, enemiesKilledInWave) = (i, 0, 0);
            var wave = EnemySpawnInfo.GetWaveOverride(i);
            enemiesInWave = wave?.enemies.Sum(group => group.count) ?? EnemySpawnInfo.spawnCountPerWave;
            WaveStartedEvent.Raise(i);
            OnWaveStarted.Raise(i + 1, totalWaves);
            var total = TotalWaves > 0 ? $" / {TotalWaves}" : "";
            DebugKVR.Log($"<color=yellow>--- Wave {i + 1}{total} Started ---</color>", Category);
            if (wave is not null)
                yield return Wait.For(SpawnGroups(wave));
            if (wave is { replaceDefaultSpawns: false })
                enemiesInWave += EnemySpawnInfo.spawnCountPerWave;
            if (wave is not { replaceDefaultSpawns: true })
                yield return Wait.For(SpawnDefaultWave());
            Tell(WaveFinishedEvent, OnWaveFinished, i);
            if (HasBroughtAll)
                break;
            lastSpawnedInWave = 0;
            if (EnemySpawnInfo.manualWaveTrigger)
            {
                nextWaveTriggered = false;
                yield return Wait.Until(() => nextWaveTriggered);
            }
            yield return Pause(
                wave is { overrideDelayAfterWave: >= 0 and var own } ? own : EnemySpawnInfo.delayBetweenWaves
            );
        }
        if (HasEnd)
            Finish();
    }

    void Finish()
    {
        spawnerFinished = true;
        spawnCoroutine = null;
        CheckFinished();
    }

    void CheckFinished()
    {
        if (spawnerFinished && pendingSpawns <= 0)
            Tell(SpawningFinishedEvent, OnSpawningFinished);
    }

    /// <summary>A number left to chance is drawn again after each batch, and may ask for more.</summary>
    IEnumerator<Wait> SpawnDefaultWave()
    {
        for (int i = lastSpawnedInWave; i < EnemySpawnInfo.spawnCountPerWave; )
        {
            lastSpawnedInWave = i;
            yield return Wait.For(SpawnBatch(EnemySpawnInfo.spawnCountPerWave - i));
            i = EnemySpawnInfo.spawnCountPerWave + 1;
            if (HasBroughtAll)
                yield break;
        }
    }

    IEnumerator<Wait> SpawnBatch(int count)
    {
        while (count > 0 && !HasBroughtAll)
        {
            if (cachedTotalWeight <= 0)
                cachedTotalWeight = Weigh(EnemySpawnInfo, spawnedCount, cachedWeights);
            if (cachedTotalWeight <= 0 && HasEnd)
                yield break;
            if (AreEnoughAlive || Draw(cachedWeights, cachedTotalWeight) is not { } kind || HasEnoughOf(kind))
            {
                yield return Pause(checkInterval);
                CheckActive();
                continue;
            }
            yield return Wait.For(Run(SpawnOne(kind)));
            count--;
            // At least a frame: never two in one.
            yield return Pause(EnemySpawnInfo.spawnInterval);
        }
    }

    bool HasEnoughOf(string kind) => HasEnoughOf(EnemySpawnInfo, kind, spawnedEnemies);

    IEnumerator<Wait> SpawnGroups(WaveOverride wave)
    {
        float interval =
            wave.overrideSpawnInterval >= 0 ? wave.overrideSpawnInterval : EnemySpawnInfo.spawnInterval;
        foreach (var group in wave.enemies)
        {
            if (group.enemyID == "")
                continue;
            if (group.preSpawnDelay > 0)
                yield return Pause(group.preSpawnDelay);
            for (int i = 0; i < group.count; i++)
            {
                while (AreEnoughAlive)
                {
                    yield return Pause(checkInterval);
                    CheckActive();
                }
                if (HasBroughtAll)
                    yield break;
                yield return Wait.For(Run(SpawnOne(group.enemyID)));
                yield return Pause(interval);
            }
        }
    }
}
