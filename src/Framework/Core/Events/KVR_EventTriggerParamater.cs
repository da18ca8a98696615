namespace Duskline.Framework;

/// <summary>Raises a named event: the target of a button, an animation or another reaction.</summary>
public sealed class KVR_EventTriggerParamater : Component
{
    public string EventName = "";

    [LiveOrNull]
    static KVR_EventManager? Bus => KVR_EventManager.Instance.OrNull();

    public void EventFired() => Bus?.TriggerEventNone(EventName);

    public void EventFired(float value) => Bus?.TriggerEventFloat(EventName, value);

    public void EventFired(int value) => Bus?.TriggerEventInt(EventName, value);

    public void EventFired(SceneObject? value) => Bus?.TriggerEventSceneObject(EventName, value);

    public void EventFired(string value) => Bus?.TriggerEventString(EventName, value);

    public void EventFired(bool value) => Bus?.TriggerEventBool(EventName, value);

    public void EventFired(EngineObject? value) => Bus?.TriggerEventCustom(EventName, value);
}
