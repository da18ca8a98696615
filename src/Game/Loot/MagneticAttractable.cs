namespace Duskline.Game;

/// <summary>Flies to whoever draws it, faster and faster.</summary>
public partial class MagneticAttractable : Component
{
    const float Arrived = 0.5f;

    /// <summary>So many radii away nobody sees it fly: it is there at once.</summary>
    const float OutOfSight = 10;
    const float SpinPerSecond = 360;

    public SphereCollider? collider;

    /// <summary>Draws near by itself when somebody comes close.</summary>
    public bool autoCollect = true;
    public bool rotate = true;
    public float magneticRadius = 30;

    /// <summary>Metres a second, at most.</summary>
    public float attractionSpeed = 12;
    public float accelerationRate = 10;

    /// <summary>Part of the speed by how near it is: 0 = at the radius, 1 = there.</summary>
    public Curve attractionCurve = new(new Curve.Key(0, 0), new Curve.Key(1, 1));
    public float minCurveMultiplier = 0.2f;
    [State] public float currentSpeed;
    [State] public SceneObject? magneticTarget;
    protected bool isBeingAttracted;
    Action? onCompleted;

    public bool IsBeingAttracted => isBeingAttracted;

    protected override void Awake()
    {
        if (!collider.Alive())
            return;
        if (autoCollect)
            collider.Radius = magneticRadius;
        else
            collider.Enabled = false;
    }

    protected override void OnTriggerEnter(Collider other) => TriggerEnter(other.Object);

    protected override void OnTriggerExit(Collider other) => TriggerExit(other.Object);

    public virtual void TriggerEnter(SceneObject other)
    {
        if (autoCollect)
            StartMagneticAttraction(other, null);
    }

    public virtual void TriggerExit(SceneObject other) { }

    public void StartMagneticAttraction(SceneObject target, Action? onCompleted)
    {
        if (isBeingAttracted)
            return;
        isBeingAttracted = true;
        magneticTarget = target;
        currentSpeed = 0;
        this.onCompleted = onCompleted;
        if (Object.Active)
            Run(Fly());
    }

    /// <summary>The flight ends where it is.</summary>
    public void StopAttraction() => isBeingAttracted = false;

    public void CollectItem() => onCompleted.Raise();

    /// <summary>Nobody is there any more to fly to.</summary>
    protected virtual void TargetLost() { }

    IEnumerator<Wait> Fly()
    {
        while (isBeingAttracted)
        {
            if (magneticTarget.OrNull() is not { } target)
            {
                isBeingAttracted = false;
                TargetLost();
                yield break;
            }
            float distance = Vector3.Distance(Object.Position, target.Position);
            if (distance <= Arrived || distance > OutOfSight * magneticRadius)
            {
                isBeingAttracted = false;
                CollectItem();
                yield break;
            }
            Move(target.Position, distance);
            yield return Wait.Frame;
        }
    }

    void Move(Vector3 to, float distance)
    {
        float nearness = 1 - Math.Clamp(distance / magneticRadius, 0, 1);
        float wanted = attractionSpeed * Math.Max(attractionCurve.At(nearness), minCurveMultiplier);
        currentSpeed = Maths.MoveTowards(currentSpeed, wanted, accelerationRate * Clock.Delta);
        Object.Position = Maths.MoveTowards(Object.Position, to, currentSpeed * Clock.Delta);
        if (rotate)
            Object.LocalRotation *= Quaternion.CreateFromAxisAngle(
                Vector3.UnitY,
                SpinPerSecond * Clock.Delta * MathF.PI / 180
            );
    }
}
