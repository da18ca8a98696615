namespace Duskline.Game;

/// <summary>A gun that the player can own.</summary>
public class GunItem : UnlockableItem
{
    public GunType GunType;

    protected override IEnumerable<Fault> FindFaults() =>
        Category == ItemCategory.Other && OtherCategory != ""
            ? base.FindFaults()
            : [new("a gun needs 'Category: Other' and 'OtherCategory: Gun', or no list shows it")];
}
