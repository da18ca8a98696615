namespace Duskline.Game;

/// <summary>Leads the game's code to what the player owns.</summary>
public sealed class InventoryBridge : Component
{
    public static InventoryBridge? Instance { get; private set; }

    public KVR_InventoryManager? inventoryManager;
    public KVR_LevelUpManager? levelUpManager;
    public KVR_InventoryUIManager? inventoryUIManager;

    [OnReset]
    static void Forget() => Instance = null;

    protected override void Awake()
    {
        if (!this.IsSpare(Instance))
            Instance = this;
    }

    protected override void OnDestroy()
    {
        if (Instance == this)
            Instance = null;
    }

    public void SpawnItemDetailsUI(
        string itemName,
        AssetRef<Template> customItemDetailsUI,
        Action<KVR_UIElement>? onSpawned
    )
    {
        if (inventoryManager.OrNull()?.inventory?.GetItemEntry(itemName) is { } entry)
            inventoryUIManager.OrNull()?.SpawnItemDetailsUI(entry, customItemDetailsUI, onSpawned, null, true);
        else
            Log.Error($"Item with name {itemName} not found in inventory.", this);
    }

    /// <summary>For events of the scene: the window with all that he has, where there is one.</summary>
    public void OpenInventory() => inventoryUIManager.OrNull()?.OpenInventory();

    public void ShowUpgradeMenu(KVR_Item item) => ShowUpgradeMenu(item.Name);

    public void ShowUpgradeMenu(string itemName) => SpawnItemDetailsUI(itemName, default, null);
}
