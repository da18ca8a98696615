namespace Duskline.Framework;

public partial class KVR_Inventory
{
    // Stat values are not stored: the level-up rules compute them from the level.

    string StorageKey(string uniqueName) => $"{saveLoadPrefix}_{InventoryKey}_{uniqueName}";

    public void Save(ItemEntry entry)
    {
        var key = StorageKey(Config.GetUniqueItemName(entry));
        PlayerPrefsKVR.SetInt(key + "_Quantity", entry.quantity);
        if (!entry.hasStats)
            return;
        // Without its level data, which a mistake in content can take away for one start, an item has level 0: that
        // must not replace the one that he paid for.
        if (entry.statItem!.levelUpData is not null)
            PlayerPrefsKVR.SetInt(key + "_currentLevel", entry.currentLevel);
        PlayerPrefsKVR.SetInt(key + "_currentUpgradeProgress", entry.currentUpgradeProgress);
        if (entry.needsResourceItems)
            PlayerPrefsKVR.SetInt(
                $"{key}_ResourceItem_{entry.currentResourceItem.Name}",
                entry.currentResourceItem.Amount
            );
    }

    // What belongs to the inventory's things lies beside them.

    public int GetInt(string key, int defaultValue = 0) => PlayerPrefsKVR.GetInt(key, defaultValue);

    public void SetInt(string key, int value) => PlayerPrefsKVR.SetInt(key, value);

    public string GetString(string key, string defaultValue = "") =>
        PlayerPrefsKVR.GetString(key, defaultValue);

    public void SetString(string key, string value) => PlayerPrefsKVR.SetString(key, value);

    public float GetFloat(string key, float defaultValue = 0) => PlayerPrefsKVR.GetFloat(key, defaultValue);

    public void SetFloat(string key, float value) => PlayerPrefsKVR.SetFloat(key, value);

    public bool HasKey(string key) => PlayerPrefsKVR.HasKey(key);

    public void DeleteKey(string key) => PlayerPrefsKVR.DeleteKey(key);

    public void SaveAll()
    {
        foreach (var entry in Items.Values)
            Save(entry);
    }

    void SaveIfAutomatic(ItemEntry entry)
    {
        if (Config.autoSave)
            Save(entry);
    }

    void SaveMaxQuantity(KVR_Item item)
    {
        var held = GetItemEntries(item.Name);
        if (held.Count == 0)
            PlayerPrefsKVR.SetInt(StorageKey(item.Name) + "_MaxQuantity", item.MaxQuantity);
        foreach (var entry in held)
            PlayerPrefsKVR.SetInt(
                StorageKey(Config.GetUniqueItemName(entry)) + "_MaxQuantity",
                item.MaxQuantity
            );
    }

    /// <summary>
    /// Forgets an entry. What a building has been brought is kept for the day it is built again.
    /// </summary>
    public void Delete(ItemEntry entry)
    {
        var key = StorageKey(Config.GetUniqueItemName(entry));
        PlayerPrefsKVR.DeleteKey(key + "_Quantity");
        PlayerPrefsKVR.DeleteKey(key + "_MaxQuantity");
        if (!entry.hasStats)
            return;
        PlayerPrefsKVR.DeleteKey(key + "_currentLevel");
        PlayerPrefsKVR.DeleteKey(key + "_currentUpgradeProgress");
    }

    /// <summary>Rebuilds the contents from what is stored.</summary>
    public void Load()
    {
        Items = [];
        foreach (var item in Config.itemDatabase.Values)
            if (item is KVR_StatItem { hasRarity: true })
                for (var rarity = ItemRarity.Common; rarity <= ItemRarity.Legendary; rarity++)
                    LoadEntry(item, rarity);
            else
                LoadEntry(item, ItemRarity.None);
    }

    /// <summary>
    /// What went wrong halfway was taken back in the store: so it is here. Whoever knows an entry keeps it.
    /// </summary>
    void ReadAgain()
    {
        if (!Ready || !Config.autoSave)
            return;
        var held = Items;
        var before = held.ToDictionary(one => one.Key, one => one.Value.quantity);
        Load();
        foreach (var (name, stored) in Items.ToArray())
            if (held.TryGetValue(name, out var known))
            {
                known.quantity = stored.quantity;
                known.currentLevel = stored.currentLevel;
                known.currentUpgradeProgress = stored.currentUpgradeProgress;
                known.currentResourceItem = stored.currentResourceItem;
                Items[name] = known;
            }
        foreach (var entry in Items.Values)
            inventoryServices.LevelUpsIfAny?.GetAndSetCurrentValues(entry);
        foreach (var name in before.Keys.Union(Items.Keys).ToArray())
        {
            int now = Items.GetValueOrDefault(name)?.quantity ?? 0;
            if (now == before.GetValueOrDefault(name))
                continue;
            ItemQuantityChanged.RaiseEach(heard => heard(name, now));
            RefreshCurrencyUIEvent.Raise(name);
        }
    }

    void LoadEntry(KVR_Item item, ItemRarity rarity)
    {
        var uniqueName = Config.GetUniqueItemName(item.Name, rarity);
        var key = StorageKey(uniqueName);
        if (!PlayerPrefsKVR.HasKey(key + "_Quantity"))
            return;

        var entry = NewEntry(item, PlayerPrefsKVR.GetInt(key + "_Quantity", 0));
        entry.itemRarity = rarity;
        item.MaxQuantity = PlayerPrefsKVR.GetInt(key + "_MaxQuantity", item.MaxQuantity);
        Items.Add(uniqueName, entry);

        if (entry.statItem is not { } statItem)
            return;
        if (statItem.levelUpData is { } levels)
            entry.currentLevel = PlayerPrefsKVR.GetInt(key + "_currentLevel", levels.startingLevel);
        entry.currentUpgradeProgress = PlayerPrefsKVR.GetInt(key + "_currentUpgradeProgress", 0);
        if (entry.ResourceToBring is { Name: var resource })
            entry.currentResourceItem = (
                resource,
                PlayerPrefsKVR.GetInt($"{key}_ResourceItem_{resource}", 0)
            );
    }
}
