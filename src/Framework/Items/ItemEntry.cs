namespace Duskline.Framework;

/// <summary>One held item of one inventory: how many, at which level, with which stats.</summary>
public class ItemEntry
{
    public int quantity;
    public Dictionary<string, float> statCurrentValues = [];
    public int currentLevel;
    public int currentUpgradeProgress;

    /// <summary>What a building has been brought for its next level.</summary>
    public (string? Name, int Amount) currentResourceItem;
    public ItemRarity _itemRarity;

    /// <summary>Shared with the item table and with every other entry of this item.</summary>
    public required KVR_Item kvrItem;

    public KVR_StatItem? statItem => kvrItem as KVR_StatItem;
    public KVR_StructureItem? structureItem => kvrItem as KVR_StructureItem;
    public bool hasStats => kvrItem is KVR_StatItem;
    public bool hasRarity => kvrItem is KVR_StatItem { hasRarity: true };

    public ItemRarity itemRarity
    {
        get => hasRarity ? _itemRarity : ItemRarity.None;
        set
        {
            if (hasRarity)
                _itemRarity = value;
        }
    }

    public bool canLevelUp => kvrItem is KVR_StatItem { canLevelUp: true };
    public bool canUpgrade => canLevelUp && statItem!.levelUpData is { upgradesPerLevel: > 1 };
    public bool isMaxLevel =>
        canLevelUp && statItem!.levelUpData is { } data && currentLevel >= data.maxLevel;
    public bool hasStructureLevelUpData => structureItem?.levelUpData is not null;
    public bool needsResourceItems => ResourceToBring is not null;

    internal KVR_Item? ResourceToBring => structureItem?.levelUpData?.checkResourceItem?.itemToCheck;

    /// <summary>1 for items without rarity.</summary>
    internal float RarityMultiplier =>
        statItem is { hasRarity: true, rarityData: { } data } && itemRarity != ItemRarity.None
            ? data.GetRarityMultipliar(itemRarity)
            : 1;
}

/// <summary>What a random draw found; granting it is up to the caller.</summary>
public class RandomItemEntryInfo
{
    public required ItemEntry itemEntry;
    public int randomizationIndex;
    public Sprite? randomItemIcon;
}

/// <summary>A stat's picture and value, for screens of a game's own.</summary>
public class StatInfo
{
    public Sprite? icon;
    public float value;
}

/// <summary>One stat of a held item, as item screens show it.</summary>
public readonly record struct StatValues(Sprite? Icon, float Current, float Starting, float Max);

/// <summary>What the inventory screen shows of a held item.</summary>
public readonly record struct HeldItemInfo(
    int Quantity,
    Sprite? Icon,
    string Category,
    Dictionary<string, StatValues> Stats
);
