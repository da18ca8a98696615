namespace quillmoor.chestsytem.runtime;

/// <summary>The only chests that a dropper may choose from.</summary>
public sealed class KVR_ChestDropGroup : Asset
{
    public List<KVR_ChestData> PossibleChests = [];
}
