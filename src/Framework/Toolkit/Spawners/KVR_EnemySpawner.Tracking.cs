namespace Duskline.Framework;

/// <summary>Who is still alive. Nobody reports a death: one look after the other finds them.</summary>
public sealed partial class KVR_EnemySpawner
{
    /// <summary>As of the last look, and who has come since.</summary>
    int cachedActiveEnemyCount;
    bool allDeadTold;

    IEnumerator<Wait> WatchEnemies()
    {
        while (!spawnerFinished || cachedActiveEnemyCount > 0 || pendingSpawns > 0)
        {
            CheckActive();
            TellActive();
            yield return Pause(checkInterval);
        }
        // Fewer came than was expected, or nobody knew how many: no kill was the last one.
        if (!allDeadTold)
            TellAllDead();
    }

    void CheckActive()
    {
        int killed = 0;
        int alive = 0;
        Count(spawnedEnemies);
        Count(spawnedEnemies_RampedUp);
        for (; killed > 0; killed--)
            CountKill();
        cachedActiveEnemyCount = alive;

        void Count(Dictionary<string, List<SceneObject>> enemies)
        {
            foreach (var band in enemies.Values)
            {
                killed += band.RemoveAll(static enemy => enemy.OrNull() is not { ActiveSelf: true });
                alive += band.Count;
            }
        }
    }

    void CountKill()
    {
        totalKilled++;
        enemiesKilledInWave++;
        TellActive();
        if (
            totalSpawnableEnemies > 0 && totalKilled >= totalSpawnableEnemies
            || spawnerFinished && cachedActiveEnemyCount <= 0 && pendingSpawns <= 0
        )
            TellAllDead();
        else
            TotalEnemiesKilled.Raise(totalKilled);
    }

    void TellActive() => Tell(CurrentActiveEnemiesEvent, OnCurrentActiveEnemies, cachedActiveEnemyCount);

    void TellAllDead()
    {
        allDeadTold = true;
        AllEnemiesKilled.Raise();
        Tell(AllEnemiesDeadEvent, OnAllEnemiesDead);
        Tell(EnemiesActiveEvent, OnEnemiesActive, false);
        OnAllSpawnersFinished.Raise();
    }
}
