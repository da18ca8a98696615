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

    protected override void Awake() => Instance = this;

    protected override void OnDestroy()
    {
        if (Instance == this)
            Instance = null;
    }
}
