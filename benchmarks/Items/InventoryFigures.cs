/*
 * Measures single changes to an inventory that holds 500 made-up things besides what the item
 * database already lists. The shared Prepare switches to a store in memory, extends the database
 * and fills the inventory. Each figure then performs one kind of change per call on that same
 * inventory, so its state carries over from call to call.
 */
using Duskline.Engine;
using Duskline.Framework;

namespace Duskline.Benchmarks.Items;

/// <summary>An inventory with 500 different things, stored after every change as in play.</summary>
public abstract class InventoryFigure : Figure
{
    protected KVR_Inventory Inventory { get; private set; } = null!;

    public override double GoalMicroseconds => 100;

    public override void Prepare()
    {
        // Chosen before the inventory exists, so that its first storing already goes to memory.
        Files.Use(new MemoryStore());
        // Writing the log is not the inventory's cost.
        DebugKVR.config.GetCategory("ItemDatabase").SetEnabled(false);
        // The new things join the entries already there. Money, Water and Ranger Rifle, which the
        // figures below ask for by name, are not made here and must be among those.
        var items = KVR_ItemDatabaseConfig.Instance!.itemDatabase;
        for (var i = 0; i < 500; i++)
            items[$"Thing {i}"] = Assets.New<KVR_Item>($"Thing {i}");
        Inventory = Assets.New<KVR_Inventory>("Inventory");
        Inventory.Initialize();
        foreach (var name in items.Keys)
            Inventory.AddItem(name, 1000);
    }
}

public class AddingAnItem : InventoryFigure
{
    public override string Name => "Add an item to an inventory of 500";

    public override void Run() => Inventory.AddItem("Thing 250");
}

public class SpendingAnItem : InventoryFigure
{
    public override string Name => "Spend money out of an inventory of 500";

    public override void Run() => Inventory.RemoveItem("Money");
}

public class UsingUpAnItem : InventoryFigure
{
    public override string Name => "Find an item and use it up in an inventory of 500";

    public override void Run()
    {
        // Adding comes first so that there is Water to remove in each call. The 2000 is more than
        // the 1000 that Prepare handed out.
        Inventory.AddItem("Water");
        Inventory.RemoveItem("Water", 2000);
    }
}

public class RaisingALevel : InventoryFigure
{
    int level;

    public override string Name => "Upgrade a rifle with three stats and store it";

    public override void Run()
    {
        var rifle = Inventory.GetItemEntry("Ranger Rifle")!;
        // The level rises with each call, 1, 2, 3, so no call writes the values of the one before.
        Inventory.ChangeLevel_Forced(rifle, ++level, 0);
        foreach (var stat in rifle.statItem!.Stats.Keys)
            Inventory.ChangeStat_Forced(rifle, stat, level);
        Inventory.ItemUpgraded(rifle);
    }
}
