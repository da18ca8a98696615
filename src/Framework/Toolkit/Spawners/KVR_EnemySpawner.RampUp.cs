namespace Duskline.Framework;

/// <summary>For a while others come, in place of the waves.</summary>
public sealed partial class KVR_EnemySpawner
{
    readonly Dictionary<string, int> spawnedCount_RampedUp = [];
    readonly OrderedDictionary<string, float> rampedUpWeights = [];

    public void TriggerRampUp()
    {
        if (spawnCoroutine is null || spawnerFinished || rampedUpEnemySpawnData is not { } data)
            return;
        PauseSpawning();
        spawnCoroutine_RampedUp?.Stop();
        totalSpawned_RampedUp = 0;
        spawnedCount_RampedUp.Clear();
        spawnedEnemies_RampedUp = [];
        spawnCoroutine_RampedUp = Run(RampUp(data.EnemySpawnInfo));
    }

    public void TriggerRampDown()
    {
        if (spawnCoroutine_RampedUp is not null)
            ResumeSpawning();
    }

    IEnumerator<Wait> RampUp(EnemySpawnInfo info)
    {
        yield return Wait.Frame;
        yield return Wait.For(SpawnRampedUpWaves(info));
        spawnCoroutine_RampedUp = null;
        if (info.waves >= 0 && info.maxTotalSpawnedEnemies >= 0)
            Finish();
        else
            ResumeSpawning();
    }

    IEnumerator<Wait> SpawnRampedUpWaves(EnemySpawnInfo info)
    {
        for (int wave = 0; wave < totalWaves; wave++)
        {
            for (int i = 0; i < info.spawnCountPerWave; i++)
            {
                yield return Wait.For(SpawnRampedUp(info));
                if (
                    info.maxTotalSpawnedEnemies >= 0
                    && spawnedCount_RampedUp.Values.Sum() >= info.maxTotalSpawnedEnemies
                )
                    yield break;
                yield return Pause(info.spawnInterval);
            }
            yield return Pause(info.delayBetweenWaves);
        }
    }

    IEnumerator<Wait> SpawnRampedUp(EnemySpawnInfo info)
    {
        while (info.maxTotalSpawnedEnemies < 0 || totalSpawned_RampedUp < info.maxTotalSpawnedEnemies)
        {
            float total = Weigh(info, spawnedCount_RampedUp, rampedUpWeights);
            if (total <= 0)
                yield break;
            if (
                info.maxTotalActiveEnemies is >= 0 and var most && cachedActiveEnemyCount >= most
                || Draw(rampedUpWeights, total) is not { } kind
                || HasEnoughOf(info, kind, spawnedEnemies_RampedUp)
            )
            {
                yield return Pause(checkInterval);
                continue;
            }
            if (FindPoolTag(kind) is not { } tag)
                yield break;
            var place = DrawPosition();
            totalSpawned_RampedUp++;
            pendingSpawns++;
            Request(tag, enemy => WelcomeRampedUp(kind, enemy, place));
            yield break;
        }
    }

    void WelcomeRampedUp(string kind, SceneObject enemy, Vector3 place)
    {
        Place(enemy, place, kind, spawnedEnemies_RampedUp, spawnedCount_RampedUp);
        CheckFinished();
        EnemySpawnedEvent.Raise(enemy);
        EnemySpawnedWithTagEvent.Raise((kind, enemy));
    }
}
