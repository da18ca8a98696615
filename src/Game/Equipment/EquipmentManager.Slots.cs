namespace Duskline.Game;

/// <summary>Which gun is in which slot, from the first start of the game on.</summary>
public sealed partial class EquipmentManager
{
    static readonly string[] hintsOfOtherGames =
    [
        "OnBoarding_InventoryUI",
        "OnBoarding_CharacterSheetUIMerge",
        "OnBoarding_CharacterSheetUIEquipBest",
        "OnBoarding_SlotLevelUpUI",
        "OnBoarding_LevelUpUI",
    ];

    /// <summary>The slot of the gun that he had in his hand.</summary>
    const string HandKey = "Gun_InHand";

    static string SlotKey(int slot) => $"Gun_Slotted_{slot}";

    /// <summary>The last gun of his own there: a found one takes its place for a while.</summary>
    static string OwnKey(int slot) => $"Gun_Own_{slot}";

    static string GetSaveLoadString(string itemName) => "Gun_Unl_" + itemName;

    void SetUp(KVR_Inventory inventory)
    {
        if (!this.Alive())
            return;
        owned = inventory;
        bool isFirstRun = TakeGunsIntoAccount();
        // Used already: the game was closed before it went.
        inventory.RemoveItem(WeaponUpgrade, int.MaxValue, notify: false);
        if (!inventory.HasItem(Bullets))
            inventory.AddItem(Bullets, FreeBullets, notify: false);
        if (!inventory.HasItem("Character"))
            inventory.AddItem("Character", notify: false);
        if (isFirstRun)
            foreach (var hint in hintsOfOtherGames)
                PlayerPrefsKVR.SetInt(hint, 1);
        else
            SlotItemsFromPlayerPrefs();
        SortGuns();
        int hand = PlayerPrefsKVR.GetInt(HandKey, 0);
        CurrentEquippedGunIndex = currentGunInfos.ContainsKey(hand) ? hand : 0;
        SpawnSlottedGuns();
    }

    /// <summary>Gives the player his first guns. True if he had none of them before.</summary>
    bool TakeGunsIntoAccount()
    {
        bool isFirstRun = false;
        // A gun that an update gives to everybody doesn't take the place of the one that he has chosen.
        bool hasChosen = PlayerPrefsKVR.HasKey(SlotKey(0));
        foreach (var item in Database.Values)
        {
            if (!IsGun(item))
                continue;
            var gun = (GunItem)item;
            if (gun.unlockedByDefault)
            {
                if (!owned!.HasItem(gun.Name))
                {
                    owned.AddItem(gun.Name, 1, notify: false);
                    isFirstRun = !hasChosen;
                }
                if (isFirstRun && currentGunInfos.Count < maxNormalGuns)
                    Slot(currentGunInfos.Count, gun);
                Unlock(gun, false);
            }
            else if (PlayerPrefsKVR.GetBool(GetSaveLoadString(gun.Name), false))
                Unlock(gun, false);
            else
                ItemUnlockStates[gun.Name] = false;
        }
        return isFirstRun;
    }

    static bool IsGun(KVR_Item item) =>
        item is GunItem { Category: ItemCategory.Other, OtherCategory: GunCategory };

    void SlotItemsFromPlayerPrefs()
    {
        for (int slot = 0; slot < maxGuns; slot++)
            if (
                Database.GetValueOrDefault(PlayerPrefsKVR.GetString(SlotKey(slot), "")) is GunItem gun
                && owned!.HasItem(gun.Name)
            )
                currentGunInfos[slot] = new(gun, null, null, slot == CurrentEquippedGunIndex);
        if (currentGunInfos.Count == 0 && FirstOwnGun() is { } any)
            Slot(0, any);
        MakeWayForFirstGun();
    }

    /// <summary>Older progress has a bought gun in its place.</summary>
    void MakeWayForFirstGun()
    {
        if (
            !GetSlottedGun(0, out var bought)
            || bought!.unlockedByDefault
            || FirstOwnGun() is not { unlockedByDefault: true } first
        )
            return;
        Slot(0, first);
        if (IsSlotted(bought, out _) || FreeSlotForFound() is not { } behind)
            return;
        Slot(behind, bought);
        PlayerPrefsKVR.SetInt(HandKey, behind);
    }

    /// <summary>One that everybody has, if there is any.</summary>
    GunItem? FirstOwnGun()
    {
        GunItem? bought = null;
        foreach (var item in Database.Values)
            if (item is GunItem { unlockedByDefault: true } everybodys)
                return everybodys;
            else if (item is GunItem gun && IsUnlocked(gun.Name))
                bought ??= gun;
        return bought;
    }

