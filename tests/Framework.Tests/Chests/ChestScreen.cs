using Duskline.Framework;
using Duskline.Tests.UI;
using quillmoor.chestsytem.runtime;

namespace Duskline.Tests.Chests;

/// <summary>The interface, an inventory and the game's chests, without the game round them.</summary>
sealed class ChestScreen : IDisposable
{
    readonly GameScreen screen = new();

    public ChestScreen() => Begin();

    public TestHost Game => screen.Game;
    public KVR_ChestSystem Chests => KVR_ChestSystemSingleton.Instance!.ChestSystem;
    public KVR_Inventory Owned => KVR_InventoryInstance.Instance!.DefaultInventory!;
    public KVR_ChestUIAssigner Opening => Chests.spawnedChestOpeningAnim!;

    void Begin()
    {
        Assets.Load<Template>("services/items")!.Instantiate();
        var loading = World.Find<KVR_InventoryInstance>()!.InitializeAsync(default);
        Game.Until(() => loading.IsCompleted, 5);
        Assets.Load<Template>("services/chests")!.Instantiate();
        Game.Frames(2);
    }

    /// <summary>The next day.</summary>
    public void Restart(MemoryStore? killed = null)
    {
        screen.Restart(killed);
        Begin();
    }

    /// <summary>Where his chests lie.</summary>
    public SceneObject Row { get; private set; } = null!;
    public List<KVR_ChestSlot> Slots => Chests.chestSlotScripts;

    /// <summary>Opens the page that has his places. Chests are there at once, without their flight.</summary>
    public void ShowRow(bool flies = false)
    {
        Chests.useInternalSlottingAnims = flies;
        Row = World.New("Row", GameScreen.Windows);
        Row.Add<Rect>().Size = new(672, 124);
        Row.Add<Row>().Gap = 14;
        Row.Add<KVR_ChestSlotsParent>();
        Game.Until(() => Chests.AreSlotsLoaded, 1);
    }

    /// <summary>Of the game's own kinds.</summary>
    public KVR_ChestData Kind(string name) => Assets.Load<KVR_ChestData>("chests/kinds/" + name)!;

    public KVR_ChestData Hold(params (string Item, int Amount)[] things)
    {
        var chest = Kind("field_crate");
        var items = Owned.Config.itemDatabase;
        chest.Contents = [.. things.Select(one => new Content(items[one.Item], one.Amount, ""))];
        chest.contentOpenAmount = -1;
        return chest;
    }

    /// <summary>Lets it fall, and waits until it takes taps.</summary>
    public void Drop(KVR_ChestData chest, Action? closed = null)
    {
        Chests.Open(chest, null, null, closed);
        Game.Until(() => Chests.canClick, 5);
    }

    public void Tap(int times)
    {
        for (var i = 0; i < times; i++)
        {
            Game.Tap("Touch");
            Game.Run(0.4f);
        }
    }

    /// <summary>What the player was told last.</summary>
    public string Notice => GameScreen.Manager.GetspawnedUIsWithTag("TextBox")[^1].texts[0].Text;

    public List<T> All<T>()
        where T : class
    {
        var all = new List<T>();
        World.FindAll(all);
        return all;
    }

    public void Dispose() => screen.Dispose();
}
