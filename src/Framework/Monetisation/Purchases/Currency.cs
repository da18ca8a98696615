namespace Duskline.Framework;

/// <summary>So many of an item, for a purchase or a reward.</summary>
public sealed class Currency
{
    public string ItemName = "";

    /// <summary>The key of the inventory that gets it.</summary>
    public string Inventory = "Inventory";
    public int Amount;

    KVR_Inventory? Place => Here.Items?.Inventory(Inventory);

    /// <summary>There is such an item, and the inventory that gets it has been loaded.</summary>
    public bool CanBeGiven => KVR_ItemDatabaseConfig.Knows(ItemName) && Place is { Ready: true };

    /// <summary>
    /// Puts all of them where they belong, at the latest once that has been loaded. What fails must reach the caller: he
    /// takes back the rest.
    /// </summary>
    /// <param name="goods">Those without an inventory are passed over.</param>
    /// <param name="from">Where they fly in from.</param>
    public static void Give(IReadOnlyList<Currency> goods, SceneObject? from = null)
    {
        foreach (var one in goods)
            if (one.Place is { Ready: true } inventory)
                inventory.AddItem(one.ItemName, one.Amount, from);
            else if (one.Place is { } late)
                late.OnReady(() => late.AddItem(one.ItemName, one.Amount, from));
    }
}
