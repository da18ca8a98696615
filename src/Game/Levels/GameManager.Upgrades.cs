namespace Duskline.Game;

/// <summary>Whether the player can afford something better.</summary>
public sealed partial class GameManager
{
    static KVR_Inventory? Owned => InventoryBridge.Instance.OrNull()?.inventoryManager.OrNull()?.inventory;

    /// <summary>What the next upgrade of an item costs, by currency; empty if he does not own it.</summary>
    public Dictionary<string, int> FindCurrentCurrencyCost(KVR_StatItem item) =>
        Owned?.GetItemEntry(item.Name) is { } entry
        && InventoryBridge.Instance.OrNull()?.levelUpManager.OrNull() is { } prices
            ? prices.FindCurrentCurrencyCost(entry)
            : [];

    public bool IsGunUpgradable() => IsUpgradable(CurrentGunItem);

    /// <summary>A found gun has levels, too, but nobody sells them before it is his.</summary>
    internal bool IsOwnGunUpgradable() => IsHis(CurrentGunItem) && IsGunUpgradable();

    static bool IsHis(KVR_StatItem? item) => item is not GunItem gun || Here.Equipment?.IsOwn(gun) == true;

    public bool IsCharacterUpgradable() => IsUpgradable(Character);

    KVR_StatItem? CurrentGunItem => _playerManager.OrNull()?.CurrentGun.OrNull()?.GunItem;

    static KVR_StatItem? Character =>
        KVR_ItemDatabaseConfig.Instance?.itemDatabase.GetValueOrDefault("Character") as KVR_StatItem;

    public bool IsUpgradable(KVR_StatItem? item)
    {
        if (
            item?.levelUpData is not { } levels
            || Owned is not { } owned
            || owned.GetItemEntry(item.Name) is not { isMaxLevel: false }
        )
            return false;
        var cost = FindCurrentCurrencyCost(item);
        foreach (var price in levels.currencies)
            if (
                price.currency is not { } currency
                || !cost.TryGetValue(currency.Name, out int amount)
                || !owned.HasQuantity(currency.Name, amount)
            )
                return false;
        return true;
    }

    /// <summary>Something came in: does it make an upgrade affordable?</summary>
    public void CheckUpgradeNotification(string addedItemName)
    {
        if (Pays(CurrentGunItem, addedItemName) || Pays(Character, addedItemName))
            Display.MarkBackpack(true);
    }

    bool Pays(KVR_StatItem? item, string currency) =>
        item is not null && IsHis(item) && FindCurrentCurrencyCost(item).ContainsKey(currency) && IsUpgradable(item);

    public void CheckBackpackNotification() =>
        Display.MarkBackpack(
            IsOwnGunUpgradable()
                || IsCharacterUpgradable()
                || _playerManager.OrNull() is { isThirstCritical: true }
        );
}
