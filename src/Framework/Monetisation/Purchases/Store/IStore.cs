namespace Duskline.Framework;

/// <summary>
/// A real store, as <see cref="StoreIAPProvider"/> needs it: whoever publishes the game brings one. All
/// reports come on the main thread.
/// </summary>
public interface IStore
{
    /// <summary>With the store's own words.</summary>
    event Action<string>? Disconnected;

    event Action<IReadOnlyList<StoreProduct>>? ProductsFetched;

    /// <summary>With the reason.</summary>
    event Action<string>? ProductFetchFailed;

    /// <summary>
    /// Somebody has paid, now or before the game was closed. Comes again at every start until it is confirmed.
    /// </summary>
    event Action<PendingOrder>? PurchasePending;

    event Action<FailedOrder>? PurchaseFailed;

    Task Connect();

    /// <summary>Answered by <see cref="ProductsFetched"/> or <see cref="ProductFetchFailed"/>.</summary>
    void FetchProducts(IReadOnlyList<StoreCatalog.Product> products);

    IReadOnlyList<StoreProduct> GetProducts();

    void Purchase(string productId);

    /// <summary>The buyer has his goods.</summary>
    void ConfirmPurchase(PendingOrder order);
}

/// <summary>What the store says about a product.</summary>
/// <param name="Id">Its name in the catalogue.</param>
/// <param name="IsoCurrencyCode">Null when the store names no price.</param>
/// <param name="LocalizedPrice">In units of that currency.</param>
/// <param name="IsAvailable">It can be bought now.</param>
/// <param name="HasReceipt">This player has bought it before.</param>
public sealed record StoreProduct(
    string Id,
    string? IsoCurrencyCode,
    decimal LocalizedPrice,
    bool IsAvailable = true,
    bool HasReceipt = false
);

/// <summary>A purchase that the store has been paid for and the game hasn't confirmed.</summary>
/// <param name="ProductIds">Some stores name none.</param>
/// <param name="Receipt">The store's proof, if it gives one.</param>
/// <param name="TransactionId">The same each time the order comes.</param>
public sealed record PendingOrder(IReadOnlyList<string> ProductIds, string? Receipt, string? TransactionId);

/// <summary>A purchase that came to nothing.</summary>
public sealed record FailedOrder(IReadOnlyList<string> ProductIds, string Reason)
{
    /// <summary>The buyer has thought better of it: no fault of anybody.</summary>
    public const string Cancelled = "UserCancelled";
}
