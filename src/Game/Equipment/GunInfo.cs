namespace Duskline.Game;

/// <summary>One gun slot of the player.</summary>
public sealed class GunInfo(GunItem gunItem, Gun? gun, KVR_UIElement? gunUI, bool isEquipped)
{
    public GunItem GunItem = gunItem;

    /// <summary>None until it has been made.</summary>
    public Gun? Gun = gun;
    public KVR_UIElement? GunUI = gunUI;
    public bool isEquipped = isEquipped;

    /// <summary>Found, not owned: lost with its last bullet.</summary>
    public bool isTemporary =
        !gunItem.unlockedByDefault && Here.Equipment?.IsUnlocked(gunItem.Name) != true;
}
