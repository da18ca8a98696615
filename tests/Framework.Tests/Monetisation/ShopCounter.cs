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

    /// <summary>It forgets what the game confirms, as when the game is killed before.</summary>
    public bool IsDeaf;

    public event Action<string>? Disconnected;
    public event Action<IReadOnlyList<StoreProduct>>? ProductsFetched;
    public event Action<string>? ProductFetchFailed;
    public event Action<PendingOrder>? PurchasePending;
    public event Action<FailedOrder>? PurchaseFailed;

    /// <summary>A new game knows nothing of the old one's listeners.</summary>
    public void Forget() =>
        (Disconnected, ProductsFetched, ProductFetchFailed, PurchasePending, PurchaseFailed) = (
            null,
            null,
            null,
            null,
            null
        );

    public Task Connect() => IsAway ? throw new IOException("no line") : Task.CompletedTask;

    public void FetchProducts(IReadOnlyList<StoreCatalog.Product> products)
    {
        ProductsFetched!(Products);
        foreach (var order in Open.ToArray())
            PurchasePending!(order);
    }

    public IReadOnlyList<StoreProduct> GetProducts() => Products;

    public void Purchase(string productId) => Asked.Add($"buy {productId}");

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
        Store.Forget();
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
