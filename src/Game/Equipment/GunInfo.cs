namespace Duskline.Game;

/// <summary>One gun slot of the player.</summary>
public sealed class GunInfo(GunItem gunItem, Gun? gun, KVR_UIElement? gunUI, bool isEquipped)
{
    public GunItem GunItem = gunItem;

    /// <summary>None until it has been made.</summary>
    public Gun? Gun = gun;
    public KVR_UIElement? GunUI = gunUI;
    public bool isEquipped = isEquipped;

    /// <summary>Not everybody has it, bought or found: it goes behind the guns that everybody has.</summary>
    public bool isTemporary = !gunItem.unlockedByDefault;

    /// <summary>It isn't his: lost with its last bullet.</summary>
    public bool IsFound => Here.Equipment?.IsOwn(GunItem) != true;
}
