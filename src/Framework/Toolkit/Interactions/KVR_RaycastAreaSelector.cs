namespace Duskline.Framework;

/// <summary>Selects, among given colliders, the free one that lies most exactly ahead.</summary>
public class KVR_RaycastAreaSelector : Component
{
    /// <summary>Distances are measured from here.</summary>
    public SceneObject? _SelectSourceObject;

    /// <summary>Has to see the chosen one.</summary>
    public SceneObject? _SelectHeadObject;

    /// <summary>What blocks the view.</summary>
    public Layers lineCastMask;

    /// <summary>Selects only while this is above <see cref="threshold"/>.</summary>
    public float LookPercentage = 1;
    public float threshold = 0.97f;

    /// <summary>Degrees between where the head looks and the chosen one.</summary>
    public float AngleGrab = 25;

    /// <summary>Metres.</summary>
    public float MaxDistance = 30;

    /// <summary>Selects nothing more.</summary>
    public bool DisableComponent;

    [State]
    public SceneObject? SelectedObject;
    public SceneEvent<SceneObject> SelectedObjectEvent = new();
    public SceneEvent<SceneObject> NotSelectedObjectEvent = new();

    /// <summary>Something stood before the one that was looked at last.</summary>
    [State]
    public bool LineCastCheck;

    [State]
    public ISelectable<SceneObject>? _HitObject;

    [State]
    public ISelectable<SceneObject>? _PreviousObject;

    [State]
    public SceneObject? _Temp;

    SceneObject Source => _SelectSourceObject.OrNull() ?? Object;

    public void Check(Collider[] selectables)
    {
        if (!_SelectSourceObject.Alive() || !_SelectHeadObject.Alive())
            return;
        _HitObject = null;
        float best = 0;
        foreach (var collider in selectables)
            if (
                collider.Alive()
                && collider.Object.GetInChildren<ISelectable<SceneObject>>() is { } selectable
            )
                Judge(collider, selectable, ref best);
        if (_PreviousObject.Alive() && _PreviousObject != _HitObject)
        {
            _PreviousObject.NotSelected(Source);
            if (SelectedObject.Alive())
                NotSelectedObjectEvent.Raise(SelectedObject);
            SelectedObject = null;
        }
        if (_HitObject.Alive() && _Temp.Alive())
            SelectObject(_HitObject, _Temp);
        _PreviousObject = _HitObject;
    }

    void Judge(Collider collider, ISelectable<SceneObject> selectable, ref float best)
    {
        var (source, head, place) = (Source, _SelectHeadObject!, collider.Object.Position);
        var way = place - source.Position;
        float score = Vector3.Dot(Object.Forward, Maths.Normalize(way));
        LineCastCheck =
            Physics.Linecast(head.Position, place, lineCastMask, out var hit) && hit.Collider != collider;
        if (
            LookPercentage <= threshold
            || DisableComponent
            || LineCastCheck
            || score <= best
            || way.Length() >= MaxDistance
            || Maths.Angle(head.Forward, place - head.Position) >= AngleGrab
        )
            return;
        (_HitObject, _Temp, best) = (selectable, collider.Object, score);
    }

    public void SelectObject(ISelectable<SceneObject> value, SceneObject obj)
    {
        if (_HitObject == _PreviousObject)
            return;
        value.Selected(Source);
        SelectedObject = obj;
        SelectedObjectEvent.Raise(obj);
    }
}
