namespace Duskline.Game;

/// <summary>
/// Makes the new road walkable as soon as a level's first segments stand, and tells the scene.
/// </summary>
public sealed class FirstEnvironmentSpawn : Component
{
    /// <summary>Milliseconds a frame: nobody fights yet, so it may take more than the usual one.</summary>
    const float ScanBudget = 4;

    public SceneEvent<EnvironmentManager.SpawnedEnvironment> OnSpawn = new();
    Routine? waitForManagerCoroutine;
    bool isSubscribed;

    protected override void OnEnable()
    {
        Subscribe();
        if (!isSubscribed)
            waitForManagerCoroutine = Run(WaitForManager());
    }

    protected override void OnDisable()
    {
        waitForManagerCoroutine?.Stop();
        waitForManagerCoroutine = null;
        if (isSubscribed && Here.Road is { } road)
            road.FirstEnvSpawnedAction -= Spawn;
        isSubscribed = false;
    }

    IEnumerator<Wait> WaitForManager()
    {
        yield return Wait.Until(static () => EnvironmentManager.Instance.Alive());
        Subscribe();
        waitForManagerCoroutine = null;
    }

    void Subscribe()
    {
        if (isSubscribed || Here.Road is not { } road)
            return;
        road.FirstEnvSpawnedAction += Spawn;
        isSubscribed = true;
    }

    void Spawn(EnvironmentManager.SpawnedEnvironment first)
    {
        OnSpawn.Raise(first);
        Run(Scan());
    }

    static IEnumerator<Wait> Scan()
    {
        do
            yield return Wait.Frame;
        while (!Nav.Update(ScanBudget));
    }
}
