namespace Duskline.Framework;

/// <summary>
/// What a player owns. Everything that is granted or spent goes through <c>AddItem</c> and <c>RemoveItem</c>,
/// which report every change and store it. Names that no item has are ignored.
/// </summary>
public partial class KVR_Inventory : Asset
{
    /// <summary>What every saved value of an inventory begins with.</summary>
    public const string saveLoadPrefix = "I";

    /// <summary>What the keys of all words about items begin with.</summary>
    public const string localizationPrefix = "ID";

    /// <summary>Other packages find the inventory by this key; saved data carries it.</summary>
    public string InventoryKey = "KVR_Inventory";

    /// <summary>Items gained in the menu are shown on the rewards screen.</summary>
    public bool spawnRewardsScreenOnAdd;

    /// <summary>Entries that reach 0 disappear. Spent currencies stay until the next start.</summary>
    public bool autoRemove0QuantityItems = true;
    public RandomEquipmentItemList? randomEquipmentItemList;
    public RandomMaterialList? RandomMaterialList;

    /// <summary>The component that shows this inventory in the scene.</summary>
    [State]
    public KVR_InventoryManager? manager;

    /// <summary>Unique item name to held item, oldest first.</summary>
    [State]
    public Dictionary<string, ItemEntry> Items = [];

    /// <summary>Loaded and usable.</summary>
    [State]
    public bool Ready;

    /// <summary>A scene component has been assigned.</summary>
    [State]
    public bool initialized;

    [State]
    public InventoryServices inventoryServices = new();

    readonly SceneEvent onReady = new();
    readonly SceneEvent<KVR_InventoryManager> onManagerAssigned = new();

    public KVR_ItemDatabaseConfig Config =>
        KVR_ItemDatabaseConfig.Instance
        ?? throw new InvalidOperationException("ItemDatabaseConfig is missing");

    public ILevelUpService levelUpService => inventoryServices.levelUpService;

    public delegate void InventoryEventDelegate(string itemName, int quantity);

    public delegate void StatEventDelegate(string itemName, string statKey, float value);

    public delegate void UIEventDelegate(ItemEntry entry, int quantity);

    /// <summary>The scene object marks where the flying icons begin or end.</summary>
    public delegate void UIEventDelegateWithPosition(string itemName, int quantity, SceneObject? place);

    public delegate void LevelChangeDelegate(string itemName, int newValue);

    public event InventoryEventDelegate? ItemAdded;
    public event InventoryEventDelegate? ItemRemoved;
    public event InventoryEventDelegate? ItemQuantityChanged;
    public event InventoryEventDelegate? NewItemAdded;
    public event StatEventDelegate? StatChanged;
    public event UIEventDelegate? ItemAddedForUI;
    public event UIEventDelegate? ItemRemovedForUI;
    public event UIEventDelegate? ItemUpgradedForUI;
    public event UIEventDelegateWithPosition? ItemAddedForUIWithPosition;
    public event UIEventDelegateWithPosition? ItemRemovedForUIWithPosition;
    public event Action<string>? RefreshCurrencyUIEvent;
    public event InventoryEventDelegate? OnItemUpgraded;
    public event LevelChangeDelegate? OnItemLevelChanged;
    public event LevelChangeDelegate? OnItemUpgradeProgressChanged;
    public event Action<ItemEntry, bool>? SetItemUpgradeableEvent;
    public event Action<ItemEntry, (string Name, int Amount)>? ResourceItemChangedEvent;

    /// <summary>Loads the contents. A scene component that is already there stays assigned.</summary>
    public void Initialize()
    {
        Ready = false;
        initialized = manager.Alive();
        Load();
        PlayerPrefsKVR.TakenBack -= ReadAgain;
        PlayerPrefsKVR.TakenBack += ReadAgain;
        Ready = true;
        onReady.Raise();
        onReady.RemoveAll();
        if (autoRemove0QuantityItems)
            Remove0QuantityItems();
    }

    /// <summary>Runs the action now, or as soon as the contents are loaded.</summary>
    public void OnReady(Action action)
    {
        if (Ready)
            action.Raise();
        else
            onReady.Add(action);
    }

    public void AssignManager(KVR_InventoryManager newManager)
    {
        manager = newManager;
        initialized = true;
        onManagerAssigned.Raise(newManager);
        onManagerAssigned.RemoveAll();
    }

    /// <summary>Runs the action now, or as soon as a scene component shows this inventory.</summary>
    public void OnManagerAssigned(Action<KVR_InventoryManager> action)
    {
        if (initialized && manager.Alive())
            action.Raise(manager);
        else
            onManagerAssigned.Add(action);
    }
}
