using Duskline.Framework;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests.Equipment;

public class LootTests
{
    const int Plays = 24; // fewer, and luck decides

    /// <summary>On average, from fallen enemies alone: chests, videos and free upgrades come on top.</summary>
    [Fact]
    public void Loot_pays_for_a_better_rifle_at_least_every_second_level()
    {
        using var game = new TestHost();
        game.Load("Main");
        game.Until(() => World.Find<KVR_MainMenuController>().Alive(), 30);
        var road = World.Find<EnvironmentManager>()!;
        var incomes = road.levelList.ConvertAll(segment => Income(game, segment.ID, EnemiesOf(segment)));

        var owned = KVR_InventoryInstance.Instance!.DefaultInventory!;
        var rifle = owned.GetItemEntry("Ranger Rifle")!;
        var purse = new Dictionary<string, float>();
        var told = new List<string>();
        int waited = 0;
        for (int level = 0; level < incomes.Count; level++)
        {
            foreach (var (item, amount) in incomes[level])
                purse[item] = purse.GetValueOrDefault(item) + amount;
            told.Add(
                $"Level {level + 1}: {purse["Money"]:0} money, {purse["Soldier Tag"]:0.0} tags, rifle {rifle.currentLevel}"
            );
            waited++;
            while (!rifle.isMaxLevel)
            {
                var price = owned.levelUpService.FindCurrentCurrencyCost(rifle);
                if (price.Any(cost => purse.GetValueOrDefault(cost.Key) < cost.Value))
                    break;
                foreach (var (item, amount) in price)
                    purse[item] -= amount;
                InventoryBridge.Instance!.levelUpManager!.Upgrade(rifle);
                waited = 0;
            }
            Assert.True(waited < 2 || rifle.isMaxLevel, string.Join('\n', told));
        }
    }

    [Fact]
    public void Served_values_make_money_scarcer()
    {
        using var game = new TestHost();
        KVR_RemoteManagerConfig.Instance!.remoteValuesAddress = "https://values.example/map";
        game.Web.Answer("values.example", "{\"Money\":50}");
        game.Load("Main");
        game.Until(() => World.Find<KVR_MainMenuController>().Alive(), 30);

        var loot = RewardsManager.Instance!;
        var street = loot.levelRewards[0];
        loot.RebuildActiveDropsForEnvironment(street.level);
        foreach (var (item, percent) in ((string, int)[])[("Money", 50), ("Soldier Tag", 100)])
        {
            int listed = street.rewards.Single(reward => reward.item?.Name == item).quantity;
            int dropped = loot.activeDrops.Where(drop => drop.item.Name == item).Sum(drop => drop.quantity);
            Assert.Equal(listed * percent / 100, dropped);
        }
    }

    static int EnemiesOf(EnvironmentManager.EnvironmentData segment)
    {
        var copy = World.Clone(Assets.Load<Template>(segment.EnvironmentPrefabRef.Key)!);
        var stops = new List<PlayerTrigger>();
        copy.GetAllInChildren(stops, inactive: true);
        int enemies = stops.Sum(stop => stop._enemySpawnerDatas.Count + stop.Enemies.Length);
        World.Destroy(copy);
        return enemies;
    }

    static Dictionary<string, float> Income(TestHost game, string segment, int enemies)
    {
        var loot = RewardsManager.Instance!;
        var income = new Dictionary<string, float>();
        for (int play = 0; play < Plays; play++)
        {
            loot.RebuildActiveDropsForEnvironment("elsewhere"); // he comes back to full stocks
            loot.RebuildActiveDropsForEnvironment(segment);
            for (int enemy = 0; enemy < enemies; enemy++)
            {
                var before = loot.activeDrops.ToArray();
                game.Run(loot.minSecondsBetweenSpawns + 0.05f);
                loot.ChooseRewardToSpawn(default);
                foreach (var drop in before.Except(loot.activeDrops))
                    income[drop.item.Name] = income.GetValueOrDefault(drop.item.Name) + drop.quantity / (float)Plays;
            }
        }
        return income;
    }
}
