namespace quillmoor.chestsytem.runtime;

/// <summary>Tells the chests that a video was watched to its end. The video button calls it.</summary>
public sealed class KVR_ChestSystemAdIntegration : Component
{
    [State]
    public KVR_ChestSystem? chestSystem;

    public void Initialize(KVR_ChestSystem chestSystem) => this.chestSystem = chestSystem;

    public void RVSuccesful() => chestSystem.OrNull()?.RVSuccesful();
}
