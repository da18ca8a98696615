namespace Duskline.Framework;

public partial class KVR_Inventory
{
    // Items held per rarity live under unique names, so asking for their plain name finds no stats.

    ItemEntry? StatEntry(string? itemName) =>
        GetItemEntry(itemName) is { hasStats: true } entry ? entry : null;

    /// <summary>The values a held item has now; none when it is not held or has no stats.</summary>
    public Dictionary<string, float>? GetAllStatsCurrentValues(string itemName) =>
        StatEntry(itemName) is { } entry
            ? entry.statItem!.Stats.Keys.ToDictionary(s => s, entry.statCurrentValues.GetValueOrDefault)
            : null;

    public Dictionary<string, StatValues>? GetAllStatsValues(string itemName) =>
        StatEntry(itemName) is { } entry ? StatsOf(entry) : null;

    public float GetAStatsCurrentValue(string itemName, string statKey) => StatOf(itemName, statKey).Current;

    public float GetAStatsStartingValue(string itemName, string statKey) =>
        StatOf(itemName, statKey).Starting;

    public float GetAStatsMaxValue(string itemName, string statKey) => StatOf(itemName, statKey).Max;

    public Sprite? GetStatSprite(string itemName, string statKey) => StatOf(itemName, statKey).Icon;

    /// <summary>Every held item under its unique name; items without stats have an empty map.</summary>
    public Dictionary<string, Dictionary<string, StatValues>>? GetItemsAndStats() =>
        Ready ? Items.ToDictionary(i => i.Key, i => StatsOf(i.Value)) : null;

    public Dictionary<string, Dictionary<string, StatValues>>? GetStatItems() =>
        Ready ? Items.Where(i => i.Value.hasStats).ToDictionary(i => i.Key, i => StatsOf(i.Value)) : null;

    public Dictionary<string, HeldItemInfo>? GetAllItemInfos() =>
        Ready ? Items.ToDictionary(i => i.Key, i => InfoOf(i.Value)) : null;

    static HeldItemInfo InfoOf(ItemEntry entry) =>
        new(entry.quantity, entry.kvrItem.Icon, entry.kvrItem.Category.ToString(), StatsOf(entry));

    StatValues StatOf(string itemName, string statKey) =>
        StatEntry(itemName) is { } entry && entry.statItem!.Stats.TryGetValue(statKey, out var values)
            ? View(entry, statKey, values)
            : default;

    static Dictionary<string, StatValues> StatsOf(ItemEntry entry) =>
        entry.statItem?.Stats.ToDictionary(s => s.Key, s => View(entry, s.Key, s.Value)) ?? [];

    static StatValues View(ItemEntry entry, string stat, KVR_StatItem.Values values) =>
        new(
            values.GetStatSprite(stat),
            entry.statCurrentValues.GetValueOrDefault(stat),
            values.StartingValue,
            values.GetMaxValue(entry)
        );
}
