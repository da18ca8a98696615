using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>The tiles of the inventory window, and how they follow what comes and goes.</summary>
public sealed partial class KVR_ItemInventoryUIController
{
    const float CountSeconds = 0.5f;
    const float NoticeSeconds = 3;

    /// <summary>Each tile opens so much later than the one before.</summary>
    public float itemsOpenDelay = 0.015f;

    [State] public Dictionary<ItemCategory, KVR_UIElement> categoryLayoutGroups = [];

    /// <summary>In the order in which they came. Sorting leaves only gear in it.</summary>
    [State] public Dictionary<ItemEntry, List<KVR_UIElement>> itemUiElements = [];

    /// <summary>A tile of gear stands.</summary>
    public event Action<ItemEntry, KVR_UIElement>? itemUISpawned;
    public event Action<ItemEntry>? itemUIRemoved;

    /// <summary>Of what is counted: these tiles stay known when the gear is sorted.</summary>
    readonly Dictionary<ItemEntry, KVR_UIElement> countedTiles = [];

    /// <summary>What waits for the group of its kind.</summary>
    readonly Dictionary<ItemCategory, List<Action>> waitingForGroup = [];
    int tileIndex;
    int tilesToSpawn;

    void ForgetTiles()
    {
        itemUiElements.Clear();
        countedTiles.Clear();
        waitingForGroup.Clear();
        categoryLayoutGroups.Clear();
        tileIndex = 0;
    }

    void SpawnTiles()
    {
        tilesToSpawn = sortedEquipmentItems.Sum(entry => entry.quantity);
        var counted = new List<ItemEntry>();
        for (var category = ItemCategory.Slot; category <= ItemCategory.Other; category++)
            if (KVR_ItemDatabaseConfig.Instance?.IsCategoryHidden(category) != true)
                counted.AddRange(Shown!.GetItemEntriesByCategory(category).Values);
        tilesToSpawn += counted.Count;
        InGroup(ItemCategory.Equipment, () =>
        {
            foreach (var entry in sortedEquipmentItems.ToArray())
                for (int i = 0; i < entry.quantity; i++)
                    SpawnEquipmentItemUI(entry, ++tileIndex, TellWhenAllStand);
            foreach (var entry in counted)
                InGroup(entry.kvrItem.Category, () =>
                    SpawnCategoryItemUI(entry, ++tileIndex, TellWhenAllStand)
                );
        });
    }

    void TellWhenAllStand()
    {
        if (tileIndex >= tilesToSpawn)
            OnItemSpawnDone.Raise();
    }

    /// <summary>Does it as soon as the group stands, and makes that first if there is none.</summary>
    void InGroup(ItemCategory category, Action then)
    {
        if (categoryLayoutGroups.GetValueOrDefault(category).Alive())
            then();
        else if (waitingForGroup.TryGetValue(category, out var waiting))
            waiting.Add(then);
        else
        {
            waitingForGroup[category] = [then];
            if (category == ItemCategory.Equipment)
                SpawnGroup(category);
            else
                InWindow(categoryHeaderUi, heading =>
                {
                    var name = category.ToString();
                    heading.Object.Name = name + " Category Header";
                    heading.SetText(
                        StoresHeadingParts.Texts.Label,
                        Localize(name, heading.TextAt(StoresHeadingParts.Texts.Label), name)
                    );
                    SpawnGroup(category);
                });
        }
    }

    void SpawnGroup(ItemCategory category) => InWindow(itemLayoutUi, group =>
        {
            group.Object.Name = category + " Layout Group";
            categoryLayoutGroups[category] = group;
            if (waitingForGroup.Remove(category, out var waiting))
                foreach (var then in waiting)
                    then();
        });

    /// <summary>What comes too late for its window goes with it.</summary>
    void InWindow(AssetRef<Template> template, Action<KVR_UIElement> then)
    {
        var window = currentUIRoot;
        Here.Screens?.SpawnPopupWithAssetReference(
            template,
            window.OrNull()?.TransformAt(StoresParts.Transforms.Groups),
            then,
            isWanted: () => this.Alive() && window.Alive() && window == currentUIRoot
        );
    }

