using System.Runtime.ExceptionServices;

namespace Duskline.Framework;

/// <summary>What the store answers: prices, purchases and refusals.</summary>
public sealed partial class KVR_IAP
{
    const float SecondsBetweenChecks = 60;

    /// <summary>The purchase that everybody is being told of right now.</summary>
    static Payment? payment;

    sealed class Payment(string productId, string order)
    {
        public readonly string ProductId = productId,
            Order = order;
        public bool IsTaken,
            IsDelivered;
    }

    /// <summary>No money is taken: nobody may take it for a sale.</summary>
    internal static bool IsPractice => Config is { isPractice: true };

    /// <summary>Purchases of this install.</summary>
    public int _auditIAPCount { get; private set; }

    public int GetIAPCount() => _auditIAPCount;

    /// <summary>
    /// Whoever has goods for a purchase hands them out through this: a listener of <see
    /// cref="onProductPurchasedEvent"/>, inside that call. Only the first one's goods are given, and false
    /// tells the others to change no more than their looks. At any other time the goods are always given.
    /// </summary>
    public static bool Deliver(string productId, Action give)
    {
        if (payment is not { } paid || paid.ProductId != productId)
        {
            give();
            return true;
        }
        if (paid.IsTaken)
            return false;
        paid.IsTaken = true;
        give();
        Deliveries.Add(paid.Order);
        return paid.IsDelivered = true;
    }

    void PurchaseSuccess(
        string productID,
        string isoCurrencyCode,
        float localizedPrice,
        string receipt,
        string transactionId,
        string signature
    )
    {
        var order = Deliveries.NumberOf(transactionId, receipt);
        try
        {
            HandOut(productID, order);
        }
        catch
        {
            // The order stays open, but he may go on.
            if (isWaitingForAnswer && !Deliveries.Contains(order))
                Tell(StillWaitingLocalizationInfo);
            HideProcessing();
            throw;
        }
        // The goods are his by now: services that fail must not keep the purchase open.
        if (Config is { sendAnalytics: true } && KVR_Analytics.Instance.OrNull() is { } hub)
            Contain(() =>
                hub.SendIAPEvent(
                    isoCurrencyCode,
                    productID,
                    localizedPrice,
                    receipt,
                    transactionId,
                    signature
                )
            );
        if (!IsPractice)
            PlayerPrefsKVR.SetInt(IAP_COUNT_KEY, ++_auditIAPCount);
        Contain(CheckIAPEvents);
        if (informUserIfPurchaseSuccess)
            Tell(IsPractice ? PracticeLocalizationInfo : PurchaseSuccessLocalizationInfo);
        HideProcessing();
    }

    /// <summary>
    /// The goods, whatever else the listeners change, and the mark that they were given reach the disk in one
    /// piece: a game that is killed in between would pay twice, or never. All of the goods, or nothing of all that.
    /// </summary>
    void HandOut(string productID, string order)
    {
        var product = StoreCatalog.Find(productID);
        var goods = product?.goods ?? [];
        foreach (var one in goods)
            if (!one.CanBeGiven)
                throw new InvalidOperationException($"{productID} brings '{one.ItemName}', which can't be given now");
        ExceptionDispatchInfo? failure = null;
        PlayerPrefsKVR.Together(() =>
        {
            var paid = payment = new(productID, order);
            try
            {
                onProductPurchasedEvent?.Invoke(productID);
                // Also of a pack that went with an update, between the payment and its answer: confirmed, it would
                // be paid for nothing. An order without a name can never be handed out.
                if (!paid.IsTaken && goods.Count == 0 && productID != StoreIAPProvider.Unknown)
                    throw new InvalidOperationException($"Nobody has handed out {productID}");
                Deliver(productID, () => Currency.Give(goods));
            }
            catch (Exception e)
            {
                failure = ExceptionDispatchInfo.Capture(e);
                if (goods.Count > 0)
                    Deliver(productID, () => Currency.Give(goods));
                // Else all is taken back, and the next report of the order begins anew.
                if (!paid.IsDelivered)
                    throw;
            }
            finally
            {
                payment = null;
            }
            if (paid.IsDelivered && product is StoreCatalog.Offer offer)
                KVR_IAPScenarioManager.End(offer.name);
        });
        failure?.Throw();
    }

    void PurchaseFailed(string productID, string reason)
    {
        onProductPurchaseFailedEvent.Raise(productID, reason);
        if (informUserIfPurchaseFail)
            Tell(PurchaseFailLocalizationInfo);
        HideProcessing();
    }

    void ProductFetched(string productID, string localizedPriceString) =>
        onProductFetchedEvent.Raise(productID, localizedPriceString);

    void Tell(LocalizationInfo words) => Here.Screens?.SpawnDefaultTextbox(words, informationDisplayTime);

    internal static void Contain(Action report)
    {
        try
        {
            report();
        }
        catch (Exception e)
        {
            Config?.DebugLogException(e);
        }
    }

    void OnGlobalLevelChanged(int level) => CheckIAPEvents();

    /// <summary>Milestones, each reported once in the life of an install.</summary>
    public void CheckIAPEvents()
    {
        if (KVR_Analytics.Instance.OrNull() is not { Config.trackGenericEvents: true } hub)
            return;
        float playtime = hub.Playtime();
        if (_auditIAPCount >= 3 && Here.Hub is { globalLevelIndex: >= 20 })
            hub.SendUniqueEvent(KVR_Analytics.EVT_L20_IAP_GT2);
        if (_auditIAPCount >= 2 && playtime >= 1800)
            hub.SendUniqueEvent(KVR_Analytics.EVT_IAP_GT1_PT_30M);
        if (_auditIAPCount >= 4 && playtime >= 3600)
            hub.SendUniqueEvent(KVR_Analytics.EVT_IAP_GT3_PT_60M);
    }
}
