namespace Duskline.Framework;

/// <summary>For buttons and events of a scene.</summary>
public sealed partial class KVR_EnemySpawner
{
    public void PauseSpawning()
    {
        spawnCoroutine?.Stop();
        paused = true;
    }

    /// <summary>The wave that was stopped begins anew.</summary>
    public void ResumeSpawning()
    {
        spawnCoroutine_RampedUp?.Stop();
        spawnCoroutine_RampedUp = null;
        if (paused && spawnerStarted && !spawnerFinished)
            StartWaves();
        paused = false;
    }

    void StartWaves()
    {
        spawnCoroutine?.Stop();
        spawnCoroutine = Run(SpawnWaves());
    }

    /// <summary>Nobody more comes; who is here stays.</summary>
    public void StopSpawning()
    {
        startCoroutine?.Stop();
        spawnCoroutine?.Stop();
        spawnCoroutine_RampedUp?.Stop();
        paused = true;
        OnSpawningStopped.Raise();
        SpawningStoppedEvent.Raise();
        pendingSpawns = 0;
        Finish();
    }

    /// <summary>Takes the wave's enemies and kills off the run's, as for a wave that will be played again.</summary>
    public void ResetCurrentWave()
    {
        totalKilled -= enemiesKilledInWave;
        totalSpawned -= enemiesSpawnedInWave;
        enemiesKilledInWave = enemiesSpawnedInWave = 0;
    }

    // To try out a level.

    public void IncreaseWaveTEST()
    {
        if (!spawnerStarted)
        {
            DebugKVR.LogWarning("Spawner has not started yet. Call StartSpawning first.", Category, this);
            return;
        }
        enemiesSpawnedInWave = lastSpawnedInWave = 0;
        lastWave++;
        // Paused, it comes when the waves go on.
        if (spawnCoroutine is not null && !paused)
            StartWaves();
        DebugKVR.Log($"<color=yellow>[TEST] Increased to Wave {CurrentWave}</color>", Category);
    }

    public void TestSpawnEnemy(string enemyID) => Run(SpawnOne(enemyID));
}
