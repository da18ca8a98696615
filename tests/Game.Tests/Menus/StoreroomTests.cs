using Duskline.Engine;
using Duskline.Framework;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests;

/// <summary>Windows that the menu has no place for, in the makers' scene.</summary>
public class StoreroomTests
{
    static KVR_InventoryUIManager Screens => World.Find<KVR_InventoryUIManager>()!;
    static KVR_Inventory Stores => Screens.inventoryManager!.inventory!;

    static TestHost Open()
    {
        var game = new TestHost();
        game.Load("storeroom");
        game.Until(() => World.Find<KVR_ItemInfoListener>().OrNull() is { initialized: true }, 10);
        return game;
    }

    [LiveOrNull]
    static KVR_UIElement? Window(string name) =>
        KVR_UIManager.Instance!.GetAllspawnedUIs().Find(one => one.Object.Name == name);

    static string[] Tiles(string group) =>
        [
            .. Window("Stores")!
                .Object.FindBelow(group + " Layout Group")!
                .Children.Where(one => one.Alive())
                .Select(NameOf),
        ];

    static string NameOf(SceneObject tile) =>
        Screens.itemUiElements.First(shown => shown.Value.Exists(one => one.Object == tile)).Key.kvrItem.Name;

    [Fact]
    public void Gear_lies_piece_by_piece_and_follows_what_comes_and_goes()
    {
        using var game = Open();
        int done = 0,
            opened = 0,
            closed = 0;
        void Count(KVR_UIElement window) => opened++;
        Screens.OnInventoryOpened += Count;
        Screens.OnInventoryClosed += () => closed++;
        Screens.itemController!.OnItemSpawnDone += () => done++;
        Screens.OpenInventory();
        Screens.OpenInventory(); // a nervous finger
        game.Run(1);
        Assert.Equal((1, true), (opened, done > 0));
        string[] grenades =
        [
            "American Grenade",
            "American Grenade",
            "American Grenade",
            "German Grenade",
            "Russian Grenade",
            "Russian Grenade",
        ];
        Assert.Equal(grenades, Tiles("Equipment"));
        Assert.Equal(["Food", "Water"], Tiles("Consumable"));

        Screens.itemController.CycleSort();
        Stores.AddItem("Food", 3);
        Stores.AddItem("German Grenade");
        Stores.RemoveItem("American Grenade", 2);
        Stores.RemoveItem("Water", 2);
        game.Run(1);
        Assert.Equal(
            ["American Grenade", "German Grenade", "German Grenade", "Russian Grenade", "Russian Grenade"],
            Tiles("Equipment")
        );
        var supplies = Window("Stores")!.Object.FindBelow("Consumable Layout Group")!;
        Assert.Equal("7", supplies.Children.Single(one => one.Alive()).Get<KVR_UIElement>()!.texts[0].Text);

        Screens.OpenSpecificItemDetails("German Grenade");
        game.Run(0.5f);
        Assert.Null(Window("Thing")); // not over the window
        Screens.CloseInventory();
        game.Run(0.5f);
        Assert.Equal((1, false), (closed, Screens.itemController.isOpen));
        Screens.OnInventoryOpened -= Count;
        Screens.OpenSpecificItemDetails("German Grenade");
        game.Run(0.5f);
        Assert.Equal("Stick grenade", Window("Thing")!.texts[0].Text);
        game.Type(Key.Escape);
        Assert.Null(Window("Thing"));
        Screens.OpenInventory();
        game.Run(0.5f);
        Assert.Equal(1, opened);
    }

    [Fact]
    public void The_higher_and_the_nearer_to_the_next_level_the_further_in_front()
    {
        using var game = Open();
        var (american, german, russian) = (
            Entry("American Grenade"),
            Entry("German Grenade"),
            Entry("Russian Grenade")
        );
        (american.currentLevel, german.currentLevel, german.currentUpgradeProgress, russian.currentLevel) = (
            4,
            2,
            3,
            5
        );
        Screens.itemController!.CycleSort();
        Assert.Equal([german, russian, american], Screens.itemController.sortedEquipmentItems);
        Screens.itemController.CycleSort();
        Assert.Equal([american, german, russian], Screens.itemController.sortedEquipmentItems);

        static ItemEntry Entry(string name) => Stores.GetItemEntry(name)!;
    }

