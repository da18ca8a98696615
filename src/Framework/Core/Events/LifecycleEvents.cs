namespace Duskline.Framework;

/// <summary>Reacts once, when the object is made.</summary>
public sealed class KVR_CreationEvent : Component
{
    public SceneEvent CreationEvents = new();

    protected override void Awake() => CreationEvents.Raise();
}

/// <summary>Reacts each time the object is switched on.</summary>
public sealed class KVR_EnabledEvent : Component
{
    public SceneEvent EnabledEvents = new();

    protected override void OnEnable() => EnabledEvents.Raise();
}

/// <summary>Reacts once, before the object's first frame.</summary>
public sealed class KVR_StartEvent : Component
{
    public SceneEvent StartEvents = new();

    protected override void Start() => StartEvents.Raise();
}

/// <summary>Reacts every frame.</summary>
public sealed class KVR_UpdateEvent : Component
{
    public SceneEvent UpdateEvents = new();

    protected override void Update() => UpdateEvents.Raise();
}

/// <summary>Reacts each time the object is switched off.</summary>
public sealed class KVR_DisabledEvent : Component
{
    public SceneEvent DisabledEvents = new();

    protected override void OnDisable() => DisabledEvents.Raise();
}
