/*
 * Translates the hub's calls into events for the service at the configured address. The
 * constructor registers the provider with the hub, and InitializeAsync opens the service
 * afterwards; what is sent before that is dropped, not kept. Levels, resources and custom events
 * go through the methods for the service's own kinds, while purchases and ad impressions are
 * checked here first. All of them end in Send, the one place that touches the service.
 */
using System.Globalization;
using System.Text.Json.Nodes;
using Parameters = System.Collections.Generic.IReadOnlyDictionary<string, object?>;

namespace Duskline.Framework;

/// <summary>Takes every kind of event, for the event service named in the settings.</summary>
public sealed partial class PrimaryAnalyticsProvider : IAnalyticsProvider
{
    const string Who = nameof(PrimaryAnalyticsProvider);
    /// <summary>
    /// The number that SendDesignEvent may append doesn't count: a name can hold the event name,
    /// five values and that number.
    /// </summary>
    const int MostValuesInName = 5;

    readonly KVR_AnalyticsConfig Config;
    /// <summary>
    /// Null until InitializeAsync has run; Send allows for that.
    /// </summary>
    EventService? service;

    public PrimaryAnalyticsProvider(KVR_Analytics analytics, KVR_AnalyticsConfig config)
    {
        Config = config;
        // Must come after Config is set, since the hub holds this object from here on, before the
        // constructor has returned.
        RegisterToService(analytics);
    }

    public void RegisterToService(KVR_Analytics analytics) => analytics.RegisterProvider(this);

    public Task InitializeAsync()
    {
        service = EventService.Begin(Config.eventsAddress);
        Config.DebugLog($"{Who} is ready.");
        return Task.CompletedTask;
    }

    public void Dispose() { }

    /// <summary>
    /// The values of the parameters become part of the event's name, see NameWithValues; their keys
    /// are lost.
    /// </summary>
    public void SendCustom(string eventName, Parameters? parameters) =>
        SendDesignEvent(eventName, null, parameters);

    public void SendLevelStart(string levelName, Parameters? parameters) =>
        SendProgressionEvent(ProgressionStatus.Start, levelName, customFields: parameters);

    public void SendLevelFailed(string levelName, Parameters? parameters) =>
        SendProgressionEvent(ProgressionStatus.Fail, levelName, customFields: parameters);

    public void SendLevelCompleted(string levelName, int score, Parameters? parameters) =>
        SendProgressionEvent(ProgressionStatus.Complete, levelName, score: score);

    public void SendResourceGainedEvent(
        string currency,
        float amount,
        string itemType,
        string itemId,
        Parameters? parameters
    ) => SendResourceEvent(ResourceFlowType.Source, currency, amount, itemType, itemId);

    public void SendResourceSpentEvent(
        string currency,
        float amount,
        string itemType,
        string itemId,
        Parameters? parameters
    ) => SendResourceEvent(ResourceFlowType.Sink, currency, amount, itemType, itemId);

    /// <summary>Refused: without a receipt anybody could make up earnings.</summary>
    public void SendIAPEvent(string currency, string itemId, float price, Parameters? extraParameters) =>
        Config.DebugLogError(
            $"{Who}: Android IAP event called without receipt validation. Event DROPPED to prevent fake revenue "
                + "tracking. Use the overload with receipt and signature parameters."
        );

    public void SendIAPEvent(
        string currency,
        string itemId,
        float price,
        string receipt,
        string transactionId,
        string signature,
        Parameters? extraParameters
    )
    {
        // Both must be present, or the sale is logged as an error and not sent. This tests only
        // for empty texts; the contents travel with the sale.
        if (string.IsNullOrEmpty(receipt) || string.IsNullOrEmpty(signature))
        {
            Config.DebugLogError(
                $"{Who}: Android IAP event called with empty receipt or signature. "
                    + "Event DROPPED to prevent fake revenue tracking."
            );
            return;
        }
        // A failure ends in the log, so the caller's purchase handling goes on. That includes a
        // price too large for the amount: 30,000,000 times 100 exceeds an int, and the conversion
        // from decimal throws.
        try
        {
            // Read but not removed: an "itemType" entry also goes out among the custom fields.
            var itemType = Entry(extraParameters, "itemType", "noItemType");
            // In decimals: as a float, 4.99 would come out as 498.
            int amount = (int)((decimal)price * 100);
            // Both proofs are added to the object before Send, as nothing can be added to the
            // event once it is handed over here.
            var sale = Business(currency, amount, itemType, itemId, "google_play");
            (sale["receipt"], sale["signature"]) = (receipt, signature);
            Send(sale, extraParameters);
        }
        catch (Exception e)
        {
            Config.DebugLogError($"{Who}: Failed to send Android IAP event: {e.Message}");
            Config.DebugLogException(e);
        }
    }

    public void SendAdImpression(
        double revenue,
        string networkName,
        string adUnitId,
        string adFormat,
        string sdkName,
        Parameters? extraParameters
    )
    {
        // The name needs only to contain the provider's class name, in any case. Impressions from
        // other sources are logged and left out.
        if (!sdkName.Contains(nameof(MediationAdsProvider), StringComparison.OrdinalIgnoreCase))
        {
            Config.DebugLogWarning($"{Who}: the impressions of {sdkName} are not counted.");
            return;
        }
        // Only three entries are picked from the extra parameters, and each is an empty text when
        // missing. The rest aren't sent.
        Send(
            new()
            {
                ["kind"] = "impression",
                ["country"] = Entry(extraParameters, "countryCode"),
                ["network_name"] = networkName,
                ["adunit_id"] = adUnitId,
                ["adunit_format"] = adFormat,
                ["placement"] = Entry(extraParameters, "placement"),
                ["creative_id"] = Entry(extraParameters, "creativeId"),
                ["revenue"] = (float)revenue,
            }
        );
    }

    /// <summary>
    /// A missing map, a missing entry and a null value all give the fallback. An entry that is
    /// present but empty is returned as it is.
    /// </summary>
    static string Entry(Parameters? map, string name, string otherwise = "") =>
        map is not null && map.TryGetValue(name, out var value) && value is not null
            ? TextOf(value)
            : otherwise;

    static string TextOf(object value) => NumberText.Of(value) ?? "";

    /// <summary>The name, then up to five values: "Quest:1:x".</summary>
    static string NameWithValues(string eventName, Parameters? parameters)
    {
        // Nulls are removed before counting, so they use up no place: null, 1, 2, 3, 4, 5 still
        // gives all five numbers. The order is that in which the map lists its values.
        var values = (parameters?.Values ?? []).Where(value => value is not null).Take(MostValuesInName);
        var joined = string.Join(':', values.Select(value => TextOf(value!)));
        return joined == "" ? eventName : eventName + ":" + joined;
    }

    void Send(JsonObject occurrence, Parameters? customFields = null)
    {
        // No fields and an empty map are treated alike: the event gets no "custom_fields" entry.
        if (customFields is { Count: > 0 })
        {
            // Numbers of the four listed types become doubles, so a long beyond 2^53 can lose its
            // last digits. Flags and nulls stay as they are; anything else, a decimal included,
            // becomes text.
            var fields = new JsonObject();
            foreach (var (name, value) in customFields)
                fields[name] = value switch
                {
                    null => null,
                    bool flag => flag,
                    int or long or float or double => Convert.ToDouble(value, CultureInfo.InvariantCulture),
                    _ => TextOf(value),
                };
            occurrence["custom_fields"] = fields;
        }
        service.OrNull()?.Add(occurrence);
    }
}
