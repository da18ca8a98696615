namespace Duskline.Framework;

/// <summary>The table of all items, and how item screens show rarities, stats and amounts.</summary>
public partial class KVR_ItemDatabaseConfig : KVR_Config
{
    const string ItemsFolder = "ItemDataBase/Items";

    /// <summary>Inventories store an entry after every change.</summary>
    public bool autoSave = true;

    /// <summary>Categories that the inventory screen does not list.</summary>
    public List<string> hiddenInUiCategories = ["Slot", "Hidden"];
    public Sprite? randomMaterialIcon;
    public List<RarityInfo> RarityInfos =
    [
        new() { Rarity = ItemRarity.Common, Color = new(1, 1, 1) },
        new() { Rarity = ItemRarity.Rare, Color = new(0.2f, 0.6f, 1) },
        new() { Rarity = ItemRarity.Epic, Color = new(0.8f, 0.2f, 1) },
        new() { Rarity = ItemRarity.Legendary, Color = new(1, 0.8f, 0.2f) },
    ];

    /// <summary>Every stat there is: its picture, unless an item brings one of its own, and how it reads.</summary>
    public Dictionary<string, SpriteContainer> StatSprites = [];

    /// <summary>What <see cref="KVR_Item.OtherCategory"/> may say.</summary>
    public List<string> otherCategories = [];

    Dictionary<string, KVR_Item>? items;

    public static KVR_ItemDatabaseConfig? Instance => Instance<KVR_ItemDatabaseConfig>();

    /// <summary>Every item under its name, which is compared exactly. Filled at first use.</summary>
    public Dictionary<string, KVR_Item> itemDatabase
    {
        get
        {
            if (items is null)
                Initialize();
            return items!;
        }
    }

    /// <summary>Reads the items anew.</summary>
    public void Initialize()
    {
        items ??= [];
        items.Clear();
        foreach (var item in FindItems())
            if (item.Name.Contains('_'))
                this.DebugLogError($"Item {item.Key} is left out: '_' separates names in saved data");
            else if (!items.TryAdd(item.Name, item))
                this.DebugLogError($"Item {item.Key} is left out: {items[item.Name].Key} has the same name");
    }

    /// <summary>Every stat that play reads has its picture here; a name without one is misspelt.</summary>
    internal static IEnumerable<Fault> UnknownStats(IEnumerable<string> names) =>
        Instance is not { StatSprites: var known }
            ? []
            : names
                .Where(name => !known.ContainsKey(name))
                .Select(name => new Fault(
                    $"no stat '{name}' among the StatSprites of Config/ItemDatabaseConfig",
                    name,
                    known.Keys
                ));

    public List<KVR_Item> FindItems() => Assets.All<KVR_Item>(GetResourcesPath());

    /// <summary>Where all items lie, below the content.</summary>
    public string GetResourcesPath() => ItemsFolder;

    // ---- Unique names: the item's name, for items held per rarity followed by "_" and the rarity's number.

    public string GetUniqueItemName(string itemName, ItemRarity rarity) =>
        rarity == ItemRarity.None ? itemName : $"{itemName}_{(int)rarity}";

    public string GetUniqueItemName(ItemEntry entry) =>
        GetUniqueItemName(entry.kvrItem.Name, entry.itemRarity);

    public string GetItemNameFromUniqueName(string uniqueItemName)
    {
        var end = uniqueItemName.IndexOf('_');
        return end < 0 ? uniqueItemName : uniqueItemName[..end];
    }

    /// <summary>
    /// There is such an item. A broken file of content can take it away for one start: what he still has to get of it
    /// must wait then.
    /// </summary>
    public static bool Knows(string uniqueItemName) =>
        Instance is { } config && config.itemDatabase.ContainsKey(config.GetItemNameFromUniqueName(uniqueItemName));

    public ItemRarity GetRarityFromUniqueName(string uniqueItemName)
    {
        var number = uniqueItemName.AsSpan(uniqueItemName.LastIndexOf('_') + 1);
        return number.Length < uniqueItemName.Length && int.TryParse(number, out var rarity)
            ? (ItemRarity)rarity
            : ItemRarity.None;
    }

    public ItemCategory GetItemCategory(string uniqueItemName) =>
        itemDatabase.GetValueOrDefault(GetItemNameFromUniqueName(uniqueItemName))?.Category
        ?? ItemCategory.None;

    /// <summary>How a stat looks and reads.</summary>
    public class SpriteContainer
    {
        [Main]
        public Sprite? Sprite;

        /// <summary>Parts of it don't count, such as half a round in a magazine.</summary>
        public bool Whole;

        /// <summary>
        /// For a speed: what the thing takes at speed 1. These seconds are shown, since nobody can picture a speed of 1.03.
        /// </summary>
        public float Seconds;

        /// <summary>Puts the number into words, such as "{[value]} m".</summary>
        [Term]
        public string Unit = "";
    }

    public class RarityInfo
    {
        public ItemRarity Rarity;
        public Color Color = new(1, 1, 1);
        public Sprite? Icon;
    }
}
