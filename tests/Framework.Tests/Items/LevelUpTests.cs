using Duskline.Framework;

namespace Duskline.Tests.Items;

public class LevelUpTests
{
    /// <summary>
    /// The scene's own objects, started as the bootstrapper would. The rifle: start 10, best 20, levels 1 to
    /// 11.
    /// </summary>
    sealed class Armoury : Shelf
    {
        public Armoury()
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

        public KVR_InventoryInstance Registry { get; }
        public KVR_InventoryManager Shown { get; }
        public KVR_LevelUpManager Rules { get; }
        public KVR_Inventory Inventory => Registry.DefaultInventory!;
        public ItemEntry Rifle => Inventory.GetItemEntry("Rifle")!;
        public StatLevelData Way => Rifle.statItem!.levelUpData!.StatLevelDatas["Damage"];

        public Armoury Start()
        {
            var items = Registry.InitializeAsync(default);
            var levels = Rules.InitializeAsync(default);
            Game.Until(() => items.IsCompleted && levels.IsCompleted, 2);
            Assert.True(items.IsCompletedSuccessfully && levels.IsCompletedSuccessfully);
            Inventory.AddItem("Rifle");
            return this;
        }

        public float DamageAt(int level)
        {
            Rifle.currentLevel = level;
            return Rules.GetAndSetCurrentValues(Rifle)["Damage"];
        }
    }

    [Fact]
    public void Who_asks_too_early_is_answered_once_when_all_is_ready()
    {
        using var home = new Armoury();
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
        Assert.Same(home.Inventory, home.Registry.Inventory("Cellar"));
        Assert.Same(home.Shown, home.Inventory.manager);
    }

    [Fact]
    public void Stats_follow_their_way()
    {
        using var home = new Armoury().Start();
        foreach (
            var (type, half) in ((StatChangeType, float)[])
                [
                    (StatChangeType.Linear, 15),
                    (StatChangeType.ExponentialGrowth, 12.5f),
                    (StatChangeType.ExponentialDecay, 17.071068f),
                    (StatChangeType.CustomExponential, 12.5f),
                ]
        )
        {
            home.Way.statChangeType = type;
            Assert.Equal([10, 10, half, 20, 20], new[] { 0, 1, 6, 11, 30 }.Select(home.DamageAt));
        }
    }

    [Fact]
    public void Tables_written_by_hand_hold_their_last_row()
    {
        using var home = new Armoury().Start();
        home.Way.statChangeType = StatChangeType.ManualData;
        home.Way.ManualDatas =
        [
            new() { level = 8, value = 18 },
            new() { level = 2, value = 12 },
            new() { level = 5, value = 15 },
        ];
        Assert.Equal([10, 12, 15, 18, 18], new[] { 1, 2, 5, 8, 11 }.Select(home.DamageAt));

        var currencies = home.Rifle.statItem!.levelUpData!.currencies;
        (currencies[0].amount, currencies[0].costIncreasePercentage) = (33, 12.5f);
        currencies[1].autoIncrease = false;
        currencies[1].ManualDatas = [new() { level = 2, value = 7 }];
        home.Rifle.currentLevel = 4;
        Assert.Equal(new() { ["Money"] = 45, ["Tag"] = 7 }, home.Rules.FindCurrentCurrencyCost(home.Rifle));
        (currencies[0].amount, currencies[0].costIncreasePercentage) = (2_000_000_000, 50);
        Assert.Equal(int.MaxValue, home.Rules.FindCurrentCurrencyCost(home.Rifle)["Money"]); // not free
    }

    [Fact]
    public void Rarity_raises_good_stats_and_lowers_those_that_should_be_small()
    {
        using var home = new Armoury().Start();
        var (rifle, item) = (home.Rifle, home.Rifle.statItem!);
        item.hasRarity = true;
        item.rarityData = new();
        item.Stats["Reload"] = new() { StartingValue = 2, MaxValue = 1 };
        item.levelUpData!.StatLevelDatas["Reload"] = new();
        (rifle.itemRarity, rifle.currentLevel) = (ItemRarity.Epic, 11);
        Assert.Equal(new() { ["Damage"] = 80, ["Reload"] = 0.25f }, home.Rules.GetAndSetCurrentValues(rifle));
    }

    [Fact]
    public void An_upgrade_is_paid_in_full_or_not_made()
    {
        using var home = new Armoury().Start();
        home.Inventory.AddItem("Money", 215); // the first costs 100, the second 115, the third 130
        home.Inventory.AddItem("Tag", 2); // only has to be there
        var boxes = new List<LevelledUpUIInfo>();
        home.Shown.SpawnUpgradedUITextBoxEvent += boxes.Add;

        var offer = home.Inventory.levelUpService.SetupUpgrade(home.Rifle);
        Assert.True(offer.validLevelUp);
        for (var press = 0; press < 3; press++)
            offer.upgradeButtonClickedAction(null);

        Assert.Equal((3, 0), (home.Rifle.currentLevel, home.Inventory.GetQuantity("Money")));
        Assert.Equal(2, home.Inventory.GetQuantity("Tag"));
        Assert.Equal(12, home.Rifle.statCurrentValues["Damage"], 0.001f);
        Assert.Equal(2, boxes.Count);
        Assert.False(home.Rules.SetupUpgrade(home.Rifle).hasEnoughCurrnecy);

        home.Inventory.ChangeLevel_Forced(home.Rifle, 11, 0);
        home.Rules.Upgrade(home.Rifle);
        Assert.Equal(11, home.Rifle.currentLevel);
    }

    [Fact]
    public void Steps_within_a_level_count_up_to_the_next_one()
    {
        using var home = new Armoury().Start();
        home.Rifle.statItem!.levelUpData!.upgradesPerLevel = 3;
        home.Inventory.ChangeLevel_Forced(home.Rifle, 2, 2);
        Assert.Equal(5, home.Rules.FindTrueLevel(home.Rifle));
        home.Rules.Upgrade(home.Rifle);
        Assert.Equal((3, 0), (home.Rifle.currentLevel, home.Rifle.currentUpgradeProgress));
        home.Rules.Upgrade(home.Rifle);
        Assert.Equal((3, 1), (home.Rifle.currentLevel, home.Rifle.currentUpgradeProgress));
    }
}
