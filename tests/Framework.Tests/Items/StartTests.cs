using Duskline.Framework;

namespace Duskline.Tests.Items;

public class StartTests
{
    /// <summary>The scene's own objects, started as the bootstrapper would.</summary>
    sealed class Home : IDisposable
    {
        public readonly TestHost Game = new();
        public readonly KVR_InventoryInstance Registry;
        public readonly KVR_LevelUpManager Rules;
        public readonly KVR_InventoryManager Shown;

        public Home()
        {
            Registry = World.New("Inventories").Add<KVR_InventoryInstance>();
            Registry.inventoryAssetReferences.Add(new("ItemDataBase/Inventory"));
            var home = World.New("Items");
            home.SetActive(false);
            Shown = home.Add<KVR_InventoryManager>();
            Shown.inventory = Assets.Load<KVR_Inventory>("ItemDataBase/Inventory");
            Rules = home.Add<KVR_LevelUpManager>();
            home.SetActive(true);
        }

        public void Start()
        {
            var items = Registry.InitializeAsync(default);
            var levels = Rules.InitializeAsync(default);
            Game.Until(() => items.IsCompleted && levels.IsCompleted, 2);
            Assert.True(items.IsCompletedSuccessfully && levels.IsCompletedSuccessfully);
        }

        public void Dispose() => Game.Dispose();
    }

    [Fact]
    public void Who_asks_too_early_is_answered_once_when_all_is_ready()
    {
        using var home = new Home();
        home.Game.Log.Expect("Inventory with key 'Cellar' not found after initialization.");
        var answers = new List<string>();
        home.Registry.OnInventoryLoadedAndReady(found => answers.Add($"{found.InventoryKey} {found.Ready}"));
        home.Registry.OnInventoryLoaded("Cellar", _ => answers.Add("never"));
        home.Game.Frames(3);
        Assert.Empty(answers);

        home.Start();
        Assert.Equal(["Inventory True"], answers);
        home.Registry.OnInventoryLoadedAndReady("Inventory", _ => answers.Add("at once"));
        Assert.Equal("at once", answers[^1]);
        Assert.Same(home.Registry.DefaultInventory, home.Registry.Inventory("Cellar"));
        Assert.Same(home.Shown, home.Registry.DefaultInventory!.manager);
    }

    [Fact]
    public void An_upgrade_is_paid_in_full_or_not_made()
    {
        using var home = new Home();
        home.Start();
        var inventory = home.Registry.DefaultInventory!;
        inventory.AddItem("Ranger Rifle");
        inventory.AddItem("Money", 215); // the first costs 100, the second 115, the third 130
        inventory.AddItem("Soldier Tag", 10);
        var rifle = inventory.GetItemEntry("Ranger Rifle")!;

        var boxes = new List<LevelledUpUIInfo>();
        home.Shown.SpawnUpgradedUITextBoxEvent += boxes.Add;
        var offer = inventory.levelUpService.SetupUpgrade(rifle);
        Assert.True(offer.validLevelUp);
        for (var press = 0; press < 3; press++)
            offer.upgradeButtonClickedAction(null);

        Assert.Equal((3, 0), (rifle.currentLevel, inventory.GetQuantity("Money")));
        Assert.Equal(2, boxes.Count);
        Assert.Equal(22 + 68 * 2 / 19f, rifle.statCurrentValues["Damage"], 0.001f);
        Assert.False(inventory.levelUpService.SetupUpgrade(rifle).hasEnoughCurrnecy);

        inventory.ChangeLevel_Forced(rifle, 20, 0);
        home.Rules.Upgrade(rifle);
        Assert.Equal(20, rifle.currentLevel);
    }

    [Fact]
    public void Steps_within_a_level_count_up_to_the_next_one()
    {
        using var home = new Home();
        home.Start();
        var inventory = home.Registry.DefaultInventory!;
        inventory.AddItem("Ranger Rifle");
        var rifle = inventory.GetItemEntry("Ranger Rifle")!;
        rifle.statItem!.levelUpData!.upgradesPerLevel = 3;
        inventory.ChangeLevel_Forced(rifle, 2, 2);
        Assert.Equal(5, home.Rules.FindTrueLevel(rifle));
        home.Rules.Upgrade(rifle);
        Assert.Equal((3, 0), (rifle.currentLevel, rifle.currentUpgradeProgress));
        home.Rules.Upgrade(rifle);
        Assert.Equal((3, 1), (rifle.currentLevel, rifle.currentUpgradeProgress));
    }
}
