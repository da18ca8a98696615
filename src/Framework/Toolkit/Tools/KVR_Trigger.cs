namespace Duskline.Framework;

/// <summary>Tells content what comes into this volume and what leaves it.</summary>
public class KVR_Trigger : Component
{
    public KVR_Policy? Policy;
    public SceneEvent<SceneObject> TriggerEnter = new();
    public SceneEvent<SceneObject> TriggerExit = new();

    protected override void OnTriggerEnter(Collider other)
    {
        if (!KVR_Policy.Check(other.Object, Policy))
            TriggerEnter.Raise(other.Object);
    }

    protected override void OnTriggerExit(Collider other)
    {
        if (!KVR_Policy.Check(other.Object, Policy))
            TriggerExit.Raise(other.Object);
    }
}

/// <summary>Tells content what is inside this volume, at every physics step.</summary>
public class KVR_TriggerStay : Component
{
    public KVR_Policy? Policy;
    public SceneEvent<SceneObject> TriggerStay = new();

    protected override void OnTriggerStay(Collider other)
    {
        if (!KVR_Policy.Check(other.Object, Policy))
            TriggerStay.Raise(other.Object);
    }
}

/// <summary>Tells content when something with one tag enters or leaves.</summary>
public class KVR_TriggerTag : Component
{
    public string Tag = "";
    public SceneEvent<SceneObject> TriggerEnter = new();
    public SceneEvent<SceneObject> TriggerExit = new();

    protected override void OnTriggerEnter(Collider other)
    {
        if (Counts(other))
            TriggerEnter.Raise(other.Object);
    }

    protected override void OnTriggerExit(Collider other)
    {
        if (Counts(other))
            TriggerExit.Raise(other.Object);
    }

    public void DebugTest() => Log.Info($"Trigger Test: {Object.Name}", this);

    bool Counts(Collider other) => Tag != "" && other.Object.Tag == Tag;
}
