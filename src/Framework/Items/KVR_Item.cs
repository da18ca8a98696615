namespace Duskline.Framework;

/// <summary>What kind of thing an item is; the inventory's pages and the chests sort by it.</summary>
public enum ItemCategory
{
    None = 0,
    Equipment = 1,
    Currency = 2,
    Slot = 3,
    Material = 4,
    Consumable = 5,
    Quest = 6,
    Miscellaneous = 7,
    Other = 8,
}

/// <summary>How rare a held copy is. The numbers are part of saved data.</summary>
public enum ItemRarity
{
    None = -1,
    Common = 0,
    Rare = 1,
    Epic = 2,
    Legendary = 3,
}

/// <summary>
/// One thing a player can own. Its asset name is its name everywhere: in inventories, events and saved data.
/// </summary>
public class KVR_Item : Asset
{
    /// <summary>Its sign, for prices, counters and buttons.</summary>
    public Sprite? Icon;

    /// <summary>What it looks like, for cards and notices. None: its sign serves.</summary>
    public Sprite? picture;
    public Sprite? CardPicture => picture ?? Icon;
    public string Description = "";

    /// <summary>The most one inventory entry holds; 0 or less means unlimited.</summary>
    public int MaxQuantity;
    public ItemCategory Category;

    /// <summary>Free sub-category for items of category Other; guns carry "Gun".</summary>
    public string OtherCategory = "";

    /// <summary>Heard when it comes to the player, so that he knows what it is before he looks.</summary>
    public KVR_AudioPlay? FoundSound;

    /// <summary>What so many of it bring him, where the bare number would mislead; else null.</summary>
    public virtual string? AmountInWords(int amount) => null;

    /// <summary>
    /// The game leaves out what has the name of another item or an '_' in its own. With a category that nobody asks for,
    /// no list would show it.
    /// </summary>
    protected override IEnumerable<Fault> FindFaults()
    {
        if (Name.Contains('_'))
            yield return new($"the item '{Name}' has a '_' in its name, which separates names in saved data");
        else if (
            KVR_ItemDatabaseConfig.Instance?.itemDatabase.GetValueOrDefault(Name) is { } first && first != this
        )
            yield return new($"{first.Key} is an item of the same name");
        if (Category != ItemCategory.Other && OtherCategory != "")
            yield return new(
                $"'OtherCategory: {OtherCategory}' counts only beside 'Category: Other'",
                Category.ToString()
            );
        if (Category == ItemCategory.Other && KVR_ItemDatabaseConfig.Instance is { } config)
            if (!config.otherCategories.Contains(OtherCategory))
                yield return new(
                    $"no category '{OtherCategory}' among the otherCategories of Config/ItemDatabaseConfig",
                    OtherCategory,
                    config.otherCategories
                );
    }
}
