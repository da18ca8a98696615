using System.Text;

namespace Duskline.Framework;

using LevelRow = (int Level, List<(string Stat, float Value)> Values);

// For designers: how do the numbers run, and what does the beginning feel like?
public partial class KVR_LevelUpManager
{
    /// <summary>Takes the table that <c>FindUpgradeTable</c> makes.</summary>
    public SceneEvent<Dictionary<string, List<LevelRow>>> upgradeTableEvent = new();

    /// <summary>Sets every held item back to its first level.</summary>
    public void ResetLevels()
    {
        foreach (var entry in Inventory.Items.Values.Where(e => e.hasStats).ToArray())
        {
            Inventory.ChangeLevel_Forced(entry, LevelsOf(entry).startingLevel, 0);
            foreach (var (stat, values) in entry.statItem!.Stats)
                Inventory.ChangeStat_Forced(entry, stat, values.StartingValue);
        }
    }

    /// <summary>Works out every stat of every held item at every level.</summary>
    public void FindUpgradeTable(bool debugLog)
    {
        var table = new Dictionary<string, List<LevelRow>>();
        foreach (var entry in Inventory.Items.Values)
            if (entry.statItem?.levelUpData is { } data)
                table[entry.kvrItem.Name] =
                [
                    .. Enumerable
                        .Range(data.startingLevel, Math.Max(0, data.maxLevel - data.startingLevel + 1))
                        .Select(level => (level, StatsAt(entry, (level - 1) * data.StepsPerLevel))),
                ];
        if (debugLog)
            Log.Info(Describe(table));
        upgradeTableEvent.Raise(table);
    }

    static List<(string Stat, float Value)> StatsAt(ItemEntry entry, int trueLevel)
    {
        var row = new List<(string, float)>();
        foreach (var (stat, way) in LevelsOf(entry).StatLevelDatas)
            if (entry.statItem!.Stats.TryGetValue(stat, out var values))
                row.Add((stat, MathF.Round(FindFinalValue(entry, way, values, trueLevel) * 10) / 10));
        return row;
    }

    string Describe(Dictionary<string, List<LevelRow>> table)
    {
        var text = new StringBuilder($"Upgrade Values Per Each Level For {InventoryKey}\n");
        foreach (var (item, levels) in table)
        {
            text.Append($"{item}\n");
            foreach (var (level, values) in levels)
            {
                text.Append($"  Level {level}\n");
                foreach (var (stat, value) in values)
                    text.Append($"    {stat}: {value}\n");
            }
        }
        return text.ToString();
    }
}
