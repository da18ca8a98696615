namespace Duskline.Framework;

/// <summary>Moves an object towards another, one step per call, and tells when it has arrived.</summary>
public class KVR_MoveTowerds : Component
{
    public SceneObject? MovingObject;
    public SceneObject? TargetPosition;

    /// <summary>Metres a second.</summary>
    public float Speed = 1;
    public bool MovingNow = true;

    /// <summary>Grow or shrink to the target's size on the way.</summary>
    public bool Scale;
    public SceneEvent StartMoving = new();
    public SceneEvent Moving = new();
    public SceneEvent TargetArriva = new();
    public SceneEvent<SceneObject> ThisTargetArrive = new();

    /// <summary>Its arrival has been told.</summary>
    bool OneTimeArrive;

    protected override void OnEnable() => OneTimeArrive = false;

    protected override void Start() => StartMoving.Raise();

    public void UpdateThis()
    {
        if (!MovingNow || !MovingObject.Alive() || !TargetPosition.Alive())
            return;
        var step = Speed * Clock.Delta;
        MovingObject.Position = Maths.MoveTowards(MovingObject.Position, TargetPosition.Position, step);
        if (Scale)
            MovingObject.LocalScale = Maths.MoveTowards(
                MovingObject.LocalScale,
                TargetPosition.LocalScale,
                step
            );
        Moving.Raise();
        if (OneTimeArrive || Vector3.Distance(MovingObject.Position, TargetPosition.Position) >= 0.001f)
            return;
        TargetArriva.Raise();
        ThisTargetArrive.Raise(MovingObject);
        OneTimeArrive = true;
    }

    public void ChangeMovingObject(SceneObject NewObject) => MovingObject = NewObject;

    public void ChangeTargetObject(SceneObject NewObject) => TargetPosition = NewObject;

    public void ChangeSpeed(float NewSpeed) => Speed = NewSpeed;

    public void MovingNowChangeAsStop() => MovingNow = false;

    public void MovingNowChangeAsStart() => (OneTimeArrive, MovingNow) = (false, true);
}
