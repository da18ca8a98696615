namespace Duskline.Framework;

/// <summary>So many of an item, for a purchase or a reward.</summary>
public sealed class Currency
{
    public string ItemName = "";

    /// <summary>The key of the inventory that gets it.</summary>
    public string Inventory = "Inventory";
    public int Amount;

    /// <summary>Puts all of them where they belong, at the latest once that has been loaded.</summary>
    /// <param name="goods">Those without an inventory are passed over.</param>
    /// <param name="from">Where they fly in from.</param>
    public static void Give(IReadOnlyList<Currency> goods, SceneObject? from = null)
    {
        foreach (var one in goods)
            if (Here.Items?.Inventory(one.Inventory) is { } inventory)
                inventory.OnReady(() => inventory.AddItem(one.ItemName, one.Amount, from));
    }
}
