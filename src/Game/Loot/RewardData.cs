using System.Globalization;

namespace Duskline.Game;

/// <summary>What enemies of a segment drop of one item.</summary>
public sealed class RewardData
{
    public SpawnableItem? item;

    /// <summary>In the whole segment.</summary>
    public int quantity = 1;
    public float dropWeight = 1;

    // For designers only.

    public string chance = "0%";
    public float dropChance;

    public void CalculateDropChance(RewardsManager manager)
    {
        foreach (var segment in manager.levelRewards)
            if (segment.rewards.Contains(this))
            {
                float total = segment.rewards.Sum(reward => reward.dropWeight);
                dropChance = total > 0 ? dropWeight / total * 100 : 0;
                chance = string.Create(CultureInfo.InvariantCulture, $"{dropChance:F0}%");
                return;
            }
    }
}

/// <summary>What enemies of one segment can drop.</summary>
public sealed class LevelRewardData
{
    /// <summary>The segment's id.</summary>
    public string level = "";
    public List<RewardData> rewards = [];
}
