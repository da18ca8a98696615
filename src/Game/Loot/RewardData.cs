namespace Duskline.Game;

/// <summary>What enemies of a segment drop of one item.</summary>
public sealed class RewardData
{
    public SpawnableItem? item;

    /// <summary>In the whole segment.</summary>
    public int quantity = 1;
    public float dropWeight = 1;
    public string chance = "0%";
    public float dropChance;
}

public sealed class LevelRewardData
{
    /// <summary>The segment's id.</summary>
    public string level = "";
    public List<RewardData> rewards = [];
}
