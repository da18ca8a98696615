namespace Duskline.Framework;

/// <summary>Tells when a target comes into view of a source, or leaves it. One look per call.</summary>
public class KVR_AngleCheck : Component
{
    public SceneObject? Source;
    public SceneObject? Target;

    /// <summary>Degrees off the source's forward direction.</summary>
    public float MaxAngle = 180;
    public float MaxDistance;
    public SceneEvent InAngleTrue = new();
    public SceneEvent InAngleFalse = new();

    [State]
    public float CurrentDistance;
    bool? inside;

    public void UpdateThis()
    {
        if (!Source.Alive() || !Target.Alive())
            return;
        var way = Target.Position - Source.Position;
        CurrentDistance = way.Length();
        var isInside = Maths.Angle(Source.Forward, way) < MaxAngle && CurrentDistance <= MaxDistance;
        if (isInside == inside)
            return;
        inside = isInside;
        (isInside ? InAngleTrue : InAngleFalse).Raise();
    }

    public void ChangeTarget(SceneObject newTarget) => Target = newTarget;

    public void ChangeSource(SceneObject newSource) => Source = newSource;

    public void ChangeMaxAngle(float NewAngle) => MaxAngle = NewAngle;
}
