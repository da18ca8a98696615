namespace Duskline.Framework;

/// <summary>
/// One service that takes events. Its constructor registers it with the hub; what it doesn't support it
/// ignores, and needn't even name. A failure thrown out of a sending operation reaches whoever reported the
/// event.
/// </summary>
public interface IAnalyticsProvider
{
    void RegisterToService(KVR_Analytics analytics);

    /// <summary>Ends when events can be sent; the start-up waits for it.</summary>
    Task InitializeAsync();

    void SendCustom(string eventName, IReadOnlyDictionary<string, object?>? parameters);

    void SendLevelStart(string levelName, IReadOnlyDictionary<string, object?>? parameters) { }

    void SendLevelFailed(string levelName, IReadOnlyDictionary<string, object?>? parameters) { }

    void SendLevelCompleted(string levelName, int score, IReadOnlyDictionary<string, object?>? parameters) { }

    void SendResourceGainedEvent(
        string currency,
        float amount,
        string itemType,
        string itemId,
        IReadOnlyDictionary<string, object?>? parameters
    ) { }

    void SendResourceSpentEvent(
        string currency,
        float amount,
        string itemType,
        string itemId,
        IReadOnlyDictionary<string, object?>? parameters
    ) { }

    void SendAdEvent(
        AdAction adAction,
        AdType adType,
        string adSdkName,
        string adPlacement,
        AdError noAdReason,
        IReadOnlyDictionary<string, object?>? customFields
    ) { }

    void SendAdEvent(
        AdAction adAction,
        AdType adType,
        string adSdkName,
        string adPlacement,
        IReadOnlyDictionary<string, object?>? customFields
    ) { }

    /// <param name="price">In units of the currency, which is an ISO code.</param>
    void SendIAPEvent(
        string currency,
        string itemId,
        float price,
        IReadOnlyDictionary<string, object?>? extraParameters
    );

    void SendIAPEvent(
        string currency,
        string itemId,
        float price,
        string receipt,
        string transactionId,
        string signature,
        IReadOnlyDictionary<string, object?>? extraParameters
    );

    void SendAdImpression(
        double revenue,
        string networkName,
        string adUnitId,
        string adFormat,
        string sdkName,
        IReadOnlyDictionary<string, object?>? extraParameters
    );

    /// <summary>Called once, when the hub goes.</summary>
    void Dispose();
}
