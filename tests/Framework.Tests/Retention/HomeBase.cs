using Duskline.Framework;
using Duskline.Framework.Tests;
using quillmoor.dailyquest.runtime;
using quillmoor.offlinerewards.runtime;
using quillmoor.piggybank.runtime;

namespace Duskline.Tests.Retention;

/// <summary>
/// The orders with a table of their own, field post and piggy bank, an inventory, a network for videos and a store.
/// </summary>
sealed class HomeBase : IDisposable
{
    readonly AdBreak adverts = new();

    /// <summary>Changes the manager, or the settings of the others, before their start.</summary>
    readonly Action<DailyQuestManager>? rules;

    public HomeBase(Action<DailyQuestManager>? rules = null)
    {
        this.rules = rules;
        Begin();
    }

    public TestHost Game => adverts.Game;
    public ScriptedNetwork Network => adverts.Network;
    public List<string> Told => adverts.Heard.Events;
    public DailyQuestManager Orders { get; private set; } = null!;
    public KVR_Inventory Owned => KVR_InventoryInstance.Instance!.DefaultInventory!;
    public int Money => Owned.GetQuantity("Money");

    static KVR_DailyQuestData Table => Assets.Load<KVR_DailyQuestData>("quests/days")!;

    /// <summary>Of the present day.</summary>
    public List<QuestDatas> Today => Table._typeDailyQuests[Orders.QuestDay].QuestDatas;

    /// <summary>What is on the screen, in its order.</summary>
    public List<DailyQuestUiAssigner> Lines => Shown(line => line._Sliders.Count > 0);
    public List<DailyQuestUiAssigner> Prizes => Shown(line => line._Buttons.Count == 1);

    public KVR_OfflineRewardManager Post { get; private set; } = null!;

    public KVR_PiggyBankManager Bank { get; private set; } = null!;

    /// <summary>Sells all that there is.</summary>
    public ScriptedStore Store { get; } =
        new()
        {
            Products =
            [
                .. StoreCatalog.Instance!.Products.Select(product => new StoreProduct(
                    product.id,
                    "XTS",
                    (decimal)product.practicePrice
                )),
            ],
        };

    void Begin()
    {
        Assets.Load<Template>("services/items")!.Instantiate();
        Start(World.Find<KVR_InventoryInstance>()!);
        OpenStore();
        Table._typeDailyQuests = [.. Enumerable.Range(0, 4).Select(Day)];
        Assets.Load<Template>("services/retention")!.Instantiate();
        Orders = World.Find<DailyQuestManager>()!;
        (Orders.UnlockLevel, Orders.TranslateRequest) = (0, false);
        rules?.Invoke(Orders);
        Start(Orders);
        Start(Post = World.Find<KVR_OfflineRewardManager>()!);
        Game.Frames(1); // the handler of purchases wakes before the bank's step, as in the game
        Start(Bank = World.Find<KVR_PiggyBankManager>()!);
        KVR_GameSettings.Instance!.IsAllPackagesInitialized = true; // now it hears of purchases
        Game.Frames(2);
    }

    void OpenStore()
    {
        (KVR_IAPConfig.Instance!.iapEnabled, KVR_IAPConfig.Instance.provider) = (
            true,
            KVR_IAPConfig.Providers.Store
        );
        StoreIAPProvider.Store = Store;
        KVR_IAP.RegisterProvider<StoreIAPProvider>();
        var purchases = World.New("Store").Add<KVR_IAP>();
        purchases.processingUI = new("ui/shop/processing");
        Start(purchases);
    }

    void Start(KVR_MonoInitializableBase step)
    {
        var running = step.InitializeAsync(default);
        Game.Until(() => running.IsCompleted, 5);
        Assert.True(running.IsCompletedSuccessfully);
    }

    static TypeDailyQuest Day(int day) =>
        new() { QuestDatas = [Quest("Run", 2, 10 + day), Quest("Aim", 1, 20 + day)] };

    static QuestDatas Quest(string name, int steps, int money) =>
        new()
        {
            QuestName = name,
            Description = name,
            TaskNumber = steps,
            RewardDatas = [new() { RewardName = "Money", RewardNumber = money }],
        };

    public void Do(string deed, int times = 1, bool saveLater = false) =>
        Assert.True(Orders.IncreaseQuestTask(deed, times, saveLater, out _));

    /// <summary>Opens the window and waits until all of it has come.</summary>
    public void Open()
    {
        Orders.CreateQuestWindow();
        Game.Run(1);
    }

    /// <summary>Closes the game for so long, and opens it again.</summary>
    public void Restart(TimeSpan pause = default, MemoryStore? killed = null)
    {
        adverts.Restart(killed);
        Game.Pass(pause);
        Begin();
    }

    static List<DailyQuestUiAssigner> Shown(Predicate<DailyQuestUiAssigner> test)
    {
        var all = new List<DailyQuestUiAssigner>();
        World.FindAll(all);
        return all.FindAll(test);
    }

    public void Dispose() => adverts.Dispose();
}
