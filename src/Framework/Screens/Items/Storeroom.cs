namespace quillmoor.uimanager.runtime;

/// <summary>
/// For makers: gives an empty inventory something to show, and lets its open window follow what comes and goes.
/// </summary>
public sealed class Storeroom : Component
{
    public KVR_InventoryUIManager screens = null!;

    /// <summary>How many of each.</summary>
    public Dictionary<string, int> Things = [];

    /// <summary>They are there: now labels can tell of them.</summary>
    public SceneEvent Filled = new();

    KVR_Inventory? inventory;

    protected override void Start() =>
        Here.Items?.OnInventoryLoadedAndReady(screens.inventoryManager!.inventory!.InventoryKey, loaded =>
        {
            inventory = loaded;
            loaded.ItemAddedForUI += screens.itemController!.ItemAddedForUI;
            loaded.ItemRemovedForUI += screens.itemController.ItemRemovedForUI;
            if (loaded.Items.Count == 0)
                foreach (var (name, amount) in Things)
                    loaded.AddItem(name, amount);
            // The start-up does so for the player's own things.
            foreach (var entry in loaded.GetEntries())
                if (entry.canLevelUp)
                    loaded.levelUpService.GetAndSetCurrentValues(entry);
            Filled.Raise();
        });

    protected override void OnDestroy()
    {
        if (inventory is null || !screens.itemController.Alive())
            return;
        inventory.ItemAddedForUI -= screens.itemController.ItemAddedForUI;
        inventory.ItemRemovedForUI -= screens.itemController.ItemRemovedForUI;
    }

    public void Give(string item) => inventory?.AddItem(item);

    public void Take(string item) => inventory?.RemoveItem(item);
}
