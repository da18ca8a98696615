using System.Globalization;
using Duskline.Framework;

namespace quillmoor.chestsytem.runtime;

/// <summary>So many of one item in a chest, and how often a roll takes them.</summary>
public sealed class Content
{
    public KVR_Item Item = null!;
    public int Amount = 1;

    /// <summary>Blank: the chests manager knows where such an item goes.</summary>
    public string InventoryName = "";

    /// <summary>Weight against the other contents.</summary>
    public int DropRate = 100;

    /// <summary>Percent, to be shown.</summary>
    [State]
    public int DropChance = 100;

    public Content() { }

    public Content(KVR_Item item, int amount, string inventoryName) =>
        (Item, Amount, InventoryName) = (item, amount, inventoryName);

    public string Name => Item.Name;
    public Sprite? Sprite => Item.CardPicture;
    public string DropChanceDisplay =>
        DropChance <= 0 ? "N/A" : string.Create(CultureInfo.CurrentCulture, $"{DropChance:F1}%");

    /// <summary>For one opening, which may change it.</summary>
    internal Content Copy() => (Content)MemberwiseClone();
}
