namespace Duskline.Game;

/// <summary>
/// What the details of a gun or a thing show and offer. Their parts are known by number, as the template
/// lists them.
/// </summary>
public sealed partial class EquipmentMenu
{
    /// <summary>A double click eats one can, not two.</summary>
    const double BetweenUses = 0.3;
    double lastUse = double.NegativeInfinity;
    const string DisabledColour = "Button_Disabled";

    // Areas of the template that more than one state touches.

    const int UpgradeByCurrency = 3;
    const int UpgradeByVideo = 4;
    const int EquipArea = 7;
    const int Upgrade = 8;
    const int EquipButton = 10;
    const int Lock = 13;
    const int UnlockByCurrency = 14;
    const int UnlockByVideo = 15;
    const int Unlock = 16;
    const int OwnedArea = 17;
    const int UseArea = 18;
    const int Spare = 11;
    const int LevelArea = 22;
    const int EquippedMark = 23;

    void SetUpGunDetails(GunItem gun, KVR_UIElement view)
    {
        if (Equipment is not { } equipment)
            return;
        EquipmentDetailsItem = gun;
        CheckUpgradeNotificaiton();
        var kind = gun.GunType.ToString();
        view.SetText(7, KVR_ItemDatabaseConfig.Localize(kind, view.TextAt(7), kind));
        view.Show(UseArea, false);
        view.Show(19, true);
        view.Show(LevelArea, true);
        if (equipment.IsUnlocked(gun.Name))
        {
            SetupObjects(equipment.IsSlotted(gun, out _) ? ItemState.Equipped : ItemState.Unlocked, false);
            return;
        }
        SetupObjects(ItemState.Locked, false);
        OfferLockedGun(gun, view);
    }

    void OfferLockedGun(GunItem gun, KVR_UIElement view)
    {
        if (gun.unlockable)
            OfferUnlocking(gun, view);
        if (Owned?.HasItem(gun.Name) == true)
            OfferFoundGun(gun, view);
    }

    /// <summary>A gun that was found can be held as long as its bullets last.</summary>
    void OfferFoundGun(GunItem gun, KVR_UIElement view)
    {
        view.Show(EquipArea, true);
        view.Show(EquipButton, Equipment is { } equipment && !equipment.IsSlotted(gun, out _));
        view.OnlyClick(2, () => TryEquipGun(true));
    }

    /// <summary>Lays the details of the gun out for what the player may do with it.</summary>
    /// <param name="itemState">How he has it.</param>
    /// <param name="forceDisableDiff">Hides the comparison with the gun in his hand.</param>
    public void SetupObjects(ItemState itemState, bool forceDisableDiff)
    {
        currentItemState = itemState;
        if (equipmentDetailsUi.OrNull() is not { } view || EquipmentDetailsItem is not { } gun)
            return;
        bool isLocked = itemState == ItemState.Locked;
        bool isFree = itemState == ItemState.Unlocked;
        bool canUnlock = isLocked && (gun.unlockedByDefault || gun.unlockable);
        view.Show(UnlockByCurrency, false);
        view.Show(UnlockByVideo, false);
        view.OnlyClick(2, isFree ? () => TryEquipGun(!IsOwn(gun)) : null);
        Place(view, Upgrade, UpgradeByCurrency);
        Place(view, Unlock, UnlockByCurrency);
        view.Show(EquipArea, isFree);
        view.Show(EquipButton, isFree);
        view.Show(Spare, false);
        view.Show(Lock, canUnlock);
        view.Show(Unlock, canUnlock);
        view.Show(OwnedArea, !isLocked);
        view.Show(Upgrade, !isLocked);
        view.Show(EquippedMark, itemState == ItemState.Equipped);
        if (!isLocked)
            PlaceUpgrade(view, gun);
        ApplyDiffWithEquipped(itemState == ItemState.Equipped, forceDisableDiff);
    }

