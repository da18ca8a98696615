using Parameters = System.Collections.Generic.IReadOnlyDictionary<string, object?>;

namespace Duskline.Framework;

/// <summary>One operation for each kind of event.</summary>
public sealed partial class KVR_Analytics
{
    const string SentOnceKey = "KVR_Analytics_GenEvt_";

    /// <summary>A service that throws ends the round, and the caller hears of it.</summary>
    void SendToAllProviders(Action<IAnalyticsProvider> send)
    {
        foreach (var provider in Providers)
            send(provider);
    }

    public void SendCustomEvent(string eventName, Parameters? parameters = null) =>
        SendToAllProviders(to => to.SendCustom(eventName, parameters));

    /// <summary>
    /// Sends this event once in the life of an install, also when no service is there to take it.
    /// </summary>
    public void SendUniqueEvent(string eventName)
    {
        var key = SentOnceKey + eventName;
        if (PlayerPrefsKVR.HasKey(key))
            return;
        SendCustomEvent(eventName, null);
        PlayerPrefsKVR.SetInt(key, 1);
        Config?.DebugLog($"[GenericEvent] Sent unique event: {eventName}");
    }

    public void SendLevelStarted(string levelName, Parameters? parameters = null) =>
        SendToAllProviders(to => to.SendLevelStart(levelName, parameters));

    public void SendLevelFailed(string levelName, Parameters? parameters = null) =>
        SendToAllProviders(to => to.SendLevelFailed(levelName, parameters));

    public void SendLevelCompleted(string levelName, int score, Parameters? parameters = null) =>
        SendToAllProviders(to => to.SendLevelCompleted(levelName, score, parameters));

    public void SendResourceGainedEvent(string currency, float amount, string itemType, string itemId) =>
        SendToAllProviders(to => to.SendResourceGainedEvent(currency, amount, itemType, itemId, null));

    public void SendResourceSpentEvent(string currency, float amount, string itemType, string itemId) =>
        SendToAllProviders(to => to.SendResourceSpentEvent(currency, amount, itemType, itemId, null));

    public void SendIAPEvent(
        string currency,
        string itemId,
        float price,
        Parameters? extraParameters = null
    ) => SendSale(to => to.SendIAPEvent(currency, itemId, price, extraParameters));

    /// <summary>The social network learns of purchases only where the settings say so.</summary>
    void SendSale(Action<IAnalyticsProvider> send) =>
        SendToAllProviders(to =>
        {
            if (to is not SocialAnalyticsProvider || Config is { sendSocialIAP: true })
                send(to);
        });

    public void SendIAPEvent(
        string currency,
        string itemId,
        float price,
        string receipt,
        string transactionId,
        string signature,
        Parameters? extraParameters = null
    ) =>
        SendSale(to =>
            to.SendIAPEvent(currency, itemId, price, receipt, transactionId, signature, extraParameters)
        );

    /// <summary>A purchase with the store's own receipt, for services that can read it.</summary>
    public void SendIAPEventFromStoreReceipt(
        string currency,
        string itemId,
        float price,
        string storeReceipt,
        Parameters? extraParameters = null
    )
    {
        if (Provider<AttributionAnalyticsProvider>() is { } reader)
            reader.SendIAPEventFromStoreReceipt(currency, itemId, price, storeReceipt, extraParameters);
        else
            SendIAPEvent(currency, itemId, price, extraParameters);
    }
}
