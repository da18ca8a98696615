namespace Duskline.Framework;

/// <summary>What this object does when named events are raised. It listens while it is enabled.</summary>
public sealed class KVR_EventManagerListener : Component
{
    public bool DebugMode;
    public Listenerlist[] EventListeners = [];

    protected override void OnEnable()
    {
        foreach (var entry in EventListeners)
            KVR_EventManager.Instance.OrNull()?.AddListener(entry.EventName, this);
    }

    protected override void OnDisable()
    {
        foreach (var entry in EventListeners)
            KVR_EventManager.Instance.OrNull()?.RemoveListener(entry.EventName, this);
    }

    public void TriggerEventNone(string name) => Find(name)?.NoneEvent.Raise();

    public void TriggerEventFloat(float value, string name) => Find(name)?.FloatEvent.Raise(value);

    public void TriggerEventInt(int value, string name) => Find(name)?.IntEvent.Raise(value);

    public void TriggerEventSceneObject(SceneObject? value, string name) =>
        Find(name)?.SceneObjectEvent.Raise(value);

    public void TriggerEventString(string value, string name) => Find(name)?.StringEvent.Raise(value);

    public void TriggerEventBool(bool value, string name) => Find(name)?.BoolEvent.Raise(value);

    public void TriggerEventCustom(EngineObject? value, string name) => Find(name)?.ObjectEvent.Raise(value);

    Listenerlist? Find(string name)
    {
        var entry = Array.Find(EventListeners, entry => entry.EventName == name);
        if (DebugMode && entry is not null)
            Log.Info($"Event Fired: {name}", this);
        return entry;
    }
}

/// <summary>The reactions to one event name, one for each kind of value.</summary>
public sealed class Listenerlist
{
    public enum ParameterType
    {
        None,
        Int,
        Float,
        String,
        SceneObject,
        Bool,
        Custom,
    }

    public string EventName = "";

    /// <summary>What the author meant to receive. The trigger decides which reaction runs.</summary>
    public ParameterType Parameters;
    public SceneEvent NoneEvent = new();
    public SceneEvent<float> FloatEvent = new();
    public SceneEvent<int> IntEvent = new();
    public SceneEvent<SceneObject?> SceneObjectEvent = new();
    public SceneEvent<string> StringEvent = new();
    public SceneEvent<bool> BoolEvent = new();
    public SceneEvent<EngineObject?> ObjectEvent = new();
}
