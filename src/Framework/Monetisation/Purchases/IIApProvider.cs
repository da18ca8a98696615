namespace Duskline.Framework;

/// <summary>Somebody has paid.</summary>
/// <param name="productId">What for.</param>
/// <param name="isoCurrencyCode">Blank when the store doesn't say.</param>
/// <param name="localizedPrice">In units of that currency.</param>
/// <param name="receipt">The store's own proof.</param>
/// <param name="transactionId">The same however often the store reports it.</param>
/// <param name="signature">Of the receipt, where the store signs it.</param>
public delegate void ProductPurchased(
    string productId,
    string isoCurrencyCode,
    float localizedPrice,
    string receipt,
    string transactionId,
    string signature
);

/// <summary>
/// Brings one store into the game. Reports on the main thread. What is asked of it before it is ready must
/// not be lost.
/// </summary>
public interface IIApProvider
{
    /// <param name="onInitialized">Called once it is ready, perhaps inside this call.</param>
    void Initialize(Action? onInitialized);

    /// <summary>Asks for a price. A product that the store doesn't know gets no answer.</summary>
    void FetchProduct(string productId);

    void Purchase(string productId);

    /// <param name="productId">What somebody may want to buy.</param>
    /// <param name="response">With true when he can.</param>
    void IsProductAvailable(string productId, Action<bool> response);

    /// <summary>The product and its price: "EUR 4.99".</summary>
    event Action<string, string>? onProductFetchedEvent;

    /// <summary>
    /// Raised without a guard: an error in handing out the goods must reach the adapter, which then leaves
    /// the purchase open.
    /// </summary>
    event ProductPurchased? onProductPurchasedEvent;

    /// <summary>The product and a word for the reason.</summary>
    event Action<string, string>? onProductPurchaseFailedEvent;

    /// <summary>A purchase of it was asked for, and nobody knows yet how that ended.</summary>
    bool IsWaitingFor(string productId) => false;
}
