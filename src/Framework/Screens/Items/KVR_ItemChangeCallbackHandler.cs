using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>
/// Keeps the rows of an open upgrade window true: what the player holds of each thing that the upgrade needs.
/// Counts the needs that are met, and lets the window lay out its buttons anew when one of them changes.
/// </summary>
public sealed class KVR_ItemChangeCallbackHandler
{
    const int Unchanged = -1;

    public KVR_InventoryManager inventoryManager;
    public int hasEnoughCount;
    public bool hasEnoughOfAllCurrencies;
    public event Action? destroyedEvent;

    public KVR_ItemChangeCallbackHandler(KVR_InventoryManager inventoryManager)
    {
        this.inventoryManager = inventoryManager;
        inventoryManager.destroyedEvent += ManagerDestroyed;
    }

    ILevelUpService Levels => inventoryManager.inventory!.levelUpService;

    void ManagerDestroyed() => destroyedEvent.Raise();

    /// <summary>Lets the inventory's manager forget it; its window has gone.</summary>
    public void Release() => inventoryManager.destroyedEvent -= ManagerDestroyed;

    /// <summary>Follows one need until its window closes or goes.</summary>
    /// <param name="ui">The window.</param>
    /// <param name="itemEntry">What is upgraded.</param>
    /// <param name="checkItem">What it needs.</param>
    /// <param name="hasEnough">Whether he has enough of it now.</param>
    /// <param name="currentNeeded">How much.</param>
    /// <param name="currentTotal">How much he holds.</param>
    /// <param name="neededTmp">The row's text.</param>
    /// <param name="setupButtonsAction">Called when he has just got enough, or no longer has.</param>
    /// <param name="getTotal">Reads what he holds.</param>
    /// <param name="getNeeded">Reads what the next upgrade needs.</param>
    /// <param name="itemMatch">Whether an item concerns this need.</param>
    /// <param name="onUpgradeSuccesful">Called after each upgrade.</param>
    public void SetupItemChangeCallbacks<T>(
        KVR_UIElement ui,
        ItemEntry itemEntry,
        T checkItem,
        bool hasEnough,
        int currentNeeded,
        int currentTotal,
        Text? neededTmp,
        Action? setupButtonsAction,
        Func<T, int> getTotal,
        Func<T, int> getNeeded,
        Predicate<string> itemMatch,
        Action? onUpgradeSuccesful
    )
    {
        int newNeeded = Unchanged;
        int newTotal = Unchanged;
        var ownName = itemEntry.kvrItem.Name;
        var inventory = inventoryManager.inventory!;
        inventory.OnItemUpgraded += Upgraded;
        inventory.ItemAdded += Moved;
        inventory.ItemRemoved += Moved;
        destroyedEvent += UnsubscribeAll;
        ui.PreCloseAction.Add(UnsubscribeAll);
        ui.Gone += UnsubscribeAll;

        void Upgraded(string name, int _)
        {
            if (name != ownName)
                return;
            SomethingChanged(name, getNeeded(checkItem), Unchanged);
            onUpgradeSuccesful.Raise();
        }

        void Moved(string name, int _) => SomethingChanged(name, Unchanged, getTotal(checkItem));

        void SomethingChanged(string name, int changedNeeded, int changedTotal)
        {
            if (!itemMatch(name) && name != ownName)
                return;
            if (changedNeeded != Unchanged)
                newNeeded = changedNeeded;
            if (changedTotal != Unchanged)
                newTotal = changedTotal;
            int needed = newNeeded != Unchanged ? newNeeded : currentNeeded;
            int total = newTotal != Unchanged ? newTotal : currentTotal;
            bool had = hasEnough;
            hasEnough = total >= needed;
            if (neededTmp.Alive())
                neededTmp.Text = hasEnough ? $"{total}/{needed}" : $"<color=red>{total}</color>/{needed}";
            if (had == hasEnough)
                return;
            hasEnoughCount += hasEnough ? 1 : -1;
            hasEnoughOfAllCurrencies = hasEnoughCount >= NeedsOf(itemEntry);
            HasEnoughCountChanged(setupButtonsAction, itemEntry);
        }

        void UnsubscribeAll()
        {
            inventory.OnItemUpgraded -= Upgraded;
            inventory.ItemAdded -= Moved;
            inventory.ItemRemoved -= Moved;
            destroyedEvent -= UnsubscribeAll;
        }
    }

    static int NeedsOf(ItemEntry entry)
    {
        int count = entry.canLevelUp ? entry.statItem!.levelUpData?.currencies.Count ?? 0 : 0;
        if (entry.structureItem?.levelUpData is { } building)
            count += building.checkOtherItemLevel.Count + (entry.needsResourceItems ? 1 : 0);
        return count;
    }

    public void HasEnoughCountChanged(Action? setupButtonsAction, ItemEntry entry) =>
        setupButtonsAction.Raise();

    public Dictionary<string, int> RequestCurrencyInfo(ItemEntry entry) =>
        Levels.FindCurrentCurrencyCost(entry);

    public Dictionary<string, int> RequestOtherItemLevelInfo(ItemEntry entry) =>
        Levels.FindOtherItemLevelRequirment(entry);

    public (string? Name, int Amount) RequestResourceInfo(ItemEntry entry) =>
        Levels.FindResourceItemRequirment(entry);
}
