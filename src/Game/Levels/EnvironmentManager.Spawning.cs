namespace Duskline.Game;

/// <summary>Building and releasing, one job after the other.</summary>
public sealed partial class EnvironmentManager
{
    /// <summary>Seconds. A new segment keeps its first frames busy enough.</summary>
    const float QuietAfterSpawn = 2;

    readonly Queue<Func<IEnumerator<Wait>>> spawnJobs = [];
    readonly List<Collider> colliders = [];
    bool isProcessingJobs;

    void EnqueueJob(Func<IEnumerator<Wait>> job)
    {
        spawnJobs.Enqueue(job);
        if (!isProcessingJobs)
            Run(ProcessJobs());
    }

    IEnumerator<Wait> ProcessJobs()
    {
        isProcessingJobs = true;
        try
        {
            // Each for itself: one that fails must not take those after it along.
            while (spawnJobs.TryDequeue(out var job))
                yield return Wait.For(Run(job()));
        }
        finally
        {
            isProcessingJobs = false;
        }
    }

    public void SpawnNextEnvironment() => EnqueueJob(SpawnNextFromTail);

    public void SpawnEnvironmentWithId(string id)
    {
        if (!string.IsNullOrWhiteSpace(id))
            EnqueueJob(() => SpawnByIdFlow(id));
    }

    /// <summary>
    /// Has the road ahead ready before the soldier gets there. Asked at the last chest of a segment.
    /// </summary>
    internal void EnsureNextEnvironmentSpawnedForCurrent()
    {
        if (ResolveCurrentNode() is not { } node || isEnsuringCurrentNextEnvironment)
            return;
        if (GetForwardCount(node) >= ForwardTarget)
            return;
        currentNode = node;
        isEnsuringCurrentNextEnvironment = true;
        EnqueueJob(EnsureNextEnvironmentSpawnedForCurrentFlow);
    }

    int ForwardTarget => Math.Max(1, initialSpawnCount);

    static int GetForwardCount(LinkedListNode<SpawnedEnvironment>? node)
    {
        int count = 0;
        while ((node = node?.Next) is not null)
            count++;
        return count;
    }

    static int GetBehindCount(LinkedListNode<SpawnedEnvironment>? node)
    {
        int count = 0;
        while ((node = node?.Previous) is not null)
            count++;
        return count;
    }

    IEnumerator<Wait> SpawnInitialEnvironments(int firstIndex, Action? spawnCompleted)
    {
        int run = chain;
        // A segment that cannot be built must not end the game: once more, then the ones after it.
        for (
            int attempt = 0;
            attempt <= levelList.Count && spawnedQueue.Count == 0 && run == chain;
            attempt++
        )
        {
            if (attempt > 1)
                firstIndex = GetClampedLevel(firstIndex + 1);
            yield return Wait.For(SpawnAtTransform(levelList[firstIndex], firstIndex, StartPose));
        }
        if (run != chain)
            yield break;
        currentLevel = firstIndex;
        PlayerPrefsKVR.SetInt(SaveKey, firstIndex);
        currentNode = spawnedQueue.First;
        SaveCurrentPlayerSpawnPosition();
        for (int i = 1; i < ForwardTarget && run == chain; i++)
            yield return Wait.For(SpawnNextFromTail());
        if (run != chain)
            yield break;
        if (currentNode is not null)
            FirstEnvSpawnedAction.Raise(currentNode.Value);
        spawnCompleted.Raise();
    }

    IEnumerator<Wait> EnsureNextEnvironmentSpawnedForCurrentFlow()
    {
        int run = chain;
        try
        {
            while (run == chain && ResolveCurrentNode() is { } node && GetForwardCount(node) < ForwardTarget)
            {
                int before = spawnedQueue.Count;
                yield return Wait.For(SpawnNextFromTail());
                // An entry that cannot be built would be tried for ever.
                if (spawnedQueue.Count == before)
                    break;
            }
        }
        finally
        {
            if (run == chain)
                isEnsuringCurrentNextEnvironment = false;
        }
    }

    IEnumerator<Wait> SpawnNextFromTail()
    {
        if (spawnedQueue.Last is not { } tail)
            yield break;
        int number = tail.Value.LevelIndex + 1;
        yield return Wait.For(SpawnAtTransform(levelList[GetClampedLevel(number)], number, ExitPose));
    }

