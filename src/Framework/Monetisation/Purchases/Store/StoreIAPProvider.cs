using System.Globalization;

namespace Duskline.Framework;

/// <summary>
/// Stands between the purchase manager and a store: connects, learns the prices of the catalogue, and keeps
/// what is asked too early.
/// </summary>
public sealed partial class StoreIAPProvider : IIApProvider
{
    // Waits 2, 4, 8 ... seconds between attempts to connect, at last 64.
    const int MostDoublings = 6;

    /// <summary>Seconds that a buyer waits for a store that can't be reached.</summary>
    const float LongestConnection = 30;

    /// <summary>The store; to be set by a hook before the first scene.</summary>
    public static IStore? Store { get; set; }

    static bool isInitialized;

    /// <summary>Hears what the store reports. A second one would confirm purchases that nobody takes.</summary>
    static StoreIAPProvider? listening;
    readonly List<Action> onInitializedAction = [];
    readonly Dictionary<string, StoreProduct> productById = [];
    IStore? source;
    bool isConnecting;

    public event Action<string, string>? onProductFetchedEvent;
    public event ProductPurchased? onProductPurchasedEvent;
    public event Action<string, string>? onProductPurchaseFailedEvent;

    [OnReset]
    static void Forget()
    {
        listening?.LetGo();
        (Store, isInitialized) = (null, false);
    }

    [LoadHook(When.AfterFirstScene)]
    static void Inject()
    {
        if (!isInitialized && Config is { provider: KVR_IAPConfig.Providers.Store })
            KVR_IAP.RegisterProvider<StoreIAPProvider>();
    }

    static KVR_IAPConfig? Config => KVR_IAPConfig.Instance;

    public void Initialize(Action? onInitialized)
    {
        if (isInitialized)
        {
            onInitialized.Raise();
            return;
        }
        if (onInitialized is not null)
            onInitializedAction.Add(onInitialized);
        if (isConnecting)
            return;
        isConnecting = true;
        if (Store is { } store)
            _ = Connect(store);
        else
            Config?.DebugLogError(
                "Nobody has brought a store: set StoreIAPProvider.Store before the first scene."
            );
    }

    void Listen(IStore store)
    {
        listening?.LetGo();
        listening = this;
        source = store;
        store.Disconnected += OnDisconnected;
        store.ProductsFetched += OnProductsFetched;
        store.ProductFetchFailed += OnProductFetchFailed;
        store.PurchasePending += OnPurchasePending;
        store.PurchaseFailed += OnPurchaseFailed;
    }

    void LetGo()
    {
        listening = null;
        try
        {
            source!.Disconnected -= OnDisconnected;
            source.ProductsFetched -= OnProductsFetched;
            source.ProductFetchFailed -= OnProductFetchFailed;
            source.PurchasePending -= OnPurchasePending;
            source.PurchaseFailed -= OnPurchaseFailed;
        }
        catch (Exception e)
        {
            Config?.DebugLogWarning($"Error during store cleanup: {e.Message}");
        }
    }

    /// <summary>Tries again and again, ever more rarely, as long as anybody listens.</summary>
    async Task Connect(IStore store)
    {
        Listen(store);
        for (int failures = 1; listening == this; failures++)
        {
            try
            {
                await store.Connect();
                if (listening == this)
                    AskForPrices(store);
                return;
            }
            catch (Exception e)
            {
                Config?.DebugLogError($"The store cannot be reached: {e.Message}");
            }
            await Task.Delay(TimeSpan.FromSeconds(1 << Math.Min(failures, MostDoublings)), World.Clock);
        }
    }

    void AskForPrices(IStore store)
    {
        if (
            StoreCatalog.Instance?.Products.Where(static product => product.id != "").ToList() is
            { Count: > 0 } products
        )
            store.FetchProducts(products);
        else
        {
            Config?.DebugLogError("The catalogue is empty: services/products.yaml names nothing to sell.");
            CompleteInitialization();
        }
    }

    static void OnDisconnected(string message) => Config?.DebugLogError($"The store is gone: {message}");

    void OnProductsFetched(IReadOnlyList<StoreProduct> products)
    {
        productById.Clear();
        KVR_IAP.Priced.Clear();
        foreach (var product in products)
        {
            Know(product);
            if (product.IsoCurrencyCode is null)
                continue;
            onProductFetchedEvent.Raise(product.Id, PriceText(product));
            Config?.DebugLog(
                $"Fetched: {product.Id}, price: {PriceText(product)}, available: {product.IsAvailable}"
            );
        }
        CompleteInitialization();
    }

    /// <summary>Not left to the manager: it doesn't listen yet to a store that answers at once.</summary>
    void Know(StoreProduct product)
    {
        productById[product.Id] = product;
        if (product.IsoCurrencyCode is not null)
            KVR_IAP.Priced.Add(product.Id);
    }

    void OnProductFetchFailed(string reason)
    {
        Config?.DebugLogError($"The store names no prices: {reason}");
        CompleteInitialization();
    }

    void CompleteInitialization()
    {
        if (isInitialized)
            return;
        (isConnecting, isInitialized) = (false, true);
        Action[] waiting = [.. onInitializedAction];
        onInitializedAction.Clear();
        foreach (var action in waiting)
            action.Raise();
    }

    static string PriceText(StoreProduct product) =>
        product.IsoCurrencyCode is { } currency
            ? string.Create(CultureInfo.CurrentCulture, $"{currency} {product.LocalizedPrice:0.00}")
            : "N/A";

    public void FetchProduct(string productId)
    {
        if (!isInitialized)
        {
            Config?.DebugLogWarning($"The price of {productId} waits for the store.");
            onInitializedAction.Add(() => FetchProduct(productId));
        }
        else if (Find(productId) is not { } product)
            Config?.DebugLogError($"FetchProduct: Product '{productId}' not found.");
        else
        {
            onProductFetchedEvent.Raise(productId, PriceText(product));
            Config?.DebugLog(
                $"FetchProduct {productId}, available: {product.IsAvailable}, price: {PriceText(product)}"
            );
            if (
                product is
                { HasReceipt: false, IsAvailable: false, IsoCurrencyCode: not null, LocalizedPrice: 0 }
            )
                Config?.DebugLogError(
                    $"Product {productId} not available & no receipt. Check store setup (type/ids)."
                );
        }
    }

    public void IsProductAvailable(string productId, Action<bool> response)
    {
        if (!isInitialized)
            onInitializedAction.Add(() => IsProductAvailable(productId, response));
        else if (Find(productId) is { } product)
        {
            Config?.DebugLog(
                $"IsProductAvailable {productId} → {product.IsAvailable}, hasReceipt: {product.HasReceipt}"
            );
            response(product.IsAvailable);
        }
        else
        {
            Config?.DebugLogError($"IsProductAvailable: '{productId}' not found.");
            response(false);
        }
    }

    /// <summary>Also among those that the store has learnt of since.</summary>
    StoreProduct? Find(string productId)
    {
        if (productById.TryGetValue(productId, out var known))
            return known;
        try
        {
            var found = Store?.GetProducts().FirstOrDefault(product => product.Id == productId);
            if (found is not null)
                Know(found);
            return found;
        }
        catch (Exception e)
        {
            Config?.DebugLogException(e);
            return null;
        }
    }
}
