namespace quillmoor.chestsytem.runtime;

/// <summary>The row in which a chest system keeps its places.</summary>
public sealed class KVR_ChestSlotsParent : Component
{
    /// <summary>None: that of the scene.</summary>
    public KVR_ChestSystem? chestSystem;
    public SceneEvent NodeEnabledEvent = new();
    public SceneEvent NodeDisabledEvent = new();

    protected override void OnEnable()
    {
        if (!chestSystem.Alive())
            chestSystem = KVR_ChestSystemSingleton.Instance.OrNull()?.ChestSystem;
        if (chestSystem.Alive())
        {
            chestSystem.UseSlotsParent(this);
            chestSystem.Enabled();
        }
        NodeEnabledEvent.Raise();
    }

    protected override void OnDisable()
    {
        if (chestSystem.Alive())
            chestSystem.SlotsHidden();
        NodeDisabledEvent.Raise();
    }
}
