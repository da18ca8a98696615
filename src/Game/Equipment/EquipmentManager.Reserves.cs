namespace Duskline.Game;

/// <summary>
/// Bullets outside the magazines. His own guns share those in the inventory; a found gun brings its own, and
/// is gone with the last of them.
/// </summary>
public sealed partial class EquipmentManager
{
    static string ReserveKey(GunItem gunItem) => $"TempGun_{gunItem.Name}_MaxBullets";

    /// <summary>What is in its magazine. Never noted: a new one, which comes full.</summary>
    static string LoadedKey(GunItem gunItem) => $"Gun_Loaded_{gunItem.Name}";

    /// <summary>
    /// He fills the magazine on his way, from the reserve: with each new figure and each start there would be bullets
    /// for nothing.
    /// </summary>
    static void LoadAnew(Gun gun, GunItem gunItem)
    {
        gun.currentBullets = Math.Clamp(
            PlayerPrefsKVR.GetInt(LoadedKey(gunItem), gun.magazineSize),
            0,
            gun.magazineSize
        );
        if (gun.currentBullets < gun.magazineSize)
            gun.Reload();
    }

    /// <summary>After a defeat he begins with full magazines.</summary>
    public void ForgetLoaded()
    {
        foreach (var item in Database.Values)
            if (item is GunItem gun)
                PlayerPrefsKVR.DeleteKey(LoadedKey(gun));
    }

    void ReadReserve(GunInfo info)
    {
        if (!info.IsFound)
        {
            info.Gun!.maxBullets = owned!.GetQuantity(Bullets);
            return;
        }
        info.Gun!.maxBullets = BulletsOfFound(info.GunItem);
        PlayerPrefsKVR.SetInt(ReserveKey(info.GunItem), info.Gun.maxBullets);
    }

    /// <summary>Every gun of his own sees the same bullets.</summary>
    void SyncReserves()
    {
        if (owned is null)
            return;
        int left = owned.GetQuantity(Bullets);
        foreach (var info in currentGunInfos.Values)
            if (info.Gun.Alive() && !info.IsFound)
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
        PlayerPrefsKVR.Together(() =>
        {
            PlayerPrefsKVR.SetInt(LoadedKey(gunItem), info.Gun!.currentBullets);
            if (info.IsFound)
                PlayerPrefsKVR.SetInt(ReserveKey(gunItem), info.Gun.maxBullets);
            else if (moved > 0)
                owned!.RemoveItem(Bullets, moved, notify: false);
        });
        SyncReserves();
    }

    void RanDry(GunItem gunItem)
    {
        if (!IsSlotted(gunItem, out int slot))
            return;
        if (currentGunInfos[slot].IsFound)
        {
            DestroyTemporaryGun(slot);
            FindNotice.Empty(gunItem);
            // Another one may have waited in his backpack for its turn.
            SortGuns();
            SpawnSlottedGuns();
        }
        else
        {
            owned!.AddItem(Bullets, FreeBullets);
            FindNotice.Got(Database[Bullets], FreeBullets);
        }
    }
}
