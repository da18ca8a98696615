namespace Duskline.Framework;

/// <summary>An item with numbers that grow with its level, such as a gun's damage.</summary>
public class KVR_StatItem : KVR_Item
{
    public Dictionary<string, Values> Stats = [];
    public bool canLevelUp;
    public KVR_LevelUpData? levelUpData;

    /// <summary>The item is held once per rarity, each copy with a level of its own.</summary>
    public bool hasRarity;
    public KVR_RarityData? rarityData;

    protected override IEnumerable<Fault> FindFaults() =>
        base.FindFaults()
            .Concat(KVR_ItemDatabaseConfig.UnknownStats(Stats.Keys.Where(name => Stats[name].Sprite is null)));

    public Sprite? GetStatSprite(string statName) => Stats[statName].GetStatSprite(statName);

    /// <summary>Where a stat begins and ends. Copied on assignment: write the changed copy back.</summary>
    public struct Values
    {
        public float StartingValue;
        public float MaxValue;
        public Sprite? Sprite;

        /// <summary>The stat gets better as it falls, such as a reload time.</summary>
        public readonly bool maxIsSmall => MaxValue < StartingValue;

        public readonly Sprite? GetStatSprite(string statName) =>
            Sprite ?? KVR_ItemDatabaseConfig.Instance?.StatSprites.GetValueOrDefault(statName)?.Sprite;

        /// <summary>The best value a held copy can reach; rarer copies reach further.</summary>
        public readonly float GetMaxValue(ItemEntry? entry)
        {
            var multiplier = entry?.RarityMultiplier ?? 1;
            return maxIsSmall ? MaxValue * (1 / multiplier) : MaxValue * multiplier;
        }

        public void SetMaxValue(float newMax) => MaxValue = newMax;
    }
}

/// <summary>A building of the base. Its next level may ask for other buildings and for a resource.</summary>
public class KVR_StructureItem : KVR_StatItem
{
    public string structureType = "";

    public new KVR_StructureLevelUpData? levelUpData => base.levelUpData as KVR_StructureLevelUpData;
}
