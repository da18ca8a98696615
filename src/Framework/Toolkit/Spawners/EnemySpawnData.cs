namespace Duskline.Framework;

/// <summary>Who comes in a level's waves, how many and how fast.</summary>
public class EnemySpawnData : Asset
{
    public EnemySpawnInfo EnemySpawnInfo = new();
}

/// <summary>Levels in their order. Behind the last one they start over.</summary>
public class SpawnLevelList
{
    public List<EnemySpawnData> enemySpawnDatas = [];
}

/// <summary>A run of waves. A negative number of waves never ends; other negative numbers set no limit.</summary>
public class EnemySpawnInfo
{
    /// <summary>Each wave after the first waits until it is called.</summary>
    public bool manualWaveTrigger;
    public int maxTotalSpawnedEnemies = -1;

    /// <summary>Alive at once.</summary>
    public int maxTotalActiveEnemies = -1;
    public List<EnemyWeight> enemyWeights = [];
    public RandomizeableFloat initialSpawnDelay = 1;
    public RandomizeableInt waves = 1;
    public RandomizeableInt spawnCountPerWave = 1;
    public RandomizeableFloat delayBetweenWaves = 0.5f;
    public RandomizeableFloat spawnInterval = 0.5f;

    /// <summary>Tells once when so many have come.</summary>
    public int notifyTotalCount = -1;

    /// <summary>Tells once when so many are alive.</summary>
    public int notifyActiveCount = -1;
    public List<WaveOverride> waveOverrides = [];

    /// <summary>What differs in a wave, counted from 0.</summary>
    public WaveOverride? GetWaveOverride(int waveIndex) =>
        waveOverrides.Find(wave => wave.waveIndex == waveIndex + 1);
}

/// <summary>One kind of enemy and how likely he is.</summary>
public class EnemyWeight
{
    public string enemyID = "";
    public float spawnWeight = 1;

    /// <summary>So many in a run at most.</summary>
    public int maxSpawnCount = -1;

    /// <summary>So many alive at once at most.</summary>
    public int maxActive = -1;
}

/// <summary>A wave placed by hand.</summary>
public class WaveOverride
{
    /// <summary>Counted from 1.</summary>
    public int waveIndex = 1;

    /// <summary>Nobody but these; else the usual ones follow them.</summary>
    public bool replaceDefaultSpawns = true;
    public List<WaveOverrideEnemy> enemies = [];

    // Negative ones leave the number to the groups and to the run.

    /// <summary>Counts for this wave when the whole run is counted ahead.</summary>
    public int overrideSpawnCount = -1;
    public float overrideSpawnInterval = -1;
    public float overrideDelayAfterWave = -1;
}

/// <summary>Some of one kind, one after the other.</summary>
public class WaveOverrideEnemy
{
    public string enemyID = "";
    public int count = 1;
    public float preSpawnDelay;
}
