namespace Duskline.Game;

/// <summary>A video that was watched to its end pays for the upgrade that the details show.</summary>
public sealed class EquipmentMenuRVExtension : Component
{
    public void UpgradeRv() =>
        InventoryBridge
            .Instance.OrNull()
            ?.inventoryUIManager.OrNull()
            ?.itemController.OrNull()
            ?.LevelUpActionPublic();
}
