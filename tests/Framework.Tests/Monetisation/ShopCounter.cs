using Duskline.Tests.UI;

namespace Duskline.Framework.Tests;

/// <summary>A store that does what the test says, and reports open orders at every start.</summary>
sealed class ScriptedStore : IStore
{
    public readonly List<string> Asked = [];
    public readonly List<PendingOrder> Open = [];
    public List<StoreProduct> Products =
    [
        new("money_1", "EUR", 4.9m),
        new("road_pack", "EUR", 2),
        new("bare", null, 0),
    ];

    /// <summary>Throws in place of connecting.</summary>
    public bool IsAway;

    /// <summary>What happens inside the very call that opens its checkout.</summary>
    public Action<string>? Buying;

    /// <summary>It forgets what the game confirms, as when the game is killed before.</summary>
    public bool IsDeaf;

#pragma warning disable CS0067 // the game listens to all of them
    public event Action<string>? Disconnected;
    public event Action<IReadOnlyList<StoreProduct>>? ProductsFetched;
    public event Action<string>? ProductFetchFailed;
#pragma warning restore CS0067
    public event Action<PendingOrder>? PurchasePending;
    public event Action<FailedOrder>? PurchaseFailed;

    public Task Connect() => IsAway ? throw new IOException("no line") : Task.CompletedTask;

    public void FetchProducts(IReadOnlyList<StoreCatalog.Product> products)
    {
        ProductsFetched!(Products);
        Remind();
    }

    /// <summary>Reports once more what the game hasn't confirmed.</summary>
    public void Remind()
    {
        foreach (var order in Open.ToArray())
            PurchasePending!(order);
    }

    public IReadOnlyList<StoreProduct> GetProducts() => Products;

    public void Purchase(string productId)
    {
        Asked.Add($"buy {productId}");
        Buying?.Invoke(productId);
    }

    public void Pay(string? product = "money_1", string? transaction = "t1", string? receipt = null)
    {
        Open.Add(new(product is null ? [] : [product], receipt, transaction));
        PurchasePending!(Open[^1]);
    }

    public void Refuse(string? product, string reason) =>
        PurchaseFailed!(new(product is null ? [] : [product], reason));

    public void ConfirmPurchase(PendingOrder order)
    {
        Asked.Add($"confirm {order.TransactionId}");
        if (!IsDeaf)
            Open.Remove(order);
    }
}

/// <summary>A game with an interface, a backpack and a store.</summary>
sealed class ShopCounter : IDisposable
{
    readonly GameScreen screen = new();

    public ShopCounter(Action<ScriptedStore>? store = null)
    {
        store?.Invoke(Store);
        Begin();
    }

    public ScriptedStore Store { get; } = new();
    public TestHost Game => screen.Game;
    public KVR_IAP Purchases { get; private set; } = null!;

    /// <summary>What the manager told, one text each.</summary>
    public List<string> Told { get; } = [];

    public static int Money => KVR_InventoryInstance.Instance!.Inventory()!.GetQuantity("Money");

    void Begin()
    {
        var config = KVR_IAPConfig.Instance!;
        (config.iapEnabled, config.provider) = (true, KVR_IAPConfig.Providers.Store);
        StoreIAPProvider.Store = Store;
        KVR_IAP.RegisterProvider<StoreIAPProvider>();
        Assets.Load<Template>("services/items")!.Instantiate();
        Finish(World.Find<KVR_InventoryInstance>()!.InitializeAsync(default));
        BeginSelling();
    }

    /// <summary>As a scene does it, also a second one.</summary>
    public void BeginSelling()
    {
        Purchases = World.New("Purchases").Add<KVR_IAP>();
        Purchases.processingUI = new("ui/shop/processing");
        Purchases.onProductPurchasedEvent += product => Told.Add($"sold {product}");
        Purchases.onProductFetchedEvent += (product, price) => Told.Add($"{product} costs {price}");
        Purchases.onProductPurchaseFailedEvent += (product, why) => Told.Add($"{product} not sold: {why}");
        Finish(Purchases.InitializeAsync(default));
        KVR_GameSettings.Instance!.IsAllPackagesInitialized = true;
        Game.Frames(2);
    }

    void Finish(Task step)
    {
        Game.Until(() => step.IsCompleted, 5);
        Assert.True(step.IsCompletedSuccessfully);
    }

    public void Restart()
    {
        screen.Restart();
        Told.Clear();
        Begin();
    }

    public void Dispose() => screen.Dispose();
}
