namespace Duskline.Framework;

/// <summary>Tells content when somebody looks at this object and when he looks away, once each.</summary>
public class KVR_Selected : Component, ISelectable<SceneObject>
{
    [State]
    public SceneObject? SelectedObject;

    [State]
    public SceneObject? Selector;

    [State]
    public bool SelectedNow;
    public SceneEvent<SceneObject> SelectedEvent = new();
    public SceneEvent<SceneObject> NotSelectedEvent = new();
    public SceneEvent<SceneObject> OnClickedEvent = new();

    /// <summary>It was told that it is selected, and waits for the end of that.</summary>
    [State]
    public bool SelectOnce;

    public void Selected(SceneObject by)
    {
        if (SelectOnce)
            return;
        (SelectedObject, Selector, SelectedNow) = (Object, by, true);
        SelectedEvent.Raise(by);
        SelectOnce = true;
    }

    public void NotSelected(SceneObject by)
    {
        if (!SelectOnce)
            return;
        (SelectedObject, Selector, SelectedNow) = (null, null, false);
        NotSelectedEvent.Raise(by);
        SelectOnce = false;
    }

    public void OnClicked(SceneObject obj)
    {
        SelectedObject = obj;
        OnClickedEvent.Raise(obj);
    }
}
