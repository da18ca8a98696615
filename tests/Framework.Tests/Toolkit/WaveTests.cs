using Duskline.Framework;

namespace Duskline.Tests.Toolkit;

public sealed class WaveTests : IDisposable
{
    readonly Shelf shelf = new();
    readonly ObjectPoolItem sparks = new() { objectToPool = Assets.Load<Template>("effects/spark") };
    readonly KVR_EnemySpawner spawner;

    /// <summary>Who came and was not killed, first come first.</summary>
    readonly List<SceneObject> alive = [];

    /// <summary>Everything that was told, in order.</summary>
    readonly List<string> told = [];

    public WaveTests()
    {
        World.New("Pool").Add<KVR_ObjectPooler>().itemsToPool.Add(sparks);
        spawner = World.New("Waves").Add<KVR_EnemySpawner>();
        (spawner.beforeSpawnVfxDelay, spawner.spawnVfxDelay, spawner.checkInterval) = (0, 0, 0.1f);
        spawner.EnemySpawnedEvent.Add(alive.Add);
        spawner.WaveStartedEvent.Add(wave => told.Add($"wave {wave}"));
        spawner.OnWaveStarted += (wave, total) => told.Add($"{wave}/{total}");
        spawner.SpawningFinishedEvent.Add(() => told.Add("finished"));
        spawner.OnAllEnemiesDead += () => told.Add("all dead");
    }

    public void Dispose() => shelf.Dispose();

    static EnemyWeight Kind(string id = "Spark", int most = -1, int atOnce = -1) =>
        new()
        {
            enemyID = id,
            maxSpawnCount = most,
            maxActive = atOnce,
        };

    static EnemySpawnInfo Waves(int waves, int count, params List<EnemyWeight> kinds) =>
        new()
        {
            waves = waves,
            spawnCountPerWave = count,
            enemyWeights = kinds is [] ? [Kind()] : kinds,
            spawnInterval = 0,
            delayBetweenWaves = 0.2f,
        };

    void Play(EnemySpawnInfo info, float seconds = 4)
    {
        spawner.StartSpawning(info);
        shelf.Game.Run(seconds);
    }

    void Kill(int count)
    {
        foreach (var enemy in alive[..count])
            enemy.SetActive(false);
        alive.RemoveRange(0, count);
        shelf.Game.Run(0.3f);
    }

    [Fact]
    public void Waves_come_one_after_the_other_and_the_last_kill_is_told()
    {
        Play(Waves(3, 5));
        Assert.Equal(["wave 0", "1/3", "wave 1", "2/3", "wave 2", "3/3", "finished"], told);
        Assert.Equal((15, 15, 3), (alive.Count, spawner.totalSpawnableEnemies, spawner.CurrentWave));

        told.Clear();
        spawner.OnCurrentActiveEnemies += count => told.Add($"{count} alive");
        spawner.TotalEnemiesKilled += kills => told.Add($"{kills} killed");
        Kill(2);
        Assert.Equal(
            ["15 alive", "1 killed", "15 alive", "2 killed", "13 alive"],
            told.SkipWhile((_, i) => told[i + 1] == "15 alive").Take(5)
        );
        Kill(13);
        Assert.Equal(["14 killed", "all dead"], told.Where(word => !word.EndsWith("alive")).TakeLast(2));
    }

    [Theory]
    [InlineData(5, 0, -1, 5)]
    [InlineData(5, -1, -1, 6)] // one kind without limit: the waves say how many
    [InlineData(-1, -1, -1, 6)]
    [InlineData(5, 5, 4, 4)]
    public void Knows_ahead_how_many_will_come(int first, int second, int most, int expected)
    {
        var info = Waves(3, 2, Kind(most: first), Kind("Ember", second));
        info.maxTotalSpawnedEnemies = most;
        spawner.StartSpawning(info);
        Assert.Equal(expected, spawner.totalSpawnableEnemies);
        info.waves = -1;
        spawner.StartSpawning(info);
        Assert.Equal(most < 0 && second < 0 ? -1 : expected, spawner.totalSpawnableEnemies);
    }