    /// <summary>Puts a gun into a slot. It comes into the hand with <see cref="SpawnSlottedGuns"/>.</summary>
    public void Slot(int index, GunItem gunItem)
    {
        if (index < 0 || index >= maxGuns)
            return;
        if (IsSlotted(gunItem, out int other) && other != index)
        {
            Swap(index, other);
            return;
        }
        NoteSlot(index, gunItem);
        if (!currentGunInfos.TryGetValue(index, out var old))
            currentGunInfos[index] = new(gunItem, null, null, index == CurrentEquippedGunIndex);
        else if (old.GunItem == gunItem)
            currentGunInfos[index] = new(gunItem, old.Gun, old.GunUI, old.isEquipped);
        else
        {
            PutAway(old);
            currentGunInfos[index] = new(gunItem, null, null, old.isEquipped);
        }
        if (uiSpawned)
            equipmentMenu.OrNull()?.SlotGunItem(index, gunItem);
        OnSlotsChanged.Raise();
    }

    void NoteSlot(int slot, GunItem gun)
    {
        PlayerPrefsKVR.SetString(SlotKey(slot), gun.Name);
        if (IsOwn(gun))
            PlayerPrefsKVR.SetString(OwnKey(slot), gun.Name);
    }

    /// <summary>
    /// He carries it already: two guns change places, and what he held there is the new one.
    /// </summary>
    void Swap(int index, int other)
    {
        var moved = currentGunInfos[other];
        if (currentGunInfos.Remove(index, out var there))
            Place(other, there);
        else
        {
            currentGunInfos.Remove(other);
            PlayerPrefsKVR.DeleteKey(SlotKey(other));
            PlayerPrefsKVR.DeleteKey(OwnKey(other));
        }
        Place(index, moved);
        if (CurrentEquippedGunIndex == other)
            CurrentEquippedGunIndex = index;
        else if (CurrentEquippedGunIndex == index)
            EquipGun(index);
        OnSlotsChanged.Raise();

        void Place(int slot, GunInfo info)
        {
            currentGunInfos[slot] = info;
            NoteSlot(slot, info.GunItem);
            if (uiSpawned)
                equipmentMenu.OrNull()?.SlotGunItem(slot, info.GunItem);
        }
    }

    static void PutAway(GunInfo info)
    {
        World.Destroy(info.Gun.OrNull()?.Object);
        info.GunUI.OrNull()?.Destroy();
    }

    public bool GetSlottedGun(int index, out GunItem? item)
    {
        item = currentGunInfos.GetValueOrDefault(index)?.GunItem;
        return item is not null;
    }

    public bool IsSlotted(GunItem gunItem, out int slotIndex)
    {
        foreach (var (slot, info) in currentGunInfos)
            if (info.GunItem == gunItem)
            {
                slotIndex = slot;
                return true;
            }
        slotIndex = -1;
        return false;
    }

    public bool IsUnlocked(string gunItemName) => ItemUnlockStates.GetValueOrDefault(gunItemName);

    public bool IsOwn(GunItem gun) => gun.unlockedByDefault || IsUnlocked(gun.Name);

    /// <summary>The gun is his for good.</summary>
    public void Unlock(GunItem gunItem, bool notify)
    {
        PlayerPrefsKVR.Together(() =>
        {
            PlayerPrefsKVR.SetBool(GetSaveLoadString(gunItem.Name), true);
            ItemUnlockStates[gunItem.Name] = true;
            if (owned is { } inventory && !inventory.HasItem(gunItem.Name))
                inventory.AddItem(gunItem.Name, 1, notify: false);
            Keep(gunItem);
        });
        if (uiSpawned)
            equipmentMenu.OrNull()?.CharacterCardUnlocked(gunItem);
    }

    /// <summary>
    /// A found gun that he has now paid for shoots his own bullets from here on, and those that it brought.
    /// </summary>
    void Keep(GunItem gunItem)
    {
        if (IsSlotted(gunItem, out int slot))
            NoteSlot(slot, gunItem);
        int brought = PlayerPrefsKVR.GetInt(ReserveKey(gunItem), 0);
        PlayerPrefsKVR.DeleteKey(ReserveKey(gunItem));
        if (brought > 0)
            owned?.AddItem(Bullets, brought, notify: false);
        SyncReserves();
    }
}
