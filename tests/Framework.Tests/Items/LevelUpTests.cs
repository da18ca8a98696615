using Duskline.Framework;

namespace Duskline.Tests.Items;

public class LevelUpTests
{
    /// <summary>Start 10, best 20, levels 1 to 11.</summary>
    static ItemEntry Gun(StatLevelData way, int level, int steps = 1, Action<KVR_StatItem>? with = null)
    {
        var item = Backpack.Item<KVR_StatItem>("Gun", with);
        item.canLevelUp = true;
        item.Stats["Damage"] = new() { StartingValue = 10, MaxValue = 20 };
        item.levelUpData = new()
        {
            maxLevel = 11,
            upgradesPerLevel = steps,
            StatLevelDatas = { ["Damage"] = way },
        };
        return new() { kvrItem = item, currentLevel = level };
    }

    static StatLevelData Way(StatChangeType type, params (int, float)[] rows) =>
        new()
        {
            statChangeType = type,
            ManualDatas = [.. rows.Select(r => new ManualData { level = r.Item1, value = r.Item2 })],
        };

    [Theory]
    [InlineData(StatChangeType.Linear, 0, 10)]
    [InlineData(StatChangeType.Linear, 6, 15)]
    [InlineData(StatChangeType.ExponentialGrowth, 6, 12.5f)]
    [InlineData(StatChangeType.ExponentialDecay, 6, 17.071068f)]
    [InlineData(StatChangeType.CustomExponential, 6, 12.5f)]
    [InlineData(StatChangeType.Linear, 30, 20)]
    public void Stats_follow_their_way(StatChangeType type, int level, float damage)
    {
        using var game = new TestHost();
        var rules = World.New("Rules", null);
        rules.SetActive(false);
        Assert.Equal(damage, rules.Add<KVR_LevelUpManager>().GetAndSetCurrentValues(Gun(Way(type), level))["Damage"]);
    }

    [Fact]
    public void Tables_written_by_hand_hold_their_last_row()
    {
        using var game = new TestHost();
        var home = World.New("Rules");
        home.SetActive(false);
        var rules = home.Add<KVR_LevelUpManager>();
        var way = Way(StatChangeType.ManualData, (8, 18), (2, 12), (5, 15));
        float At(int level) => rules.GetAndSetCurrentValues(Gun(way, level))["Damage"];
        Assert.Equal([10, 12, 15, 18, 18], new[] { At(1), At(2), At(5), At(8), At(11) });

        var gun = Gun(way, 4);
        gun.statItem!.levelUpData!.currencies =
        [
            new() { currency = Backpack.Item<KVR_Item>("Money"), amount = 33, costIncreasePercentage = 12.5f },
            new() { currency = Backpack.Item<KVR_Item>("Tag"), autoIncrease = false, ManualDatas = [new() { level = 2, value = 7 }] },
        ];
        Assert.Equal(new() { ["Money"] = 45, ["Tag"] = 7 }, rules.FindCurrentCurrencyCost(gun));
    }

    [Fact]
    public void Rarity_raises_good_stats_and_lowers_those_that_should_be_small()
    {
        using var game = new TestHost();
        var home = World.New("Rules");
        home.SetActive(false);
        var rules = home.Add<KVR_LevelUpManager>();
        var gun = Gun(
            Way(StatChangeType.Linear),
            level: 11,
            with: item =>
            {
                item.hasRarity = true;
                item.rarityData = new();
            }
        );
        gun.statItem!.Stats["Reload"] = new() { StartingValue = 2, MaxValue = 1 };
        gun.statItem.levelUpData!.StatLevelDatas["Reload"] = Way(StatChangeType.Linear);
        gun.itemRarity = ItemRarity.Epic;
        Assert.Equal(new() { ["Damage"] = 80, ["Reload"] = 0.25f }, rules.GetAndSetCurrentValues(gun));
    }
}
