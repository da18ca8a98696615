namespace Duskline.Game;

/// <summary>Lets a vehicle's crew jump out, one after the other.</summary>
public sealed class EnemyVehicleActivator : Component
{
    public List<SceneObject?> Characters = [];
    public float ActivationOffset = 0.3f;
    public bool ActivatePathAgent = true;
    public bool ActivateGoPointShot = true;

    /// <summary>Looks first where one can walk round the vehicle that has just come.</summary>
    public bool ScanAstarBeforeActivateAll = true;
    public SceneEvent ActivateAllEvent = new();
    Routine? _activationRoutine;

    public void TestActivateAll() => ActivateAll();

    public void ActivateAll()
    {
        _activationRoutine?.Stop();
        _activationRoutine = Run(Activate());
    }

    IEnumerator<Wait> Activate()
    {
        if (ScanAstarBeforeActivateAll)
        {
            Nav.Rescan();
            yield return Wait.Until(static () => Nav.Update(1));
        }
        ActivateAllEvent.Raise();
        foreach (var character in Characters)
        {
            if (!character.Alive())
                continue;
            character.SetActive(true);
            if (
                ActivatePathAgent
                && character.GetInChildren<PathFollower>(inactive: true).OrNull() is { } agent
            )
            {
                agent.Enabled = true;
                agent.CanMove = true;
            }
            if (
                ActivateGoPointShot
                && character.GetInChildren<GoPointAndShot>(inactive: true).OrNull() is { } post
            )
                post.Enabled = true;
            if (ActivationOffset > 0)
                yield return Wait.Seconds(ActivationOffset);
        }
        _activationRoutine = null;
    }
}
