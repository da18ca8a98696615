namespace Duskline.Framework;

/// <summary>What happens in a run, for content and for code. Content hears it first.</summary>
public sealed partial class KVR_EnemySpawner
{
    public SceneEvent SpawnningStartedEvent = new();

    /// <summary>A second later.</summary>
    public SceneEvent SpawnningStartedLate1Event = new();
    public SceneEvent<SceneObject> EnemySpawnedEvent = new();
    public SceneEvent<(string, SceneObject)> EnemySpawnedWithTagEvent = new();

    /// <summary>All who were still to come have come.</summary>
    public SceneEvent SpawningFinishedEvent = new();
    public SceneEvent SpawningStoppedEvent = new();
    public SceneEvent AllEnemiesDeadEvent = new();

    /// <summary>Gives the wave, counted from 0.</summary>
    public SceneEvent<int> WaveStartedEvent = new();
    public SceneEvent<int> WaveFinishedEvent = new();
    public SceneEvent SpawnedEnemiesExceededThresholdEvent = new();
    public SceneEvent ActiveEnemiesExceededThresholdEvent = new();
    public SceneEvent<int> CurrentSpawnedEnemiesEvent = new();
    public SceneEvent<int> CurrentActiveEnemiesEvent = new();
    public SceneEvent<bool> EnemiesActiveEvent = new();

    /// <summary>Every start forgets who listens here; <see cref="OnAllEnemiesDead"/> keeps them.</summary>
    public event Action? AllEnemiesKilled;

    /// <summary>Each kill but the last.</summary>
    public event Action<int>? TotalEnemiesKilled;
    public event Action<SceneObject>? OnEnemySpawned;
    public event Action<string, SceneObject>? OnEnemySpawnedWithTag;
    public event Action<bool>? OnSpawnerActiveStateChanged;
    public event Action? OnAllSpawnersFinished;
    public event Action? OnSpawningStarted;
    public event Action? OnSpawningStartedLate1;
    public event Action? OnSpawningFinished;
    public event Action? OnSpawningStopped;
    public event Action? OnAllEnemiesDead;

    /// <summary>Gives the wave, counted from 1, and how many there are, or <see cref="Endless"/>.</summary>
    public event Action<int, int>? OnWaveStarted;

    /// <summary>Gives the wave, counted from 0.</summary>
    public event Action<int>? OnWaveFinished;
    public event Action? OnSpawnedEnemiesExceededThreshold;
    public event Action? OnActiveEnemiesExceededThreshold;
    public event Action<int>? OnCurrentSpawnedEnemies;
    public event Action<int>? OnCurrentActiveEnemies;
    public event Action<bool>? OnEnemiesActive;

    static void Tell(SceneEvent content, Action? code)
    {
        content.Raise();
        code.Raise();
    }

    static void Tell<T>(SceneEvent<T> content, Action<T>? code, T value)
    {
        content.Raise(value);
        code.Raise(value);
    }
}
