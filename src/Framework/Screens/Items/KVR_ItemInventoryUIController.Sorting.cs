using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>The order of the gear in the inventory window.</summary>
public sealed partial class KVR_ItemInventoryUIController
{
    /// <summary>Stays from one window to the next.</summary>
    [State] public SortItemsBy currentSort;

    /// <summary>As they are shown.</summary>
    [State] public List<ItemEntry> sortedEquipmentItems = [];

    public void CycleSort()
    {
        currentSort = currentSort == SortItemsBy.Rarity ? SortItemsBy.Level : SortItemsBy.Rarity;
        ShowSort();
        SortItems();
    }

    void ShowSort()
    {
        var name = currentSort.ToString();
        if (currentUIRoot.OrNull()?.TextAt(StoresParts.Texts.SortedBy) is { } label)
            label.Text = Localize(name, label, name);
    }

    /// <summary>Of equals the name decides.</summary>
    public void SortItems()
    {
        sortedEquipmentItems =
        [
            .. (Shown?.GetEntries() ?? [])
                .Where(entry => IsListed(entry) && entry.kvrItem.Category == ItemCategory.Equipment)
                .OrderBy(entry => entry.kvrItem.Name, StringComparer.Ordinal)
                .OrderByDescending(Rank),
        ];
        var before = itemUiElements;
        itemUiElements = [];
        int place = 0;
        foreach (var entry in sortedEquipmentItems)
            if (before.TryGetValue(entry, out var tiles))
            {
                itemUiElements[entry] = tiles;
                foreach (var tile in tiles)
                    if (tile.Alive())
                        tile.Object.SiblingIndex = place++;
            }
    }

    int Rank(ItemEntry entry) =>
        currentSort == SortItemsBy.Rarity
            ? (int)entry.itemRarity
            : entry.currentLevel + entry.currentUpgradeProgress;

    static bool IsListed(ItemEntry entry) =>
        KVR_ItemDatabaseConfig.Instance?.IsItemHidden(entry) != true
        && entry.kvrItem.Category is not (ItemCategory.None or ItemCategory.Currency);
}
