using Duskline.Engine;
using Duskline.Framework;

namespace Duskline.Game.Tests;

/// <summary>Run this before every commit that touches content/ or a field that content sets.</summary>
public class ContentTests
{
    [Fact]
    public void Everything_loads()
    {
        using var game = new TestHost();
        var problems = new List<string>();
        problems.AddRange(Assets.Check().Select(mistake => mistake.ToString()));
        foreach (var template in Assets.All<Template>())
            problems.AddRange(Wake(game, template));
        foreach (var scene in Assets.All<Scene>())
            problems.AddRange(Play(game, scene));

        problems.AddRange(
            InitializationProfile.GetDefault()?.Validate() ?? ["there is no Config/InitializationProfile"]
        );

        if (problems.Count == 0)
            return;
        game.Log.Expect("");
        Assert.Fail(string.Join('\n', problems));
    }

    [Fact]
    public void Every_step_of_the_start_has_its_class()
    {
        using var game = new TestHost();
        Assert.DoesNotContain(InitializationProfile.GetDefault()!.Steps, step => step.GetStepType() is null);
    }

    [Fact]
    public void Goods_stand_in_the_catalogue_and_never_on_a_button_alone()
    {
        using var game = new TestHost();
        var buttons = new List<KVR_IAPButton>();
        foreach (var template in Assets.All<Template>())
            template.Root.GetAllInChildren(buttons, inactive: true);
        Assert.NotEmpty(buttons);
        foreach (var button in buttons)
        {
            Assert.True(button.productID == "" || StoreCatalog.Find(button.productID) is not null);
            // An answer that comes after its page was left would find nobody who knows them.
            Assert.Empty(button.currencies.Concat(button.BonusCurrencies));
        }
    }

    [Fact]
    public void Goods_that_would_be_lost_are_named_at_their_lines()
    {
        Assert.Equal(
            [
                "services/products.yaml(3,11): several products have the id 'a'",
                "services/products.yaml(3,34): no item 'Mony'; did you mean 'Money'?",
                "services/products.yaml(4,34): 'Key' fills up: a part of what was paid for would be lost",
                "services/products.yaml(6,11): the offer b holds nothing",
            ],
            MistakesIn(
                ("Config/ItemDatabaseConfig", "asset: KVR_ItemDatabaseConfig"),
                ("ItemDataBase/Items/all", "assets: KVR_Item\nMoney: { }\nKey: { MaxQuantity: 3 }"),
                (
                    "services/products",
                    """
                    asset: StoreCatalog
                    packs:
                      - { id: a, goods: [{ ItemName: Mony, Amount: 1 }] }
                      - { id: a, goods: [{ ItemName: Key, Amount: 9 }] }
                    offers:
                      - { id: b, name: Bundle }
                    """
                )
            )
        );
    }

    [Fact]
    public void Items_that_would_be_lost_or_lack_something_are_named_at_their_lines()
    {
        Assert.Equal(
            [
                "ItemDataBase/Items/guns.yaml(3,24): no category 'Gunn' among the otherCategories of Config/ItemDatabaseConfig; did you mean 'Gun'?",
                "ItemDataBase/Items/guns.yaml(6,5): no stat 'Damge' among the StatSprites of Config/ItemDatabaseConfig; did you mean 'Damage'?",
                "ItemDataBase/Items/guns.yaml(7,19): 'OtherCategory: Gun' counts only beside 'Category: Other'",
                "ItemDataBase/Items/more.yaml(2,1): ItemDataBase/Items/guns/Good is an item of the same name",
                "ItemDataBase/Items/more.yaml(3,1): the item 'Not_good' has a '_' in its name, which separates names in saved data",
                "ItemDataBase/Levels/guns.yaml(3,21): no stat 'Damge' among the StatSprites of Config/ItemDatabaseConfig; did you mean 'Damage'?",
            ],
            MistakesIn(
                (
                    "Config/ItemDatabaseConfig",
                    "asset: KVR_ItemDatabaseConfig\notherCategories: [Gun]\nStatSprites: { Damage: }"
                ),
                ("ItemDataBase/Levels/guns", "assets: KVR_LevelUpData\nSteps:\n  StatLevelDatas: { Damge: { } }"),
                (
                    "ItemDataBase/Items/guns",
                    """
                    assets: GunItem
                    Good: { Stats: { Damage: { StartingValue: 2 } } }
                    Lost: { OtherCategory: Gunn }
                    Odd:
                      Stats:
                        Damge: { StartingValue: 2 }
                    Worn: { Category: Equipment }
                    """
                ),
                ("ItemDataBase/Items/more", "assets: GunItem\nGood: { }\nNot_good: { }")
            )
        );
    }

    [Fact]
    public void Orders_that_nobody_can_fulfil_are_named_at_their_lines()
    {
        Assert.Equal(
            [
                "quests/days.yaml(4,78): no item 'Mony'; did you mean 'Money'?",
                "quests/days.yaml(6,18): nobody counts the deed 'KillEnemy'; did you mean 'KillEnemies'?",
                "quests/days.yaml(7,18): nobody counts the deed 'CollectCoins'",
            ],
            MistakesIn(
                ("ItemDataBase/Items/all", "assets: KVR_Item\nMoney: { }"),
                ("quests/deeds", "assets: DeedList\nGame: { Deeds: [KillEnemies] }\nExamples: { Deeds: [CollectCoins] }"),
                (
                    "quests/days",
                    """
                    asset: KVR_DailyQuestData
                    _typeDailyQuests:
                      - QuestDatas:
                          - { QuestName: KillEnemies, TaskNumber: 1, RewardDatas: [{ RewardName: Mony, RewardNumber: 1 }] }
                    RandomNewQuestData:
                      - { QuestName: KillEnemy, TaskNumber: 1 }
                      - { QuestName: CollectCoins, TaskNumber: 1 }
                    """
                )
            )
        );
    }

    /// <summary>What a check says of content that consists of these files.</summary>
    static List<string> MistakesIn(params (string Key, string Text)[] files)
    {
        var folder = Directory.CreateTempSubdirectory("duskline-content-").FullName;
        foreach (var (key, text) in files)
        {
            var file = Path.Combine(folder, key + ".yaml");
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(file, text);
        }
        ContentFolder.Path = folder;
        try
        {
            using var game = new TestHost();
            return [.. Assets.Check().Select(mistake => mistake.ToString())];
        }
        finally
        {
            ContentFolder.Path = null;
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>One copy for one frame.</summary>
    static IEnumerable<string> Wake(TestHost game, Template template)
    {
        int before = game.Log.Lines.Count;
        var made = template.Instantiate();
        game.Frames(1);
        var animators = new List<Animator>();
        made.GetAllInChildren(animators, inactive: true);
        foreach (var animator in animators)
        foreach (var fault in animator.Faults())
            yield return $"{template.Key}: {fault}";
        World.Destroy(made);
        game.Frames(1);
        foreach (var error in Errors(game, before))
            yield return $"{template.Key}: {error}";
    }

    static IEnumerable<string> Play(TestHost game, Scene scene)
    {
        int before = game.Log.Lines.Count;
        game.Load(scene.Key);
        game.Frames(2);
        return Errors(game, before).Select(error => $"{scene.Key}: {error}");
    }

    static IEnumerable<string> Errors(TestHost game, int after) =>
        game.Log.Lines.Skip(after).Where(line => line.Level == LogLevel.Error).Select(line => line.Text);
}