    IEnumerator<Wait> SpawnByIdFlow(string id)
    {
        int index = levelList.FindIndex(entry =>
            string.Equals(entry.ID, id, StringComparison.OrdinalIgnoreCase)
        );
        if (index < 0)
        {
            Log.Warning($"SpawnEnvironmentWithId failed. ID not found: {id}", this);
            yield break;
        }
        yield return Wait.For(SpawnAtTransform(levelList[index], index, ExitPose));
    }

    (Vector3, Quaternion) StartPose =>
        startPoint.Alive() ? (startPoint.Position, startPoint.Rotation) : (Vector3.Zero, Quaternion.Identity);

    (Vector3, Quaternion) ExitPose =>
        spawnedQueue.Last?.Value.Environment.OrNull() is { } tail
        && tail.GetSelectedSpawnPointByDirection()?.Point.OrNull() is { } exit
            ? (exit.Position, exit.Rotation)
            : StartPose;

    IEnumerator<Wait> SpawnAtTransform(EnvironmentData? data, int levelIndex, (Vector3, Quaternion) pose)
    {
        if (data is null || !data.EnvironmentPrefabRef.IsSet)
            yield break;
        int run = chain;
        bool answered = false;
        // In the answer itself, before the next physics step: who already stands in the area must be noticed.
        Assets.InstantiateAsync(data.EnvironmentPrefabRef, null, pose).Completed += done =>
        {
            answered = true;
            if (run != chain || !this.Alive())
                Assets.ReleaseInstance(done.Result);
            else if (done.Result.OrNull() is { } made)
                Adopt(data, levelIndex, made, done);
            else
                Log.Error($"Environment spawn failed for ID: {data.ID}\n{done.Error}", this);
        };
        yield return Wait.Until(() => answered);
    }

    void Adopt(EnvironmentData data, int levelIndex, SceneObject made, AssetTask<SceneObject> handle)
    {
        var environment = made.GetOrAdd<Environment>();
        environment.SetId(data.ID);
        var spawned = new SpawnedEnvironment
        {
            LevelIndex = levelIndex,
            Data = data,
            Environment = environment,
            Instance = made,
            Handle = handle,
            Ground = SetupTriggerForEnvironment(environment),
        };
        if (environment.PlayerSpawnPosition.Alive())
            Nav.MarkReachable(environment.PlayerSpawnPosition.Position);
        Nav.Add(spawned.Ground.Min, spawned.Ground.Max);
        spawnedQueue.AddLast(spawned);
        OnEnvSpawn.Raise(spawned);
        EnvSpawnAction.Raise(spawned);
        Run(PrepareNext(levelList[GetClampedLevel(levelIndex + 1)]));
    }

    /// <summary>While he fights here, the houses of the street after this one are built.</summary>
    static IEnumerator<Wait> PrepareNext(EnvironmentData? next)
    {
        yield return Wait.Seconds(QuietAfterSpawn);
        if (next is { EnvironmentPrefabRef.IsSet: true } && Assets.Load<Template>(next.EnvironmentPrefabRef.Key) is { } template)
            BuiltPiece.BuildAhead(template);
    }

    /// <summary>Makes the segment tell when the soldier comes and goes; gives back what it covers.</summary>
    Bounds SetupTriggerForEnvironment(Environment environment)
    {
        colliders.Clear();
        environment.Object.GetAllInChildren(colliders, inactive: true);
        if (colliders.Count == 0)
        {
            Log.Warning($"No trigger collider found for environment: {environment.ID}", this);
            return default;
        }
        var area = colliders.Find(collider => collider.IsTrigger).OrNull() ?? colliders[0];
        area.IsTrigger = true;
        area.Object.GetOrAdd<EnvAreaTrigger>().Initialize(environment, this);
        return area.Bounds;
    }

    IEnumerator<Wait> DestroyBehindFlow()
    {
        while (currentNode is not null && GetBehindCount(currentNode) > destroyBehindLevel)
        {
            var oldest = spawnedQueue.First!.Value;
            spawnedQueue.RemoveFirst();
            Release(oldest);
            OnEnvDestroy.Raise(oldest.Data.ID);
            EnvDestroyAction.Raise(oldest.Data.ID);
            yield return Wait.Frame;
        }
    }

    static void Release(SpawnedEnvironment spawned)
    {
        Assets.ReleaseInstance(spawned.Instance);
        Nav.Clear(spawned.Ground.Min, spawned.Ground.Max);
    }
}
