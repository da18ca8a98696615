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

    static string SlotKey(int slot) => $"Gun_Slotted_{slot}";

    static string GetSaveLoadString(string itemName) => "Gun_Unl_" + itemName;

    void SetUp(KVR_Inventory inventory)
    {
        if (!this.Alive())
            return;
        owned = inventory;
        bool isFirstRun = TakeGunsIntoAccount();
        InLevel(ShowThrowables);
        if (!inventory.HasItem(Bullets))
            inventory.AddItem(Bullets, FreeBullets, notify: false);
        if (!inventory.HasItem("Character"))
            inventory.AddItem("Character", notify: false);
        if (isFirstRun)
            foreach (var hint in hintsOfOtherGames)
                PlayerPrefsKVR.SetInt(hint, 1);
        else
            SlotItemsFromPlayerPrefs();
        CurrentEquippedGunIndex = 0;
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
    }

    GunItem? FirstOwnGun()
    {
        foreach (var item in Database.Values)
            if (IsGun(item) && IsUnlocked(item.Name))
                return (GunItem)item;
        return null;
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
        PlayerPrefsKVR.SetString(SlotKey(index), gunItem.Name);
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
            PlayerPrefsKVR.SetString(SlotKey(slot), info.GunItem.Name);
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

    /// <summary>The gun is his for good.</summary>
    public void Unlock(GunItem gunItem, bool notify)
    {
        PlayerPrefsKVR.SetBool(GetSaveLoadString(gunItem.Name), true);
        ItemUnlockStates[gunItem.Name] = true;
        if (owned is { } inventory && !inventory.HasItem(gunItem.Name))
            inventory.AddItem(gunItem.Name, 1, notify: false);
        Keep(gunItem);
        if (uiSpawned)
            equipmentMenu.OrNull()?.CharacterCardUnlocked(gunItem);
    }

    /// <summary>
    /// A found gun in his hand that he has now paid for shoots his own bullets from here on.
    /// </summary>
    void Keep(GunItem gunItem)
    {
        foreach (var info in currentGunInfos.Values)
            if (info.GunItem == gunItem && info.isTemporary)
            {
                info.isTemporary = false;
                PlayerPrefsKVR.DeleteKey(ReserveKey(gunItem));
            }
        SyncReserves();
    }
}
