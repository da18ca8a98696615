namespace Duskline.Game;

/// <summary>What a gun from a chest is to him: so many bullets.</summary>
static class GunWords
{
    /// <summary>Of one that he holds.</summary>
    public static string Found(GunItem gun) => Found(Here.Equipment?.BulletsOfFound(gun) ?? 0);

    /// <summary>Of some that a chest has for him: a second one is only worth its bullets.</summary>
    public static string? Brings(GunItem gun, int amount)
    {
        if (Here.Equipment is not { } equipment || Here.Items?.DefaultInventory is not { } owned)
            return null;
        int bullets = amount * equipment.maxTemporaryGunBullets;
        return owned.HasItem(gun.Name)
            ? $"+{bullets} {Words.Find("ID_" + EquipmentManager.Bullets)}"
            : Found(bullets);
    }

    static string Found(int bullets) =>
        bullets > 0
            ? Words.Fill(Words.Find("UI_Found") ?? "", ("bullets", NumberText.Of(bullets)))
            : Words.Find("UI_FoundLast") ?? "";
}
