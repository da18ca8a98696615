namespace Duskline.Game;

/// <summary>Tells the road when the soldier comes into a segment and when he leaves it.</summary>
public sealed class EnvAreaTrigger : Component
{
    public enum TriggerEventType
    {
        Enter,
        Exit,
    }

    bool isInitialized;
    bool isShuttingDown;

    public Environment? Owner { get; private set; }
    public EnvironmentManager? Manager { get; private set; }

    public void Initialize(Environment owner, EnvironmentManager manager)
    {
        Owner = owner;
        Manager = manager;
        isInitialized = true;
        isShuttingDown = false;
    }

    protected override void OnEnable() => isShuttingDown = false;

    protected override void OnDisable()
    {
        isShuttingDown = true;
        // A report that still waits belongs to the time before; switched on again, he enters anew.
        StopRoutines();
    }

    protected override void OnTriggerEnter(Collider other) => Handle(other, TriggerEventType.Enter);

    protected override void OnTriggerExit(Collider other) => Handle(other, TriggerEventType.Exit);

    void Handle(Collider other, TriggerEventType what)
    {
        if (!other.Alive() || other.Object.Tag != "Player")
            return;
        if (isInitialized)
            Report(what);
        else
            Run(ReportLater(what));
    }

    IEnumerator<Wait> ReportLater(TriggerEventType what)
    {
        yield return Wait.Until(() => isInitialized || isShuttingDown || !IsActiveAndEnabled);
        if (isInitialized && !isShuttingDown && IsActiveAndEnabled)
            Report(what);
    }

    void Report(TriggerEventType what)
    {
        if (!Owner.Alive() || !Manager.Alive())
            return;
        if (what == TriggerEventType.Enter)
            Manager.PlayerEnter(Owner);
        else
            Manager.PlayerExit(Owner);
    }
}
