namespace Duskline.Game;

/// <summary>Marks on cards and details: this can be upgraded, this would help now.</summary>
public sealed partial class EquipmentMenu
{
    public void CheckNotificationOnEquipmentUi(KVR_UIElement? card, ItemEntry? entry)
    {
        if (!card.Alive())
            return;
        if (entry is null || Owned?.HasItem(entry.kvrItem.Name) != true)
            card.Show(CardParts.Objects.Upgrade, false);
        else if (entry.kvrItem is GunItem gun)
            card.Show(CardParts.Objects.Upgrade, Equipment?.IsOwn(gun) == true && CanUpgrade(entry));
        else if (entry.kvrItem.Category == ItemCategory.Consumable)
            card.Show(CardParts.Objects.Upgrade, WouldHelp(entry));
    }

    public void CheckNotificationOnAllEquipmentUis()
    {
        foreach (var (item, card) in spawnedGunItems.Values)
            CheckNotificationOnEquipmentUi(card, Owned?.GetItemEntry(item.Name));
        foreach (var (item, card) in spawnedConsumableItems.Values)
            CheckNotificationOnEquipmentUi(card, Owned?.GetItemEntry(item.Name));
    }

    public void CheckUpgradeNotificaiton()
    {
        if (EquipmentDetailsItem is { unlockedByDefault: true })
            equipmentDetailsUi
                .OrNull()
                ?.Show(
                    DetailsParts.Objects.CanUpgrade,
                    CanUpgrade(Owned?.GetItemEntry(EquipmentDetailsItem.Name))
                );
    }

    static bool CanUpgrade(ItemEntry? entry) =>
        entry is not null
        && InventoryBridge.Instance.OrNull()?.levelUpManager.OrNull()?.GetIsItemUpgradeable(entry) == true;

    public void CheckConsumeNotificaiton(KVR_UIElement details, ItemEntry entry) =>
        details.Show(DetailsParts.Objects.Helps, WouldHelp(entry));

    static bool WouldHelp(ItemEntry entry) =>
        entry.statItem?.Stats is { } stats
        && Game?._playerManager.OrNull() is { } player
        && (
            player.isThirstCritical && stats.ContainsKey("Thirst")
            || player.isHungerCritical && stats.ContainsKey("Hunger")
            || player.ishealthCritical && stats.ContainsKey("Health")
        );
}
