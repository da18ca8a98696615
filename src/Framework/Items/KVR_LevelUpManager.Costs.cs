namespace Duskline.Framework;

public partial class KVR_LevelUpManager
{
    /// <summary>What the next upgrade costs, by currency.</summary>
    public Dictionary<string, int> FindCurrentCurrencyCost(ItemEntry entry)
    {
        var trueLevel = FindTrueLevel(entry);
        var costs = new Dictionary<string, int>();
        foreach (var row in LevelsOf(entry).currencies)
            costs.Add(
                row.currency!.Name,
                row.autoIncrease
                    ? Sum(row.amount, (long)(row.costIncreasePercentage * row.amount / 100 * trueLevel))
                    : ManualValue(entry, row.ManualDatas, trueLevel)
            );
        return costs;
    }

    /// <summary>Which levels other buildings must have reached. Only for buildings.</summary>
    public Dictionary<string, int> FindOtherItemLevelRequirment(ItemEntry entry)
    {
        var trueLevel = FindTrueLevel(entry);
        var levels = new Dictionary<string, int>();
        foreach (var check in StructureLevelsOf(entry).checkOtherItemLevel)
            levels.Add(
                check.itemToCheck!.Name,
                check.autoIncrease
                    ? Sum(check.requiredLevel, (long)trueLevel * check.requirmentIncreasePerLevel)
                    : ManualValue(entry, check.ManualDatas, trueLevel)
            );
        return levels;
    }

    /// <summary>How much of which resource must have been brought. Only for buildings.</summary>
    public (string? Name, int Amount) FindResourceItemRequirment(ItemEntry entry)
    {
        if (StructureLevelsOf(entry).checkResourceItem is not { itemToCheck: { } resource } check)
            return default;
        var trueLevel = FindTrueLevel(entry);
        var amount = check.autoIncrease
            ? Sum(check.requiredAmount, (long)trueLevel * check.requirmentIncreasePerLevel)
            : ManualValue(entry, check.ManualDatas, trueLevel);
        return (resource.Name, amount);
    }

    /// <summary>A price too large for an int must not turn negative: the upgrade would be free.</summary>
    static int Sum(int first, long increase) =>
        (int)Math.Clamp(first + Math.Clamp(increase, int.MinValue, int.MaxValue), int.MinValue, int.MaxValue);

    static KVR_StructureLevelUpData StructureLevelsOf(ItemEntry entry) =>
        entry.structureItem?.levelUpData
        ?? throw new InvalidOperationException($"{entry.kvrItem.Name} is no structure with level-up data");

    bool CanAfford(ItemEntry entry)
    {
        foreach (var (currency, cost) in FindCurrentCurrencyCost(entry))
            if (!Inventory.HasQuantity(currency, cost))
                return false;
        return true;
    }

    /// <summary>Currencies, and for buildings also the other buildings and the resource.</summary>
    bool IsCovered(ItemEntry entry)
    {
        if (!CanAfford(entry))
            return false;
        if (entry.structureItem is null)
            return true;
        foreach (var (structure, level) in FindOtherItemLevelRequirment(entry))
            if (Inventory.Items.GetValueOrDefault(structure) is not { } other || other.currentLevel < level)
                return false;
        var needed = FindResourceItemRequirment(entry);
        return needed.Name is null
            || entry.currentResourceItem.Name == needed.Name
                && entry.currentResourceItem.Amount >= needed.Amount;
    }
}
