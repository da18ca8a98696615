namespace Duskline.Framework;

/// <summary>
/// Casts one ray per call. What it meets is selected until the ray meets something else, and damaged each time.
/// </summary>
public class KVR_Raycast : Component
{
    /// <summary>Is told to others as the sender; without it, this object is.</summary>
    public SceneObject? SendThis;
    public Layers _LayerMask;

    /// <summary>Turns along with this object.</summary>
    public Vector3 Direction = Vector3.UnitY;

    /// <summary>Metres; 0 never hits.</summary>
    public float MaxDistance;

    /// <summary>Without this nothing is told that it is selected.</summary>
    public bool RaycastSelect = true;
    public KVR_Policy? Policy;

    /// <summary>The ray went straight from one selectable thing to another. Silent after a miss.</summary>
    public SceneEvent<SceneObject> HitThis = new();

    /// <summary>Together with <see cref="HitThis"/>.</summary>
    public SceneEvent<Vector3> HitThisPointOnce = new();

    /// <summary>Every hit.</summary>
    public SceneEvent<Vector3> HitThisPointContinues = new();

    /// <summary>The ray left something selectable and meets nothing.</summary>
    public SceneEvent NotHit = new();

    [State]
    public ISelectable<SceneObject>? _HitObject;

    SceneObject Source => SendThis.OrNull() ?? Object;

    public void RayCastIt()
    {
        var direction = Vector3.Transform(Direction, Object.Rotation);
        if (!Physics.Raycast(Object.Position, direction, MaxDistance, _LayerMask, out var hit))
        {
            Miss();
            return;
        }
        var thing = hit.Collider.Object;
        var selectable = thing.GetInChildren<ISelectable<SceneObject>>().OrNull();
        if (!KVR_Policy.Check(thing, Policy))
            Meet(thing, selectable, hit);
        if (RaycastSelect && _HitObject != selectable)
            Leave();
    }

    void Miss()
    {
        if (!_HitObject.Alive())
            return;
        if (RaycastSelect)
            _HitObject.NotSelected(Source);
        NotHit.Raise();
        _HitObject = null;
    }

    void Meet(SceneObject thing, ISelectable<SceneObject>? selectable, Hit hit)
    {
        if (selectable.Alive())
        {
            if (_HitObject.Alive() && _HitObject != selectable)
            {
                if (RaycastSelect)
                    _HitObject.NotSelected(Source);
                HitThis.Raise(Source);
                HitThisPointOnce.Raise(hit.Point);
            }
            _HitObject = selectable;
            if (RaycastSelect)
                selectable.Selected(Source);
        }
        thing
            .GetInChildren<IDamageble<SceneObject, Vector3, Vector3>>()
            ?.Damage(Source, hit.Point, hit.Normal);
        HitThisPointContinues.Raise(hit.Point);
    }

    void Leave()
    {
        _HitObject.OrNull()?.NotSelected(Source);
        _HitObject = null;
    }
}
