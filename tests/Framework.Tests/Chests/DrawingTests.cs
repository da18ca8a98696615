using quillmoor.chestsytem.runtime;
using Rarity = quillmoor.chestsytem.runtime.KVR_ChestsManager.Rarity;

namespace Duskline.Tests.Chests;

/// <summary>Which chest comes, and what is in it.</summary>
public class DrawingTests
{
    [Fact]
    public void Rarer_chests_come_more_seldom_and_forbidden_ones_never()
    {
        using var screen = new ChestScreen();
        var dropper = screen.Chests.chestDropper;
        var (crate, supply) = (screen.Kind("field_crate"), screen.Kind("supply_crate"));
        var vault = screen.Kind("generals_vault");
        dropper.SetNewDropGroup(new() { PossibleChests = [crate, supply, vault] }); // 50 : 25 : 2
        Assert.Equal([65, 32, 3], dropper.GetPossibleChests().Select(chest => MathF.Round(chest.dropChance)));
        (float, KVR_ChestData)[] draws = [(0, crate), (0.64f, crate), (0.66f, supply), (1, vault)];
        foreach (var (drawn, chest) in draws)
        {
            screen.Game.Random.Next(drawn);
            Assert.Equal(chest, dropper.RequestWeightedChest());
        }
        Assert.Equal(supply, dropper.RequestSequentialIntervalChest(7));

        screen.Chests.AddToFilter("Food"); // lies in the crate
        screen.Game.Random.Next(0);
        Assert.Equal(supply, dropper.RequestWeightedChestWithFilters(screen.Chests));
        var water = screen.Chests.chestsManager!.RewardDatas.Find(reward => reward.item!.Name == "Water")!;
        water.needsToBeUnlocked = true;
        screen.Game.Random.Next(0);
        Assert.Equal(vault, dropper.RequestWeightedChestWithFilters(screen.Chests));
        screen.Chests.ItemUnlocked("Water");
        screen.Game.Random.Next(0);
        Assert.Equal(supply, dropper.RequestWeightedChestWithFilters(screen.Chests));

        screen.Chests.AddToFilter("Money"); // in all of them: the first comes all the same
        Assert.Equal((crate, 1), (dropper.RequestWeightedChestWithFilters(screen.Chests), dropper.defaulted));
        dropper.SetNewDropGroup(new());
        screen.Game.Log.Expect("No possible chests found in the chest drop group.");
        Assert.False(KVR_ChestSystemSingleton.Instance!.OpenRandomChest(null, null));
    }

    [Theory]
    [InlineData(new[] { 50, 30, 20 }, new[] { 50, 30, 20 })]
    [InlineData(new[] { 1, 1, 1 }, new[] { 34, 33, 33 })]
    [InlineData(new[] { 0, 0, 0 }, new[] { 100, 0, 0 })]
    [InlineData(new int[0], new int[0])]
    public void Chances_of_contents_add_up(int[] rates, int[] chances)
    {
        var chest = new KVR_ChestData();
        foreach (var rate in rates)
            chest.Contents.Add(new() { DropRate = rate });
        chest.CalculateContentDropChances();
        Assert.Equal(chances, chest.Contents.Select(content => content.DropChance));
    }

    [Fact]
    public void A_trial_changes_the_chests_it_knows()
    {
        using var screen = new ChestScreen();
        var all = screen.Chests.allChestDatas!;
        var other = new PossibleChestValues { rarity = Rarity.Epic, timerInMinutes = 7 };
        for (var i = 0; i < 4; i++)
            all.PossibleChestDatas.Add(new() { possibleChestValues = i == 1 ? [] : [other] });
        screen.Game.Log.Expect("all has more data than the PossibleChestDatas");
        all.AssignABTestValue(0);
        Assert.Equal([7, 30, 7, 7, 720], all.ChestDatas.Select(chest => chest.timerInMinutes));
        Assert.Same(other.Contents, all.ChestDatas[3].Contents);
        Assert.All(all.ChestDatas, chest => Assert.Equal(3, chest.chestStateSprites.Count));
    }
}
