namespace Duskline.Game;

/// <summary>A gun that the player can own.</summary>
public class GunItem : UnlockableItem
{
    public GunType GunType;

    public GunItem() => (Category, OtherCategory) = (ItemCategory.Other, EquipmentManager.GunCategory);

    public override string? AmountInWords(int amount) => GunWords.Brings(this, amount);
}
