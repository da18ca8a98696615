namespace Duskline.Framework;

/// <summary>
/// Turns levels into stats and costs, and carries out upgrades, for the items of one inventory.
/// </summary>
public partial class KVR_LevelUpManager : KVR_MonoInitializableBase, ILevelUpService
{
    /// <summary>Empty means the player's own inventory.</summary>
    public string InventoryKey = "";

    [State]
    public KVR_InventoryManager? inventoryManager;

    /// <summary>Takes the costs that <c>GetCurrentCurrencyCost</c> was asked for.</summary>
    public SceneEvent<Dictionary<string, int>> GetCurrentCurrencyCostEvent = new();

    public override string Id => "LevelUpManager";
    public override IReadOnlyList<string> DependsOn => ["ItemDatabase"];
    public override bool IsCritical => true;

    KVR_Inventory Inventory =>
        inventoryManager.OrNull()?.inventory
        ?? throw new InvalidOperationException(
            $"{this}: no KVR_InventoryManager shows inventory '{InventoryKey}'"
        );

    protected override void OnAwake()
    {
        var registry = Here.Items
            ?? throw new InvalidOperationException($"{this}: the scene has no KVR_InventoryInstance");
        registry.OnInventoryManagerAssigned(InventoryKey, manager =>
        {
            if (!this.Alive())
                return;
            inventoryManager = manager;
            Inventory.inventoryServices.Register(this);
        });
    }

    protected override async Task InitializeStart(CancellationToken cancellation)
    {
        // The step before this one only has to have begun.
        while (!KVR_InventoryInstance.Instance!.InventoriesLoaded)
        {
            if (cancellation.IsCancellationRequested)
                throw new OperationCanceledException("Level up initialization cancelled", cancellation);
            await Task.Yield();
        }
        foreach (var entry in Inventory.Items.Values)
            GetAndSetCurrentValues(entry);
        InitializeSuccess();
    }

    public LevelUpUIData SetupUpgrade(ItemEntry entry)
    {
        var data = LevelsOf(entry);
        var covered = IsCovered(entry);
        var byVideo = !covered && data.canLevelupWithRv;
        return new()
        {
            itemEntry = entry,
            hasEnoughCurrnecy = covered,
            maxLevel = entry.currentLevel >= data.maxLevel,
            validLevelUp = covered && entry.currentLevel < data.maxLevel,
            rvNeeded = byVideo,
            nextUpgradeValues = GetNextUpgradeValues(entry),
            currentCurrencyCostDict = FindCurrentCurrencyCost(entry),
            currentReqDict = entry.needsResourceItems ? FindResourceItemRequirment(entry) : default,
            currentOtherItemLevelDict = entry.structureItem is null
                ? null
                : FindOtherItemLevelRequirment(entry),
            upgradeButtonClickedAction = button =>
                PlayerPrefsKVR.Together(() =>
                {
                    if (byVideo || Pay(entry, button))
                        Upgrade(entry);
                }),
        };
    }

    /// <summary>
    /// Spends the price as it is now. A second press on a button that was set up once must not upgrade for
    /// less.
    /// </summary>
    bool Pay(ItemEntry entry, SceneObject? button)
    {
        if (entry.isMaxLevel || !IsCovered(entry))
            return false;
        var costs = FindCurrentCurrencyCost(entry);
        foreach (var row in LevelsOf(entry).currencies)
            if (row is { consume: true, currency.Name: var currency } && costs[currency] > 0)
                Inventory.RemoveItem(currency, costs[currency], button);
        return true;
    }

    /// <summary>One step up, free of charge. Nothing happens at the highest level.</summary>
    public void Upgrade(ItemEntry entry)
    {
        if (entry.isMaxLevel)
            return;
        var data = LevelsOf(entry);
        var progress = entry.currentUpgradeProgress;
        var full = data.upgradesPerLevel < 2 || ++progress >= data.upgradesPerLevel;
        if (full && data.upgradesPerLevel >= 2)
            progress = 0;
        Inventory.ChangeLevel_Forced(entry, entry.currentLevel + (full ? 1 : 0), progress);

        if (full || !data.upgradeOnlyInLevel)
            RaiseStats(entry);
        Inventory.ItemUpgraded(entry);
    }

    void RaiseStats(ItemEntry entry)
    {
        var item = entry.statItem!;
        var shown = new Dictionary<string, (Sprite? Icon, float Before, float Change, bool Flag)>();
        foreach (var (stat, change) in GetCurrentUpgradeValues(entry))
        {
            var before = entry.statCurrentValues[stat];
            shown[stat] = (item.GetStatSprite(stat), before, change, false);
            Inventory.ChangeStat_Forced(entry, stat, before + change);
        }
        inventoryManager!.SpawnUpgradedUITextBox(new(item.Icon, shown));
    }

    public bool GetIsItemUpgradeable(ItemEntry entry)
    {
        if (!entry.canLevelUp)
            return false;
        var upgradeable = !entry.isMaxLevel && CanAfford(entry);
        Inventory.SetItemUpgradeable(entry, upgradeable);
        return upgradeable;
    }

    public void GetCurrentCurrencyCost(string itemName)
    {
        if (Inventory.Items.GetValueOrDefault(itemName) is { canLevelUp: true } entry)
            GetCurrentCurrencyCostEvent.Raise(FindCurrentCurrencyCost(entry));
    }

    static KVR_LevelUpData LevelsOf(ItemEntry entry) =>
        entry.statItem?.levelUpData
        ?? throw new InvalidOperationException($"{entry.kvrItem.Name} has no level-up data");
}