    void SpawnEquipmentItemUI(ItemEntry entry, int index, Action? done) =>
        SpawnItemUI(
            entry,
            index,
            ItemCategory.Equipment,
            tile =>
            {
                tile.OnlyClick(StoresTileParts.Buttons.Tap, () =>
                    SpawnItemDetailsUI(entry, default, null, null, true)
                );
                tile.ImageAt(StoresTileParts.Images.Rarity)?.Object.SetActive(entry.hasRarity);
                if (entry.hasRarity)
                    tile.SetSprite(
                        StoresTileParts.Images.Rarity,
                        KVR_ItemDatabaseConfig.Instance?.GetRarityIcon(entry.itemRarity)
                    );
                tile.Show(StoresTileParts.Objects.Kind, false);
                itemUISpawned.Raise(entry, tile);
            },
            done
        );

    void SpawnCategoryItemUI(ItemEntry entry, int index, Action? done) =>
        SpawnItemUI(
            entry,
            index,
            entry.kvrItem.Category,
            tile =>
            {
                countedTiles[entry] = tile;
                tile.OnlyClick(StoresTileParts.Buttons.Tap, () => Describe(entry.kvrItem, tile));
                tile.Show(StoresTileParts.Objects.Count, true);
                tile.SetText(StoresTileParts.Texts.Amount, NumberText.Of(entry.quantity));
            },
            done
        );

    void SpawnItemUI(
        ItemEntry entry,
        int index,
        ItemCategory category,
        Action<KVR_UIElement> configure,
        Action? done
    ) => InGroup(category, () => Here.Screens?.SpawnPopupWithAssetReference(
                itemUi,
                categoryLayoutGroups[category].Object,
                tile =>
                {
                    if (!this.Alive())
                        return;
                    if (!itemUiElements.TryGetValue(entry, out var tiles))
                        itemUiElements[entry] = tiles = [];
                    tiles.Add(tile);
                    tile.OpenAnimation.delay = itemsOpenDelay * index;
                    tile.ForceOpen();
                    tile.SetSprite(StoresTileParts.Images.Picture, entry.kvrItem.Icon);
                    configure(tile);
                    done.Raise();
                },
                open: false
            ));

    static void Describe(KVR_Item item, KVR_UIElement tile) =>
        Here.Screens?.SpawnDefaultTextbox(
            ["ID_" + item.Name, $"ID_{item.Name}_Description"],
            NoticeSeconds,
            tile.TransformAt(StoresTileParts.Transforms.Notice),
            new(defaultValues: [item.Name, item.Description])
        );

    // Whoever wants an open window to follow the inventory adds these two to its events.

    public void ItemAddedForUI(ItemEntry entry, int quantity)
    {
        if (!IsWindowUp || !IsListed(entry))
            return;
        if (entry.kvrItem.Category == ItemCategory.Equipment)
            for (int i = 0; i < quantity; i++)
                SpawnEquipmentItemUI(entry, i, SortItems);
        else if (countedTiles.GetValueOrDefault(entry).OrNull() is { } tile)
            Count(tile, Math.Max(0, entry.quantity - quantity), entry);
        else
            SpawnCategoryItemUI(entry, 1, null);
    }

    public void ItemRemovedForUI(ItemEntry entry, int quantity)
    {
        if (!IsWindowUp || !IsListed(entry))
            return;
        if (entry.kvrItem.Category == ItemCategory.Equipment)
            RemoveTiles(entry, quantity);
        else if (countedTiles.GetValueOrDefault(entry).OrNull() is { } tile)
        {
            if (entry.quantity > 0)
                Count(tile, entry.quantity + quantity, entry);
            else
            {
                countedTiles.Remove(entry);
                itemUiElements.Remove(entry);
                Here.Screens?.Destroy(tile);
            }
        }
        itemUIRemoved.Raise(entry);
    }

    void RemoveTiles(ItemEntry entry, int quantity)
    {
        if (itemUiElements.TryGetValue(entry, out var tiles))
        {
            int gone = Math.Min(quantity, tiles.Count);
            foreach (var tile in tiles.GetRange(0, gone))
                Here.Screens?.Destroy(tile);
            tiles.RemoveRange(0, gone);
            if (tiles.Count == 0 || entry.quantity <= 0)
                itemUiElements.Remove(entry);
        }
        SortItems();
    }

    static void Count(KVR_UIElement tile, int from, ItemEntry entry)
    {
        int shown = from;
        Tween
            .Value(
                () => shown,
                value => tile.SetText(StoresTileParts.Texts.Amount, NumberText.Of(shown = value)),
                entry.quantity,
                CountSeconds
            )
            .RealTime()
            .Link(tile);
    }
}
