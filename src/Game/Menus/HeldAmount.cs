namespace Duskline.Game;

/// <summary>A label that always says how many of an item the player holds.</summary>
public sealed class HeldAmount : Component
{
    public string item = "";
    public Text? text;
    KVR_Inventory? owned;

    protected override void OnEnable() =>
        KVR_InventoryInstance.Instance.OrNull()?.OnInventoryLoadedAndReady(inventory =>
        {
            if (!this.Alive() || !IsActiveAndEnabled)
                return;
            owned = inventory;
            inventory.ItemAddedForUI += Changed;
            inventory.ItemRemovedForUI += Changed;
            Show();
        });

    protected override void OnDisable()
    {
        if (owned is null)
            return;
        owned.ItemAddedForUI -= Changed;
        owned.ItemRemovedForUI -= Changed;
        owned = null;
    }

    void Changed(ItemEntry entry, int _)
    {
        if (entry.kvrItem.Name == item)
            Show();
    }

    void Show()
    {
        if (text.Alive())
            text.Text = KVR_ItemDatabaseConfig.FormatCurrency(owned!.GetQuantity(item));
    }
}
