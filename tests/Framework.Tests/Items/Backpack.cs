using Duskline.Framework;

namespace Duskline.Tests.Items;

/// <summary>An inventory in a game of its own, with items made by the test beside those of the content.</summary>
sealed class Backpack : IDisposable
{
    readonly List<KVR_Item> own = [];

    public Backpack(params KVR_Item[] items)
    {
        own.AddRange(items);
        Open();
    }

    public TestHost Game { get; } = new();
    public KVR_Inventory Inventory { get; private set; } = null!;

    /// <summary>What the inventory told, one text each.</summary>
    public List<string> Told { get; } = [];

    void Open()
    {
        foreach (var item in own)
            KVR_ItemDatabaseConfig.Instance!.itemDatabase[item.Name] = item;
        Inventory = Assets.New<KVR_Inventory>("Inventory");
        Inventory.InventoryKey = "Inventory";
        Inventory.Initialize();
        Inventory.ItemAdded += (name, amount) => Told.Add($"added {name} {amount}");
        Inventory.ItemRemoved += (name, amount) => Told.Add($"removed {name} {amount}");
        Inventory.ItemQuantityChanged += (name, amount) => Told.Add($"now {name} {amount}");
        Inventory.NewItemAdded += (name, amount) => Told.Add($"new {name} {amount}");
        Inventory.ItemAddedForUI += (entry, amount) => Told.Add($"ui+ {amount}");
        Inventory.ItemRemovedForUI += (entry, amount) => Told.Add($"ui- {amount}");
        Inventory.ItemAddedForUIWithPosition += (name, amount, _) => Told.Add($"fly {name} {amount}");
        Inventory.OnItemLevelChanged += (name, level) => Told.Add($"level {name} {level}");
        Inventory.OnItemUpgradeProgressChanged += (name, step) => Told.Add($"step {name} {step}");
        Inventory.StatChanged += (name, stat, value) => Told.Add($"{stat} {value}");
        Inventory.OnItemUpgraded += (name, _) => Told.Add($"upgraded {name}");
    }

    public void Restart()
    {
        Game.Restart();
        Open();
    }

    public void Dispose() => Game.Dispose();

    public static T Item<T>(string name, Action<T>? with = null)
        where T : KVR_Item, new()
    {
        var item = Assets.New<T>(name);
        with?.Invoke(item);
        return item;
    }

    public static KVR_StatItem Medal() =>
        Item<KVR_StatItem>(
            "Medal",
            medal =>
            {
                medal.hasRarity = true;
                medal.rarityData = new KVR_RarityData();
            }
        );
}
