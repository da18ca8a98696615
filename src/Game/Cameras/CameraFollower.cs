namespace Duskline.Game;

/// <summary>
/// Keeps the follow camera on the soldier. Its height follows softly, so that steps do not shake the view.
/// </summary>
public sealed class CameraFollower : Component
{
    const float MinSmoothTime = 0.0001f;
    public SceneObject? target;
    public Vector3 positionOffset;

    /// <summary>Seconds. Stops change it for slopes on their way.</summary>
    public float ySmoothTime = 0.8f;
    public float yMaxSpeed = float.PositiveInfinity;
    public bool snapYOnEnable = true;
    [State] public float yVelocity;

    /// <summary>As authored.</summary>
    [State] public float CacheYSmoothTime;

    protected override void Awake() => CacheYSmoothTime = ySmoothTime;

    protected override void OnEnable()
    {
        if (snapYOnEnable)
            SnapYToTarget();
        else
            yVelocity = 0;
    }

    public void SnapYToTarget()
    {
        yVelocity = 0;
        if (target.Alive())
            Object.Position = Object.Position with { Y = target.Position.Y + positionOffset.Y };
    }

    protected override void LateUpdate()
    {
        if (!target.Alive())
            return;
        var goal = target.Position + positionOffset;
        goal.Y = Maths.SmoothDamp(
            Object.Position.Y,
            goal.Y,
            ref yVelocity,
            Math.Max(ySmoothTime, MinSmoothTime),
            Clock.Delta,
            yMaxSpeed
        );
        Object.Position = goal;
    }
}
