namespace Duskline.Framework;

/// <summary>How much further the stats of rarer copies reach.</summary>
public class KVR_RarityData : Asset
{
    public List<RarityMultipliers> rarityStatMultipliers =
    [
        new() { Rarity = ItemRarity.Common, Multiplier = 1f },
        new() { Rarity = ItemRarity.Rare, Multiplier = 1.5f },
        new() { Rarity = ItemRarity.Epic, Multiplier = 2f },
        new() { Rarity = ItemRarity.Legendary, Multiplier = 3f },
    ];

    public float GetRarityMultipliar(ItemRarity rarity)
    {
        foreach (var row in rarityStatMultipliers)
            if (row.Rarity == rarity)
                return row.Multiplier;
        return 1;
    }

    public struct RarityMultipliers
    {
        public ItemRarity Rarity;
        public float Multiplier;
    }
}