    [Fact]
    public void A_building_rises_once_all_that_it_needs_is_there()
    {
        using var game = Open();
        int succeeded = 0,
            refused = 0;
        Screens.inventoryManager!.LevelUpSuccesfulEvent.Add(() => succeeded++);
        Screens.inventoryManager.LevelUpFailedEvent.Add(() => refused++);
        Screens.SpawnStructureItemDetailsUI("Watchtower");
        game.Run(1);
        Assert.Equal(["2K/200", "<color=red>1</color>/2", "<color=red>0</color>/3"], Needs());
        game.Tap("Blocked");
        Assert.Equal(1, refused);
        for (int i = 0; i < 5; i++)
        {
            game.Tap("Bring");
            game.Run(0.2f);
        }
        Assert.Equal((5, "3/3"), (Stores.GetQuantity("Timber"), Window("Building")!.texts[5].Text));

        game.Tap("Go there"); // to the kitchen, which is too low
        game.Run(1);
        var kitchen = Window("Building")!;
        Assert.Equal("Field kitchen", kitchen.texts[0].Text);
        game.Tap("Build");
        game.Tap("Build"); // a double click
        game.Run(1);
        Assert.Equal(
            (2, "2", 1, 1900),
            (Level("Field Kitchen"), kitchen.texts[3].Text, succeeded, Stores.GetQuantity("Money"))
        );
        game.Type(Key.Escape);

        Screens.SpawnStructureItemDetailsUI("Watchtower");
        game.Run(1);
        game.Tap("Build");
        game.Run(1);
        Assert.Equal((2, 1700, 4), (Level("Watchtower"), Stores.GetQuantity("Money"), succeeded)); // once for each need
        Assert.Equal("<color=red>3</color>/6", Needs()[2]);

        static int Level(string name) => Stores.GetItemEntry(name)!.currentLevel;
        static string[] Needs() =>
            [
                .. Window("Building")!
                    .transforms[1]
                    .Children.Select(row => row.Get<KVR_UIElement>()!.texts[0].Text),
            ];
    }

    [Fact]
    public void A_need_has_a_row_while_there_is_one()
    {
        using var game = Open();
        var check = ((KVR_StructureItem)Stores.Config.itemDatabase["Field Kitchen"]).levelUpData!;
        check.currencies.Add(
            new()
            {
                currency = Stores.Config.itemDatabase["Timber"],
                autoIncrease = false,
                ManualDatas = [new() { level = 1 }, new() { level = 2, value = 1 }, new() { level = 3 }],
            }
        );
        Screens.SpawnStructureItemDetailsUI("Field Kitchen");
        var rows = new List<int>();
        for (int level = 1; level <= 3; level++)
        {
            game.Run(1);
            rows.Add(Window("Building")!.transforms[1].Children.Count(row => row.Alive()));
            game.Tap("Build");
        }
        Assert.Equal([1, 2, 1], rows);
    }

    [Fact]
    public void Labels_tell_of_a_thing_and_follow_its_level()
    {
        using var game = Open();
        var holder = World.New("Labels");
        holder.SetActive(false);
        var told = holder.Add<KVR_ItemInfoListener>();
        (told.item, told.inventory) = (Stores.Config.itemDatabase["Timber"], Stores);
        Text[] labels = [World.New("1").Add<Text>(), World.New("2").Add<Text>(), World.New("3").Add<Text>()];
        (told.maxQuantityTexts, told.quantityTexts, told.categoryTexts) = (
            [labels[0]],
            [labels[1]],
            [labels[2]]
        );
        int raised = 0;
        told.onStatsUpdated.Add(_ => raised++);
        holder.SetActive(true);
        Assert.Equal(["∞", "8", "Material"], labels.Select(label => label.Text));
        Stores.AddItem("Timber");
        Assert.Equal("8", labels[1].Text);
        World.Destroy(labels[0].Object);
        holder.SetActive(false);
        holder.SetActive(true);
        Assert.Equal(("9", 0), (labels[1].Text, raised));

        Screens.SpawnStructureItemDetailsUI("Field Kitchen");
        game.Run(1);
        game.Tap("Build");
        game.Run(0.2f);
        var kitchen = Listeners().Find(one => one.item!.Name == "Field Kitchen")!;
        Assert.Equal("2", kitchen.levelTexts[0].Text);

        static List<KVR_ItemInfoListener> Listeners()
        {
            var all = new List<KVR_ItemInfoListener>();
            World.FindAll(all);
            return all;
        }
    }

    [Fact]
    public void A_video_pays_for_the_thing_for_which_it_was_watched()
    {
        using var game = Open();
        Stores.AddItem("Ranger Rifle");
        Stores.RemoveItem("Money", 1990);
        foreach (var gun in (string[])["Patrol Pistol", "Ranger Rifle"])
        {
            Stores.GetItemEntry(gun)!.statItem!.levelUpData!.canLevelupWithRv = gun == "Patrol Pistol";
            Screens.OpenSpecificItemDetails(gun);
            game.Run(0.5f);
            if (gun == "Patrol Pistol")
                Window("Thing")!.ButtonAt(ItemDetailsParts.Buttons.Watch)!.Click();
        }
        Screens.itemController!.LevelUpActionPublic(); // the video is over
        Assert.Equal(
            (2, 1, 10),
            (
                Stores.GetItemEntry("Patrol Pistol")!.currentLevel,
                Stores.GetItemEntry("Ranger Rifle")!.currentLevel,
                Stores.GetQuantity("Money")
            )
        );
    }

    [Fact]
    public void Without_controllers_nothing_opens()
    {
        using var game = new TestHost();
        var alone = World.New("Alone").Add<KVR_InventoryUIManager>();
        alone.OpenInventory();
        alone.CloseInventory();
        alone.SpawnStructureItemDetailsUI("Watchtower");
        Assert.Empty(alone.itemUiElements);
    }
}
