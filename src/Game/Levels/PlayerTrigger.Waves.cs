namespace Duskline.Game;

/// <summary>Those who keep taking the places of the fallen while the player stays.</summary>
public sealed partial class PlayerTrigger
{
    /// <summary>The first soldier of a wave with his order.</summary>
    public readonly record struct FriendlyWaveSpawnEntry(EnemyController Controller, EnemyWaveSpawnData Data);

    [State] public List<EnemyController> SpawnedFriendlyWaveControllersTemp = [];
    [State] public List<EnemyController> SpawnedEnemyWaveControllersTemp = [];
    [State] public List<FriendlyWaveSpawnEntry> SpawnedFriendlyWaveSpawnEntries = [];
    [State] public int pendingFriendlyWaveInitialSpawns;
    Routine? waveSpawnCoroutine;

    void RequestFirstOfWave(EnemyWaveSpawnData data)
    {
        pendingFriendlyWaveInitialSpawns++;
        SpawnAndSetupCharacter(
            data,
            false,
            ally =>
            {
                SpawnedFriendlyWaveControllersTemp.Add(ally);
                SpawnedFriendlyWaveSpawnEntries.Add(new(ally, data));
            },
            _ => pendingFriendlyWaveInitialSpawns--
        );
    }

    IEnumerator<Wait> ActivateWaveSpawnExtraEnemies()
    {
        EnemyWaveSpawnData[] waves = [.. _friendlyWaveSpawnDatas];
        yield return Wait.Until(() => IsPlayerExit || pendingFriendlyWaveInitialSpawns == 0);
        foreach (var (ally, data) in SpawnedFriendlyWaveSpawnEntries.ToArray())
        {
            if (!ally.Alive())
                continue;
            AssignEnemySpawnAnim(ally, data);
            yield return Wait.Seconds(data.SpawnDelay);
            if (!ally.Alive())
                continue;
            ActivateSpawnedEnemy(ally, data);
            SetupForWaveCoverQueue(data.CoverPoint.OrNull()?.Get<WaveCoverPoint>(), ally);
        }
        foreach (var wave in waves)
            Run(SpawnWaveRoutine(wave));
    }

    IEnumerator<Wait> SpawnWaveRoutine(EnemyWaveSpawnData data)
    {
        if (data.CoverPoint.OrNull()?.Get<WaveCoverPoint>().OrNull() is not { } post)
            yield break;
        while (!IsPlayerExit)
        {
            yield return Wait.Seconds(data.SpawnInterval);
            if (post.isOccupied || post.willBeOccupied || IsPlayerExit)
                continue;
            post.Queued();
            SpawnAndSetupCharacter(
                data,
                false,
                ally =>
                {
                    SpawnedFriendlyWaveControllersTemp.Add(ally);
                    AssignEnemySpawnAnim(ally, data);
                    ActivateSpawnedEnemy(ally, data);
                    SetupForWaveCoverQueue(post, ally);
                },
                succeeded =>
                {
                    if (!succeeded)
                        post.UnQueued();
                }
            );
        }
    }

    /// <summary>One more enemy runs to a free place, and has to die here like the others.</summary>
    internal void Reinforce(WaveRaider raider, Action<EnemyController> onCome, Action onNobody)
    {
        if (Player.OrNull() is not { } player || FindFreePost(raider.Crouch).OrNull() is not { } post)
        {
            onNobody();
            return;
        }
        var data = new EnemySpawnerData
        {
            prefabName = raider.Prefab,
            ReadyEnemyCharacter = raider.Outfit,
            SpawnPoint = raider.Object,
            CoverPoint = post.Object,
            Crouch = post.Crouch,
            SpawnDelay = 0,
        };
        post.Queued();
        SpawnAndSetupCharacter(
            data,
            true,
            enemy =>
            {
                Enlist(enemy, player);
                onCome(enemy);
            },
            succeeded =>
            {
                if (succeeded)
                    return;
                post.UnQueued();
                onNobody();
            }
        );
    }

    WaveCoverPoint? FindFreePost(bool crouch)
    {
        var posts = new List<WaveCoverPoint>();
        Object.GetAllInChildren(posts);
        posts.RemoveAll(post =>
            post.isOccupied
            || post.willBeOccupied
            || _friendlyWaveSpawnDatas.Exists(ours => ours.CoverPoint == post.Object)
        );
        return posts.MinBy(post => post.Crouch != crouch);
    }

    void SetupForWaveCoverQueue(WaveCoverPoint? post, EnemyController? ally)
    {
        if (!post.Alive() || !ally.Alive())
            return;
        post.Queued();
        ally.EnemyDeadEvent.Add(post.Unoccupy);
        ally.OnDestinationReached(post.Occupy);
        if (Player.OrNull() is { } player)
            LeaveBehind(player, ally);
    }

    /// <summary>Once the player is some stops further, the ally has done his part.</summary>
    void LeaveBehind(PlayerManager player, EnemyController ally)
    {
        player.OnEnteredTriggerAction += Check;
        ally.EnemyDeadEvent.Add(Forget);
        ally.EnemyDestroyedEvent.Add(Forget);

        void Forget()
        {
            if (player.Alive())
                player.OnEnteredTriggerAction -= Check;
        }

        void Check(PlayerTrigger _)
        {
            int place =
                this.Alive() && enemyLevelManager.Alive()
                    ? enemyLevelManager._playerTrigger.IndexOf(this)
                    : -1;
            if (place >= 0 && place - player._playerTriggerIndex >= -cleanUpPreviousFriendlies)
                return;
            Forget();
            if (ally.Alive())
                ally.DestroyThis();
        }
    }
}