    [Fact]
    public void Waves_without_end_keep_to_their_limits()
    {
        var info = Waves(-1, 3, Kind(most: 2), Kind("Ember", atOnce: 1));
        info.maxTotalSpawnedEnemies = 4;
        Play(info);
        Assert.Equal(3, alive.Count);
        Assert.Equal((0, $"1/{int.MaxValue}"), (spawner.TotalWaves, told[1]));
        Assert.Equal((2, 1), (spawner.spawnedEnemies["Spark"].Count, spawner.spawnedEnemies["Ember"].Count));
        spawner.spawnedEnemies["Ember"][0].SetActive(false);
        shelf.Game.Run(1);
        Assert.Equal((4, false), (spawner.totalSpawned, spawner.spawnerFinished));
    }

    [Fact]
    public void A_wave_placed_by_hand_comes_in_its_order_and_the_next_one_waits_to_be_called()
    {
        var info = Waves(2, 1);
        info.manualWaveTrigger = true;
        info.waveOverrides =
        [
            new()
            {
                replaceDefaultSpawns = false,
                overrideSpawnCount = 4,
                enemies = [new() { enemyID = "Ember", count = 2 }, new(), new() { enemyID = "Nobody" }],
            },
        ];
        spawner.OnEnemySpawnedWithTag += (kind, _) => told.Add(kind);
        spawner.TriggerNextWave();
        Play(info);
        shelf.Game.Log.Expect("[KVR_EnemySpawner] No pool tag defined for ID: Nobody in KVR_SpawnerConfig");
        Assert.Equal(["wave 0", "1/2", "Ember", "Ember", "Spark"], told);
        Assert.Equal(5, spawner.totalSpawnableEnemies);
        spawner.TriggerNextWave();
        shelf.Game.Run(1);
        Assert.Equal(4, spawner.totalSpawned);
    }

    [Fact]
    public void Enemies_that_the_pool_refuses_hold_up_nobody()
    {
        sparks.maxPoolAmount = 2;
        Play(Waves(1, 3));
        Kill(2);
        shelf.Game.Run(0.5f);
        Assert.Equal(["wave 0", "1/1", "finished", "all dead"], told);
    }

    [Fact]
    public void A_wave_begins_anew_after_a_pause_and_the_old_one_does_not_go_on()
    {
        var info = Waves(1, 3);
        info.spawnInterval = 1;
        Play(info, 1.5f);
        Assert.Single(alive);
        spawner.PauseSpawning();
        spawner.ResetCurrentWave();
        spawner.ResumeSpawning();
        shelf.Game.Run(5);
        Assert.Equal((4, 3), (alive.Count, spawner.totalSpawned));
        Assert.Equal(["wave 0", "1/1", "wave 0", "1/1", "finished"], told);
    }

    [Fact]
    public void A_wave_skipped_to_during_a_pause_waits_for_its_end()
    {
        spawner.StartSpawning(Waves(3, 2));
        shelf.Game.Until(() => told.Count == 2);
        spawner.PauseSpawning();
        int come = alive.Count;
        spawner.IncreaseWaveTEST();
        shelf.Game.Run(1);
        Assert.Equal((come, "1/3"), (alive.Count, told[^1]));
        spawner.ResumeSpawning();
        shelf.Game.Run(3);
        Assert.Equal(["wave 0", "1/3", "wave 1", "2/3", "wave 2", "3/3", "finished"], told);
    }

    [Fact]
    public void A_new_run_takes_the_place_of_the_old_one_even_from_within()
    {
        var next = Waves(1, 1);
        spawner.WaveStartedEvent.Add(wave =>
        {
            if (wave == 1)
                spawner.StartSpawning(next);
        });
        spawner.spawnVfxDelay = 0.3f;
        Play(Waves(5, 2), 8);
        Assert.Equal((3, 1, 1), (alive.Count, spawner.totalSpawned, spawner.enemiesInWave));
        Assert.Equal("finished", told[^1]);

        spawner.StopSpawning();
        spawner.TriggerRampUp();
        shelf.Game.Run(1);
        Assert.Equal(3, alive.Count);
    }

