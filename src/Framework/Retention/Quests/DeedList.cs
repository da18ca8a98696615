namespace quillmoor.dailyquest.runtime;

/// <summary>What the game counts for orders. An order that asks for anything else could never be fulfilled.</summary>
public sealed class DeedList : Asset
{
    public List<string> Deeds = [];

    /// <summary>Those of all lists.</summary>
    public static List<string> All => [.. Assets.All<DeedList>().SelectMany(list => list.Deeds)];
}
