namespace quillmoor.dailyquest.runtime;

/// <summary>What somebody counts for orders. One that asks for anything else could never be fulfilled.</summary>
public sealed class DeedList : Asset
{
    public List<string> Deeds = [];
}
