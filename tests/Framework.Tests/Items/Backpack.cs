using Duskline.Framework;

namespace Duskline.Tests.Items;

/// <summary>An inventory that writes down what it tells.</summary>
sealed class Backpack : Shelf
{
    public Backpack() => Open();

    public KVR_Inventory Inventory { get; private set; } = null!;

    /// <summary>What the inventory told, one text each.</summary>
    public List<string> Told { get; } = [];

    void Open()
    {
        Inventory = Assets.Load<KVR_Inventory>("ItemDataBase/Inventory")!;
        Inventory.Initialize();
        Inventory.ItemAdded += (name, amount) => Told.Add($"added {name} {amount}");
        Inventory.ItemRemoved += (name, amount) => Told.Add($"removed {name} {amount}");
        Inventory.ItemQuantityChanged += (name, amount) => Told.Add($"now {name} {amount}");
        Inventory.NewItemAdded += (name, amount) => Told.Add($"new {name} {amount}");
        Inventory.ItemAddedForUI += (_, amount) => Told.Add($"ui+ {amount}");
        Inventory.ItemRemovedForUI += (_, amount) => Told.Add($"ui- {amount}");
        Inventory.ResourceItemChangedEvent += (_, resource) => Told.Add($"brought {resource}");
    }

    public void Restart()
    {
        Game.Restart();
        Told.Clear();
        Open();
    }
}