    [Fact]
    public void Others_come_for_a_while_then_the_waves_go_on()
    {
        var storm = Waves(-1, 2, Kind("Ember"));
        storm.maxTotalSpawnedEnemies = 4;
        spawner.rampedUpEnemySpawnData = new() { EnemySpawnInfo = storm };
        var info = Waves(3, 1);
        info.delayBetweenWaves = 1;
        Play(info, 1.5f);
        spawner.TriggerRampUp();
        shelf.Game.Until(() => alive.Count == 5);
        Assert.Equal((1, 4), (spawner.totalSpawned, spawner.spawnedEnemies_RampedUp["Ember"].Count));
        shelf.Game.Run(5);
        Assert.Equal((4, false), (spawner.totalSpawned, spawner.paused));

        storm.waves = 1;
        Play(info, 1.5f);
        spawner.TriggerRampUp();
        shelf.Game.Run(1);
        Assert.Equal((1, true), (spawner.totalSpawned, spawner.spawnerFinished));
    }

    [Fact]
    public void Levels_behind_the_last_start_over_and_a_wrong_list_is_told()
    {
        spawner.StartSpawningLevel(1);
        shelf.Game.Log.Expect("[KVR_EnemySpawner] No spawn levels defined!");
        spawner.spawnLevels = [new() { enemySpawnDatas = [new(), new(), new()] }, new()];
        foreach (var (level, index) in (ReadOnlySpan<(int, int)>)[(0, 0), (-2, 0), (3, 2), (4, 0), (5, 1)])
        {
            spawner.StartSpawningLevel(level);
            Assert.Same(spawner.spawnLevels[0].enemySpawnDatas[index].EnemySpawnInfo, spawner.EnemySpawnInfo);
        }
        spawner.LevelListIndex = 7;
        spawner.StartSpawningLevel(1);
        shelf.Game.Log.Expect("Effective Level List Index 7 is out of range! Resetting to 0.");
        spawner.LevelListIndex = 1;
        spawner.StartSpawningLevel(1);
        shelf.Game.Log.Expect("Selected spawn level list at index 1 is empty or null!");
    }

    [Fact]
    public void They_appear_around_the_scenes_points_in_turn()
    {
        var points = World.New("Points").Add<KVR_SpawnLocation>();
        points.SpawnLocations = [World.New("A"), World.New("B")];
        points.SpawnLocations[1].Position = new(10, 2, 0);
        Play(Waves(1, 4));
        Assert.Equal([0, 2, 0, 2], alive.Select(enemy => enemy.Position.Y));
        Assert.All(alive, enemy => Assert.True(enemy.Position.X is < 1 or > 9));
    }

    [Fact]
    public void Numbers_left_to_chance_are_drawn_at_each_reading()
    {
        var whole = new RandomizeableInt { randomize = true, valueVector = new(2.9f, 4.7f) };
        shelf.Game.Random.Next(0, 1, 0.5f);
        Assert.Equal([2, 3], (int[])[whole, whole]);
        Assert.Equal(
            0.35f,
            new RandomizeableFloat { randomize = true, valueVector = new(0.2f, 0.5f) },
            0.001f
        );
        Assert.Equal(["Spark", "Ember", "Ghost"], KVR_SpawnerConfig.GetGlobalEnemyIDs());
    }

    [Fact]
    public void A_board_counts_the_dead_and_the_waves()
    {
        var bar = World.New("Bar");
        bar.SetActive(false);
        var (kills, waves) = (bar.Add<KVR_EnemySpawnerSlider>(), bar.Add<KVR_WaveUI>());
        (kills.slider, kills.text) = (bar.Add<Slider>(), World.New("Kills").Add<Text>());
        waves.waveText = World.New("Wave").Add<Text>();
        bar.SetActive(true);
        Assert.Equal(("0/0", "0/0"), (kills.text.Text, waves.waveText.Text));
        Play(Waves(5, 2), 6);
        Kill(3);
        shelf.Game.Run(1);
        Assert.Equal(("3/10", "5/5"), (kills.text.Text, waves.waveText.Text));
        Assert.Equal(0.3f, kills.slider.Share, 0.01f);

        kills.displayeType = DisplayeType.WaveEnemies;
        spawner.StartSpawning(Waves(-1, 2));
        shelf.Game.Until(() => spawner.CurrentWave == 4);
        Assert.Equal(("0/2", "4"), (kills.text.Text, waves.waveText.Text));

        World.Destroy(spawner);
        bar.SetActive(false);
        bar.SetActive(true);
        Assert.Equal("0/0", kills.text.Text);
    }
}
