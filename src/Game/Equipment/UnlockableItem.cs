namespace Duskline.Game;

/// <summary>An item that is owned from the start, bought, or won by watching a video.</summary>
public class UnlockableItem : SpawnableItem
{
    /// <summary>For a gun it also means that it is never lost.</summary>
    public bool unlockedByDefault;
    public bool unlockable;
    public bool unlockableByCurrency;
    public List<CurrencyData> CurrencyDatas = [];

    /// <summary>Watching a video unlocks it while he can't pay. Nobody sees that without videos.</summary>
    public bool unlockableByRv;

    /// <summary>
    /// Its price, which grows with every other one that was unlocked. Empty if it has none.
    /// </summary>
    public Dictionary<KVR_Item, int> GetCurrentUnlockCosts(int unlockedCardCount)
    {
        var costs = new Dictionary<KVR_Item, int>();
        if (unlockedByDefault || !unlockable || !unlockableByCurrency)
            return costs;
        foreach (var price in CurrencyDatas)
            if (price.currency is { } currency)
                costs.Add(currency, CostOf(price, unlockedCardCount));
        return costs;
    }

    static int CostOf(CurrencyData price, int unlocked)
    {
        if (unlocked < 0 || price.costIncreasePercentage <= 0)
            return price.amount;
        float factor = price.costIncreasePercentage / 100 * unlocked + 1;
        return (int)MathF.Ceiling(factor * price.amount);
    }

    /// <summary>Pays the whole price or nothing.</summary>
    /// <param name="buttonPos">Where the coins fly to.</param>
    /// <param name="unlockedCount">As for <see cref="GetCurrentUnlockCosts"/>.</param>
    public bool TryUnlock(SceneObject? buttonPos, int unlockedCount)
    {
        if (unlockedByDefault)
            return true;
        if (!unlockable || !unlockableByCurrency)
            return false;
        if (Here.Items?.Inventory() is not { } owned)
            return false;
        var costs = GetCurrentUnlockCosts(unlockedCount);
        foreach (var (currency, cost) in costs)
            if (!owned.HasQuantity(currency.Name, cost))
                return false;
        foreach (var (currency, cost) in costs)
            owned.RemoveItem(currency.Name, cost, buttonPos);
        return true;
    }
}
