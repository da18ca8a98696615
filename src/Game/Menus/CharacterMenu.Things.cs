namespace Duskline.Game;

/// <summary>The guns he carries, and what he could eat, drink or apply right now.</summary>
public sealed partial class CharacterMenu
{
    readonly Dictionary<string, KVR_UIElement> gunCards = [];

    /// <summary>What was paid may be missing now, for him and for his guns.</summary>
    void MarkUpgrades(string itemName, int value)
    {
        CheckUpgradeNotificaiton();
        foreach (var (gun, card) in gunCards)
            Cards?.CheckNotificationOnEquipmentUi(card, Owned?.GetItemEntry(gun));
    }

    void SpawnGuns(KVR_UIElement view)
    {
        if (Cards is not { } cards || Here.Equipment is not { } equipment)
            return;
        foreach (var info in equipment.currentGunInfos.Values)
            if (!info.IsFound)
                cards.SpawnGunUI(
                    info.GunItem,
                    view.TransformAt(SoldierParts.Transforms.Things),
                    card =>
                    {
                        card.Object.SiblingIndex = 0;
                        TakeRoom(card, 2);
                        gunCards[info.GunItem.Name] = card;
                    },
                    (_, _) => Rebuild()
                );
    }

    /// <summary>A card for each kind, up to the most that have room.</summary>
    void FillQuickUse(KVR_UIElement view)
    {
        if (Cards is not { } cards || Owned is not { } owned)
            return;
        int mine = visit;
        int most = Here.Equipment?.maxQuickUseItems ?? 0;
        foreach (var entry in owned.GetItemEntriesByCategory(ItemCategory.Consumable).Values)
        {
            if (quickUseItems.Count + comingCards.Count >= most)
                return;
            if (
                entry.kvrItem is not SpawnableItem item
                || quickUseItems.ContainsKey(item.Name)
                || !comingCards.Add(item.Name)
            )
                continue;
            cards.SpawnConsumableUI(
                item,
                view.TransformAt(SoldierParts.Transforms.Things),
                card =>
                {
                    // Asked for by a view that is gone.
                    if (mine != visit)
                        return;
                    comingCards.Remove(item.Name);
                    quickUseItems[item.Name] = card;
                    card.Object.SiblingIndex = int.MaxValue;
                    TakeRoom(card, 1);
                    // A can is a can: no name, and a picture as large as on a wide card.
                    card.TextAt(CardParts.Texts.Name)?.Object.SetActive(false);
                    card.ImageAt(CardParts.Images.Picture)?.Get<Rect>()!.Size += new Vector2(24, 0);
                },
                (_, _) => Rebuild()
            );
        }
    }

    /// <summary>They share one row in every window: a gun is long, a bottle isn't.</summary>
    static void TakeRoom(KVR_UIElement card, float share)
    {
        card.Get<Rect>()!.Size = default;
        card.Object.GetOrAdd<LayoutItem>().Grow = share;
    }

    readonly HashSet<string> comingCards = [];

    void OnItemQuantityChanged(string itemName, int quantity)
    {
        MarkUpgrades(itemName, quantity);
        if (!quickUseItems.TryGetValue(itemName, out var card))
            return;
        if (quantity > 0)
        {
            if (card.Alive())
                card.SetText(CardParts.Texts.Level, $"x{quantity}");
            return;
        }
        quickUseItems.Remove(itemName);
        card.OrNull()?.ForceClose();
        if (currentUI.OrNull() is { } view)
            FillQuickUse(view);
    }
}
