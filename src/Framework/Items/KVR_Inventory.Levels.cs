namespace Duskline.Framework;

public partial class KVR_Inventory
{
    /// <summary>Sets level and progress as told; the level-up rules decide them.</summary>
    public void ChangeLevel_Forced(ItemEntry entry, int newLevel, int newUpgradeProgress)
    {
        if (!Ready)
            return;
        var levelChanged = entry.currentLevel != newLevel;
        var progressChanged = entry.currentUpgradeProgress != newUpgradeProgress;
        entry.currentLevel = newLevel;
        entry.currentUpgradeProgress = newUpgradeProgress;
        var name = entry.kvrItem.Name;
        if (levelChanged)
            OnItemLevelChanged.RaiseEach(heard => heard(name, newLevel));
        if (progressChanged)
            OnItemUpgradeProgressChanged.RaiseEach(heard => heard(name, newUpgradeProgress));
        Config.DebugLog($"Changed {name} level to {newLevel} and upgrade progress to {newUpgradeProgress}");
        SaveIfAutomatic(entry);
    }

    /// <summary>Tells screens that an upgrade is complete.</summary>
    public void ItemUpgraded(ItemEntry entry)
    {
        OnItemUpgraded.RaiseEach(heard => heard(entry.kvrItem.Name, 0));
        ItemUpgradedForUI.RaiseEach(heard => heard(entry, 0));
    }

    /// <summary>Passes on what the level-up rules found out: can the player upgrade this now?</summary>
    public void SetItemUpgradeable(ItemEntry entry, bool value) =>
        SetItemUpgradeableEvent.Raise(entry, value);

    public void ChangeStat(string itemName, string statKey, float value)
    {
        if (StatEntry(itemName) is { } entry && entry.statItem!.Stats.ContainsKey(statKey))
            ChangeStat_Forced(entry, statKey, value);
    }

    /// <summary>Sets a stat until the next start; then the level decides again.</summary>
    public void ChangeStat_Forced(ItemEntry entry, string statKey, float value)
    {
        if (!Ready)
            return;
        var name = entry.kvrItem.Name;
        entry.statCurrentValues[statKey] = value;
        StatChanged.RaiseEach(heard => heard(name, statKey, value));
        Config.DebugLog($"Changed {statKey} to {value} for {name}");
    }

    /// <summary>
    /// Carries a resource from the inventory to a building that needs it for its next level.
    /// </summary>
    public void AddToItemResource(
        string itemName,
        string resourceName,
        int quantity = 1,
        SceneObject? to = null
    )
    {
        if (!Ready || !IsItem(itemName) || !IsItem(resourceName) || quantity < 0)
            return;
        string? refusal = null;
        if (Config.itemDatabase[itemName] is not KVR_StructureItem)
            refusal =
                $"Item {itemName} does not support resources (it is not a structure item), "
                + $"cannot add resource {resourceName}";
        else if (!Items.ContainsKey(itemName))
            refusal = $"Item {itemName} not found in inventory, cannot add resource {resourceName}";
        else if (!Items.ContainsKey(resourceName))
            refusal =
                $"Resource item {resourceName} not found in inventory, cannot add resource to item {itemName}";
        // Another resource would take over the amount that the needed one has already brought.
        else if (Items[itemName].ResourceToBring?.Name != resourceName)
            refusal = $"Item {itemName} does not need {resourceName}";
        if (refusal is not null)
        {
            Config.DebugLog(refusal);
            return;
        }
        if (Items[resourceName].quantity < quantity)
            return;

        var entry = Items[itemName];
        var amount = Math.Max(0, Sum(entry.currentResourceItem.Amount, quantity));
        entry.currentResourceItem = (resourceName, amount);
        PlayerPrefsKVR.Together(() =>
        {
            ResourceItemChangedEvent.Raise(entry, (resourceName, amount));
            RemoveItem(resourceName, quantity, to);
            Save(entry);
        });
    }
}
