namespace Duskline.Framework;

public partial class KVR_Inventory
{
    /// <summary>
    /// Adds as many as fit. Items held per rarity join their Common entry, or the one that a unique name
    /// tells.
    /// </summary>
    public void AddItem(string itemName, int quantity = 1, SceneObject? from = null, bool notify = true)
    {
        if (!Ready || string.IsNullOrWhiteSpace(itemName))
            return;
        if (!Config.itemDatabase.TryGetValue(itemName, out var item))
        {
            if (Config.GetRarityFromUniqueName(itemName) is var rarity and not ItemRarity.None)
                AddItem(Config.GetItemNameFromUniqueName(itemName), rarity, quantity, from, notify);
            return;
        }
        if (item is KVR_StatItem { hasRarity: true })
        {
            AddItem(item.Name, ItemRarity.Common, quantity);
            return;
        }

        if (Items.TryGetValue(itemName, out var entry))
        {
            var old = entry.quantity;
            if (item.MaxQuantity > 0)
            {
                if (quantity > 0 && (long)old + quantity > item.MaxQuantity)
                {
                    LogFull(item, old, quantity);
                    quantity = Math.Max(0, item.MaxQuantity - old);
                }
                if (quantity == 0)
                {
                    LogFull(item, old, quantity);
                    return;
                }
            }
            ChangeQuantity(itemName, entry, Sum(old, quantity), notify);
        }
        else
            entry = AddEntry(item, itemName, ItemRarity.None, ref quantity, notify);

        if (notify)
            ItemAdded.RaiseEach(heard => heard(itemName, quantity));
        ItemAddedForUI.RaiseEach(heard => heard(entry, quantity));
        if (notify && quantity != 0 && item.Category == ItemCategory.Currency)
            ItemAddedForUIWithPosition.RaiseEach(heard => heard(itemName, quantity, from));
        Config.DebugLog($"Added {quantity} {itemName} to the inventory");
    }

    public void AddItem(string itemName, ItemRarity rarity, int quantity = 1, bool notify = true) =>
        AddItem(itemName, rarity, quantity, null, notify);

    /// <summary>Adds to the entry of one rarity. Its events carry the unique name.</summary>
    public void AddItem(
        string itemName,
        ItemRarity rarity,
        int quantity,
        SceneObject? from,
        bool notify = true
    )
    {
        if (!Ready || string.IsNullOrWhiteSpace(itemName))
            return;
        if (!Config.itemDatabase.TryGetValue(itemName, out var item))
            return;
        if (rarity == ItemRarity.None || item is not KVR_StatItem { hasRarity: true })
        {
            Config.DebugLog($"Item {itemName} does not support rarity, adding without rarity");
            AddItem(itemName, quantity, from);
            return;
        }

        var uniqueName = Config.GetUniqueItemName(itemName, rarity);
        if (Items.TryGetValue(uniqueName, out var entry))
        {
            var old = entry.quantity;
            var sum = Sum(old, quantity);
            if (item.MaxQuantity > 0)
            {
                sum = Math.Clamp(sum, 0, Math.Max(old, item.MaxQuantity));
                if (sum == old)
                {
                    LogFull(item, old, quantity);
                    return;
                }
            }
            ChangeQuantity(uniqueName, entry, sum, notify);
        }
        else
            entry = AddEntry(item, uniqueName, rarity, ref quantity, notify);

        if (notify)
            ItemAdded.RaiseEach(heard => heard(uniqueName, quantity));
        ItemAddedForUI.RaiseEach(heard => heard(entry, quantity));
        Config.DebugLog($"Added {quantity} {uniqueName} to the inventory");
    }

    void ChangeQuantity(string key, ItemEntry entry, int quantity, bool notify)
    {
        entry.quantity = quantity;
        if (notify)
            ItemQuantityChanged.RaiseEach(heard => heard(key, quantity));
        SaveIfAutomatic(entry);
    }

    ItemEntry AddEntry(KVR_Item item, string key, ItemRarity rarity, ref int quantity, bool notify)
    {
        if (item.MaxQuantity > 0)
            quantity = Math.Min(quantity, item.MaxQuantity);
        var entry = NewEntry(item, quantity);
        entry.itemRarity = rarity;
        entry.currentLevel = entry.statItem?.levelUpData?.startingLevel ?? 0;
        Items.Add(key, entry);
        int added = quantity;
        if (notify)
            NewItemAdded.RaiseEach(heard => heard(key, added));
        SaveIfAutomatic(entry);
        return entry;
    }

    /// <summary>An entry that no inventory holds yet, with its stats at their starting values.</summary>
    static ItemEntry NewEntry(KVR_Item item, int quantity)
    {
        var entry = new ItemEntry { kvrItem = item, quantity = quantity };
        if (item is KVR_StatItem { Stats: var stats })
            foreach (var (name, values) in stats)
                entry.statCurrentValues[name] = values.StartingValue;
        return entry;
    }

    void LogFull(KVR_Item item, int held, int attempted) =>
        Config.DebugLog(
            $"Cannot add {item.Name} as it would exceed max quantity of {item.MaxQuantity}. "
                + $"Current: {held}, Attempted to add: {attempted}"
        );

    /// <summary>Stops at the largest number: a rich player must not wake up with debts.</summary>
    static int Sum(int a, int b) => (int)Math.Clamp((long)a + b, int.MinValue, int.MaxValue);
}
