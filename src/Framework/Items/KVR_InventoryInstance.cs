namespace Duskline.Framework;

/// <summary>
/// Knows every inventory. At start-up it loads them and then answers all who asked too early;
/// the first inventory of the list is the player's own.
/// </summary>
[Order(-1)]
public class KVR_InventoryInstance : KVR_MonoInitializableBase
{
    public List<AssetRef<KVR_Inventory>> inventoryAssetReferences = [];

    /// <summary>Raised once all inventories are ready.</summary>
    public SceneEvent initializedEvent = new();

    [State]
    public Dictionary<string, KVR_Inventory> Inventories = [];

    [State]
    public KVR_Inventory? DefaultInventory;

    /// <summary>Every inventory has arrived; some may not be ready yet.</summary>
    [State]
    public bool InventoriesLoaded;

    [State]
    public bool Initialized;

    /// <summary>For packages that wait for everything the start-up step loads.</summary>
    public bool PackagesLoaded => Initialized;

    readonly SceneEvent afterInitCallback = new();

    public static KVR_InventoryInstance? Instance { get; private set; }

    public override string Id => "ItemDatabase";
    public override bool IsCritical => true;

    [OnReset]
    static void Forget() => Instance = null;

    protected override void OnAwake()
    {
        if (this.IsSpare(Instance))
            return;
        Instance = this;
        Object.SurviveLoads();
    }

    protected override async Task InitializeStart(CancellationToken cancellation)
    {
        var config = KVR_ItemDatabaseConfig.Instance
            ?? throw new InvalidOperationException("ItemDatabaseConfig is missing");
        config.Initialize();
        InventoriesLoaded = Initialized = false;

        var loads = inventoryAssetReferences.ConvertAll(Assets.LoadAsync);
        for (var i = 0; i < loads.Count; i++)
        {
            await loads[i];
            if (loads[i].Result is { } inventory)
                Register(inventory, isDefault: i == 0);
            else
                config.DebugLogError($"Failed to load inventory asset: {inventoryAssetReferences[i].Key}");
        }
        if (cancellation.IsCancellationRequested)
        {
            config.DebugLogError("Inventory loading cancelled");
            throw new OperationCanceledException("Inventory loading was cancelled", cancellation);
        }

        InventoriesLoaded = true;
        foreach (var inventory in Inventories.Values)
            inventory.Initialize();
        Initialized = true;
        afterInitCallback.Raise();
        afterInitCallback.RemoveAll();
        initializedEvent.Raise();
        InitializeSuccess();
    }

    void Register(KVR_Inventory inventory, bool isDefault)
    {
        Inventories[inventory.InventoryKey] = inventory;
        if (isDefault)
            DefaultInventory = inventory;
        inventory.Ready = false;
    }

    /// <summary>The player's own inventory; none before it has arrived.</summary>
    public KVR_Inventory? Inventory() => DefaultInventory;

    /// <summary>The inventory of this key, else the player's own.</summary>
    public KVR_Inventory? Inventory(string inventoryKey)
    {
        if (Inventories.TryGetValue(inventoryKey, out var inventory))
            return inventory;
        if (DefaultInventory is null)
            KVR_ItemDatabaseConfig.Instance?.DebugLogError($"Inventory with key '{inventoryKey}' not found.");
        else
            KVR_ItemDatabaseConfig.Instance?.DebugLogWarning(
                $"Inventory with key '{inventoryKey}' not found. "
                    + $"Returning default inventory with key {DefaultInventory.InventoryKey}."
            );
        return DefaultInventory;
    }

    public bool TryGetInventory(out KVR_Inventory? inventory) => TryGetInventory(null, out inventory);

    /// <summary>False until all inventories have arrived. A blank key means the player's own.</summary>
    public bool TryGetInventory(string? inventoryKey, out KVR_Inventory? inventory)
    {
        inventory =
            !InventoriesLoaded ? null
            : string.IsNullOrWhiteSpace(inventoryKey) ? DefaultInventory
            : Inventories.GetValueOrDefault(inventoryKey);
        return inventory is not null;
    }

    public void OnInventoryLoaded(Action<KVR_Inventory>? callback) => OnInventoryLoaded(null, callback);

    /// <summary>Hands over the inventory now, or at the end of start-up. It may not be ready yet.</summary>
    public void OnInventoryLoaded(string? inventoryKey, Action<KVR_Inventory>? callback)
    {
        if (TryGetInventory(inventoryKey, out var inventory))
            callback.Raise(inventory!);
        else
            afterInitCallback.Add(() =>
            {
                if (TryGetInventory(inventoryKey, out var late))
                    callback.Raise(late!);
                else
                    KVR_ItemDatabaseConfig.Instance?.DebugLogError(
                        string.IsNullOrWhiteSpace(inventoryKey)
                            ? "Default inventory not found after initialization."
                            : $"Inventory with key '{inventoryKey}' not found after initialization."
                    );
            });
    }

    public void OnInventoryLoadedAndReady(Action<KVR_Inventory>? callback) =>
        OnInventoryLoadedAndReady(null, callback);

    /// <summary>Hands over the inventory as soon as it can be used.</summary>
    public void OnInventoryLoadedAndReady(string? inventoryKey, Action<KVR_Inventory>? callback) =>
        OnInventoryLoaded(inventoryKey, inventory => inventory.OnReady(() => callback.Raise(inventory)));

    /// <summary>Hands over the scene component that shows the inventory, as soon as there is one.</summary>
    public void OnInventoryManagerAssigned(string? inventoryKey, Action<KVR_InventoryManager> callback) =>
        OnInventoryLoaded(inventoryKey, inventory => inventory.OnManagerAssigned(callback));
}
