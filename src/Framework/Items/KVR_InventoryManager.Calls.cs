namespace Duskline.Framework;

/// <summary>What an authored call learns of an item drawn at random.</summary>
public readonly record struct DrawnItem(
    string Name,
    int Quantity,
    string Category,
    string Rarity,
    Sprite? Icon,
    Sprite? DrawIcon,
    int Index
);

// Calls that content can wire to buttons and events. Queries answer through an event of their own.
public partial class KVR_InventoryManager
{
    public SceneEvent<int> GetQuantityEvent = new();
    public SceneEvent<bool> HasItemEvent = new();
    public SceneEvent<Sprite?> GetItemSpriteEvent = new();
    public SceneEvent<Dictionary<string, HeldItemInfo>?> GetAllItemInfosEvent = new();
    public SceneEvent<DrawnItem> GetRandomEquipmentEvent = new();
    public SceneEvent<DrawnItem> GetRandomItemEvent = new();
    public SceneEvent<(string Rarity, Color Color, Sprite? Icon)> GetRarityInfoEvent = new();
    public SceneEvent<Dictionary<string, float>?> GetAllStatsCurrentValuesEvent = new();
    public SceneEvent<Dictionary<string, StatValues>?> GetAllStatsValuesEvent = new();
    public SceneEvent<float> GetAStatsCurrentValueEvent = new();
    public SceneEvent<Dictionary<string, Dictionary<string, StatValues>>?> GetItemsAndStatsEvent = new();
    public SceneEvent<Dictionary<string, Dictionary<string, StatValues>>?> GetStatItemsEvent = new();
    public SceneEvent<int> GetItemCurrentLevelEvent = new();
    public SceneEvent<int> GetItemCurrentUpgradeProgressEvent = new();

    KVR_Inventory Shown => inventory ?? throw new InvalidOperationException($"{this}: no inventory is set");

    public void AddItem(string itemName, int amount, SceneObject? from = null) =>
        Shown.AddItem(itemName, amount, from);

    public void AddItem(string itemName, int rarity, int amount) =>
        Shown.AddItem(itemName, (ItemRarity)rarity, amount);

    public void AddItem(string itemName, string rarity, int amount = 1) =>
        Shown.AddItem(itemName, Enum.Parse<ItemRarity>(rarity), amount);

    public void RemoveItem(string itemName, int amount, SceneObject? to = null) =>
        Shown.RemoveItem(itemName, amount, to);

    public void RemoveItem(string itemName, int rarity, int amount) =>
        Shown.RemoveItem(itemName, (ItemRarity)rarity, amount);

    public void RemoveItem(string itemName, string rarity, int amount = 1) =>
        Shown.RemoveItem(itemName, Enum.Parse<ItemRarity>(rarity), amount);

    public void RemoveAllItems() => Shown.RemoveAllItems();

    public void SetItemMaxQuantity(string itemName, int newMaxQuantity) =>
        Shown.SetItemMaxQuantity(itemName, newMaxQuantity);

    public void ChangeStat(string itemName, string statKey, float value) =>
        Shown.ChangeStat(itemName, statKey, value);

    public void SetQuantity(string itemName, int amount) => Shown.SetQuantity(itemName, amount);

    public ItemEntry? GetItemEntry(string itemName) => Shown.GetItemEntry(itemName);

    public void GetItemAmount(string itemName) => GetQuantityEvent.Raise(Shown.GetQuantity(itemName));

    /// <summary>At least this many are held.</summary>
    public bool HasItem(string itemName, int amount = 1)
    {
        var has = Shown.Ready && Shown.HasQuantity(itemName, Math.Max(1, amount));
        HasItemEvent.Raise(has);
        return has;
    }

    public void GetItemSprite(string itemName) => GetItemSpriteEvent.Raise(Shown.GetItemSprite(itemName));

    public void GetAllItemInfos() => GetAllItemInfosEvent.Raise(Shown.GetAllItemInfos());

    public void GetAllStatsCurrentValues(string itemName) =>
        GetAllStatsCurrentValuesEvent.Raise(Shown.GetAllStatsCurrentValues(itemName));

    public void GetAllStatsValues(string itemName) =>
        GetAllStatsValuesEvent.Raise(Shown.GetAllStatsValues(itemName));

    public void GetAStatsCurrentValue(string itemName, string statKey) =>
        GetAStatsCurrentValueEvent.Raise(Shown.GetAStatsCurrentValue(itemName, statKey));

    public void GetItemsAndStats() => GetItemsAndStatsEvent.Raise(Shown.GetItemsAndStats());

    public void GetStatItems() => GetStatItemsEvent.Raise(Shown.GetStatItems());

    /// <summary>No answer for an item that is not held or has no levels.</summary>
    public void GetItemCurrentLevel(string itemName)
    {
        if (Shown.Items.GetValueOrDefault(itemName) is { canLevelUp: true } entry)
            GetItemCurrentLevelEvent.Raise(entry.currentLevel);
    }

    /// <summary>−1 for an item whose levels have no steps in between.</summary>
    public void GetItemCurrentUpgradeProgress(string itemName)
    {
        if (Shown.Items.GetValueOrDefault(itemName) is { canLevelUp: true } entry)
            GetItemCurrentUpgradeProgressEvent.Raise(entry.canUpgrade ? entry.currentUpgradeProgress : -1);
    }

    public void FindRandomItem(ItemCategory category)
    {
        if (Shown.FindNextRandomItem(category, out var found))
            GetRandomItemEvent.Raise(Describe(found));
    }

    public void GetRandomItemByIndex(ItemCategory category, int index)
    {
        if (Shown.GetRandomItemByIndex(category, index, out var found))
            (category == ItemCategory.Equipment ? GetRandomEquipmentEvent : GetRandomItemEvent).Raise(
                Describe(found)
            );
    }

    public void FindRandomItem(string category) => FindRandomItem(Enum.Parse<ItemCategory>(category));

    public void GetRandomItemByIndex(string category, int index) =>
        GetRandomItemByIndex(Enum.Parse<ItemCategory>(category), index);

    static DrawnItem Describe(RandomItemEntryInfo found)
    {
        var item = found.itemEntry.kvrItem;
        return new(
            item.Name,
            found.itemEntry.quantity,
            item.Category.ToString(),
            found.itemEntry.itemRarity.ToString(),
            item.Icon,
            found.randomItemIcon,
            found.randomizationIndex
        );
    }

    public void GetRarityInfo(string rarity)
    {
        var info = Shown.Config.GetRarityInfo(Enum.Parse<ItemRarity>(rarity));
        GetRarityInfoEvent.Raise((info.Rarity.ToString(), info.Color, info.Icon));
    }
}
