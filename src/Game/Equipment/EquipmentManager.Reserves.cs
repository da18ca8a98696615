namespace Duskline.Game;

/// <summary>
/// Bullets outside the magazines. His own guns share those in the inventory; a found gun brings its own, and
/// is gone with the last of them.
/// </summary>
public sealed partial class EquipmentManager
{
    const float LostGunLies = 5;
    const float LostGunPush = 150;
    const float LostGunSpin = 10;

    static string ReserveKey(GunItem gunItem) => $"TempGun_{gunItem.Name}_MaxBullets";

    void ReadReserve(GunInfo info)
    {
        if (!info.isTemporary)
        {
            info.Gun!.maxBullets = owned!.GetQuantity(Bullets);
            return;
        }
        info.Gun!.maxBullets = PlayerPrefsKVR.GetInt(ReserveKey(info.GunItem), maxTemporaryGunBullets);
        PlayerPrefsKVR.SetInt(ReserveKey(info.GunItem), info.Gun.maxBullets);
    }

    /// <summary>Every gun of his own sees the same bullets.</summary>
    void SyncReserves()
    {
        if (owned is null)
            return;
        int left = owned.GetQuantity(Bullets);
        foreach (var info in currentGunInfos.Values)
            if (!info.isTemporary && info.Gun.Alive())
            {
                info.Gun.maxBullets = left;
                UpdateBullets(info);
            }
    }

    void Reloaded(GunItem gunItem, int moved)
    {
        if (!IsSlotted(gunItem, out int slot))
            return;
        var info = currentGunInfos[slot];
        if (info.isTemporary)
            PlayerPrefsKVR.SetInt(ReserveKey(gunItem), info.Gun!.maxBullets);
        else if (moved > 0)
        {
            owned!.RemoveItem(Bullets, moved, notify: false);
            SyncReserves();
        }
    }

    void RanDry(GunItem gunItem)
    {
        if (!IsSlotted(gunItem, out int slot))
            return;
        if (currentGunInfos[slot].isTemporary)
            DestroyTemporaryGun(slot);
        else
            owned!.AddItem(Bullets, FreeBullets);
    }

    /// <summary>
    /// Gives him a gun for as long as its bullets last. If he has one already, this one just waits in the
    /// inventory.
    /// </summary>
    public void SpawnAndSetupTempGun(GunItem gunItem)
    {
        int found = 0;
        foreach (var info in currentGunInfos.Values)
            if (info.isTemporary)
                found++;
        if (found >= maxTempGuns || IsSlotted(gunItem, out _) || SlotForFound() is not { } slot)
        {
            AssignTempGunLevel(gunItem);
            return;
        }
        Slot(slot, gunItem);
        SpawnAndSetupGun(slot, equip: true);
    }

    /// <summary>
    /// The first free one behind his own guns, else the last that is not reserved for them.
    /// </summary>
    int? SlotForFound()
    {
        for (int slot = maxNormalGuns; slot < maxGuns; slot++)
            if (!currentGunInfos.ContainsKey(slot))
                return slot;
        return maxGuns > maxNormalGuns ? maxGuns - 1 : null;
    }

    void AssignTempGunLevel(GunItem gunItem)
    {
        if (owned?.GetItemEntry(gunItem.Name) is not { } entry || IsUnlocked(gunItem.Name))
            return;
        int first = GetSlottedGun(0, out var own) ? owned.GetItemEntry(own!.Name)?.currentLevel ?? 0 : 0;
        RaiseTo(entry, first + tempGunExtraLevels);
    }

    void RaiseTo(ItemEntry entry, int level)
    {
        if (entry.statItem?.levelUpData is { } levels)
            level = Math.Min(level, levels.maxLevel);
        owned!.ChangeLevel_Forced(entry, level, 0);
        InventoryBridge.Instance.OrNull()?.levelUpManager.OrNull()?.GetAndSetCurrentValues(entry);
    }

    public void AddTemporaryBullets()
    {
        foreach (var info in currentGunInfos.Values)
            if (info.isTemporary && info.Gun.Alive())
            {
                info.Gun.maxBullets += maxTemporaryGunBullets;
                PlayerPrefsKVR.SetInt(ReserveKey(info.GunItem), info.Gun.maxBullets);
                UpdateBullets(info);
            }
    }

    public void DestroyAllTempGuns()
    {
        foreach (int slot in currentGunInfos.Keys.ToArray())
            DestroyTemporaryGun(slot);
        if (!currentGunInfos.ContainsKey(CurrentEquippedGunIndex))
            CurrentEquippedGunIndex = 0;
    }

    void DestroyTemporaryGun(int index)
    {
        if (!currentGunInfos.TryGetValue(index, out var info) || !info.isTemporary)
            return;
        // First of all: what follows may ask for the slots again.
        currentGunInfos.Remove(index);
        if (CurrentEquippedGunIndex == index)
            CurrentEquippedGunIndex = -1;
        PlayerPrefsKVR.DeleteKey(ReserveKey(info.GunItem));
        PlayerPrefsKVR.DeleteKey(SlotKey(index));
        info.GunUI.OrNull()?.Object.SetActive(false);
        bool inLevel = Here.Game is { IsLevelStarted: true };
        if (inLevel && info.Gun.OrNull() is { } gun)
            Throw(gun);
        if (inLevel && GetSlottedGun(0, out var first))
            ShowGunChangeInfo(info.GunItem, first!);
        Tween.Call(LostGunLies, () => PutAway(info)).RealTime();
        // Drops the entry with all that was saved of it.
        owned!.RemoveItem(info.GunItem.Name, owned.GetQuantity(info.GunItem.Name), notify: false);
        EquipFirstGun();
        OnSlotsChanged.Raise();
    }

    /// <summary>The empty gun flies out of his hand.</summary>
    void Throw(Gun gun)
    {
        var thing = gun.Object;
        thing.SetParent(null);
        thing.SetActive(true);
        if (gun.Get<Collider>() is { } hull)
            hull.Enabled = true;
        thing.SetLayerBelow(Layers.NoRays);
        var body = thing.GetOrAdd<Body>();
        var way = Vector3.Normalize(new(World.Random.Range(-0.5f, 0.5f), 1, World.Random.Range(-0.5f, 0.5f)));
        body.AddForce(way * LostGunPush, ForceMode.Force);
        body.AddTorque(way * LostGunSpin, ForceMode.Force);
    }
}