    static bool IsOwn(GunItem gun) => gun.unlockedByDefault || Equipment?.IsUnlocked(gun.Name) == true;

    static void Place(KVR_UIElement view, int what, int under)
    {
        if (view.ObjectAt(what) is { } part && view.ObjectAt(under) is { } place)
            part.SetParent(place, keepWorld: false);
    }

    /// <summary>Who cannot pay may watch a video, if that gun allows it.</summary>
    static void PlaceUpgrade(KVR_UIElement view, GunItem gun)
    {
        if (
            gun.levelUpData is not { canLevelupWithRv: true }
            || !KVR_Ads.OffersVideos
            || Owned is not { } owned
        )
            return;
        var costs = InventoryBridge
            .Instance.OrNull()
            ?.levelUpManager.OrNull()
            ?.FindCurrentCurrencyCost(EntryOf(gun));
        foreach (var (currency, amount) in costs ?? [])
            if (!owned.HasQuantity(currency, amount))
            {
                Place(view, Upgrade, UpgradeByVideo);
                return;
            }
    }

    // Everything that is no gun.

    void SetUpConsumableDetails(KVR_UIElement view, ItemEntry entry)
    {
        CheckConsumeNotificaiton(view, entry);
        SetUpThing(view, entry);
        view.Show(UseArea, true);
        var item = (SpawnableItem)entry.kvrItem;
        bool has = Owned?.HasItem(item.Name) == true;
        ShowUsable(view, has);
        view.OnlyClick(6, has ? () => Use(view, item) : null);
    }

    void Use(KVR_UIElement view, SpawnableItem item)
    {
        if (Clock.UnscaledNow - lastUse < BetweenUses)
            return;
        if (Owned?.HasItem(item.Name) == true && Equipment?.TryConsume(item) == true)
            lastUse = Clock.UnscaledNow;
        bool has = Owned?.HasItem(item.Name) == true;
        ShowQuantity(view, item);
        ShowUsable(view, has);
        view.Show(21, has && Owned!.GetItemEntry(item.Name) is { } left && WouldHelp(left));
        if (spawnedConsumableItems.TryGetValue(item.Name, out var known))
            ShowAmount(known.Card, item);
        CheckNotificationOnAllEquipmentUis();
    }

    static void ShowUsable(KVR_UIElement view, bool has)
    {
        if (view.ButtonAt(6) is not { } use)
            return;
        use.Interactable = has;
        if (!has)
            use.Get<KVR_UIColorTemplateBinder>()?.SetColorSlot(DisabledColour);
    }

    void SetUpMiscDetails(KVR_UIElement view, ItemEntry entry)
    {
        SetUpThing(view, entry);
        view.Show(19, false);
    }

    void SetUpEquipmentDetails(KVR_UIElement view, ItemEntry entry) => SetUpThing(view, entry);

    static void SetUpThing(KVR_UIElement view, ItemEntry entry)
    {
        var kind = entry.kvrItem.Category.ToString();
        view.SetText(7, KVR_ItemDatabaseConfig.Localize(kind, view.TextAt(7), kind));
        view.TextAt(8)?.Object.SetActive(true);
        foreach (
            int part in (ReadOnlySpan<int>)
                [
                    UnlockByCurrency,
                    UnlockByVideo,
                    EquipArea,
                    Lock,
                    EquipButton,
                    OwnedArea,
                    Spare,
                    Upgrade,
                    Unlock,
                    UseArea,
                    LevelArea,
                    EquippedMark,
                ]
        )
            view.Show(part, false);
        ShowQuantity(view, entry.kvrItem);
    }

    static void ShowQuantity(KVR_UIElement view, KVR_Item item)
    {
        int held = Owned?.GetQuantity(item.Name) ?? 0;
        view.SetText(2, $"x{held}");
        view.SetText(8, $"x<color={(held > 0 ? "white" : "red")}>{held}</color>");
    }
}
