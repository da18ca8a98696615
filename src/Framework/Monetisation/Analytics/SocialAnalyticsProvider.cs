/*
 * Passes a narrow choice of events to the social network's service: a launch, custom events listed
 * as milestones, purchases and ad impressions. The constructor registers with the hub;
 * InitializeAsync then opens the service, asking it to require the player's Yes, and reports the
 * launch. Before that there is no service, and events are dropped. All later events take their
 * shape in Send, which uses ToJson for their parameters.
 */
using System.Text.Json.Nodes;
using Parameters = System.Collections.Generic.IReadOnlyDictionary<string, object?>;

namespace Duskline.Framework;

/// <summary>
/// Tells a social network of milestones, purchases and what adverts earned: nothing else, and nothing at all
/// without the player's Yes.
/// </summary>
public sealed class SocialAnalyticsProvider : IAnalyticsProvider
{
    const string Who = nameof(SocialAnalyticsProvider);

    readonly KVR_AnalyticsConfig Config;
    EventService? service;

    public SocialAnalyticsProvider(KVR_Analytics analytics, KVR_AnalyticsConfig config)
    {
        Config = config;
        RegisterToService(analytics);
    }

    public void RegisterToService(KVR_Analytics analytics) => analytics.RegisterProvider(this);

    public Task InitializeAsync()
    {
        service = EventService.Begin(Config.socialAddress, "social", needsYes: true);
        // Added as soon as the service exists, so it comes before any other event of this
        // provider.
        service.Add(new() { ["kind"] = "launch" });
        Config.DebugLog($"{Who} is ready.");
        return Task.CompletedTask;
    }

    public void Dispose() { }

    public void SendCustom(string eventName, Parameters? parameters)
    {
        // Other names are dropped without a log entry, so a new event reaches the network only
        // once it is in that set.
        if (!KVR_Analytics.Milestones.Contains(eventName))
            return;
        Send("event", eventName, null, parameters);
        Config.DebugLog($"{Who} :{eventName}");
    }

    /// <summary>
    /// Unlike the primary provider, this one accepts a sale without a receipt. The empty texts only
    /// fill the longer signature and are not sent.
    /// </summary>
    public void SendIAPEvent(string currency, string itemId, float price, Parameters? extraParameters) =>
        SendIAPEvent(currency, itemId, price, "", "", "", extraParameters);

    /// <summary>Receipts stay here.</summary>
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
        // Only currency, price and extra parameters go out. The item's id appears in the log
        // alone, unless the caller put it among the extras.
        Send("purchase", currency, price, extraParameters);
        Config.DebugLog($"{Who} :SendIAPEvent, {currency}, {NumberText.Of(price)}, {itemId}");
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
        var all = new Dictionary<string, object?>
        {
            ["currency"] = "USD",
            ["ad_network"] = networkName,
            ["ad_unit_id"] = adUnitId,
            ["ad_format"] = adFormat,
        };
        // Extras overwrite the entries above, with one exception: a null currency leaves "USD" in
        // place, while "EUR" replaces it. A null for another key does overwrite.
        foreach (var (name, value) in extraParameters ?? new Dictionary<string, object?>())
            if (name != "currency" || value is not null)
                all[name] = value;
        Send("event", "ad_impression", (float)revenue, all);
        Config.DebugLog(
            $"{Who} :SendAdImpression, adFormat: {adFormat}, revenue: {NumberText.Of(revenue)}, network: {networkName}"
        );
    }

    /// <param name="kind">A purchase is named after its currency.</param>
    /// <param name="name">What happened.</param>
    /// <param name="value">What it earned.</param>
    /// <param name="parameters">More about it.</param>
    void Send(string kind, string name, float? value, Parameters? parameters)
    {
        // A purchase of 5 in EUR becomes kind "purchase", currency "EUR", value 5; a milestone has
        // "name" in place of "currency".
        var occurrence = new JsonObject
        {
            ["kind"] = kind,
            [kind == "purchase" ? "currency" : "name"] = name,
        };
        // Null means nothing to report and leaves the entry out; an earning of 0 is written.
        if (value is { } earned)
            occurrence["value"] = earned;
        // An empty map still gives an empty "parameters" object; only null leaves it out.
        if (parameters is not null)
            occurrence["parameters"] = new JsonObject(
                parameters.Select(entry => KeyValuePair.Create(entry.Key, ToJson(entry.Value)))
            );
        service.OrNull()?.Add(occurrence);
    }

    /// <summary>
    /// These four types keep their JSON type. Others go through NumberText, so a long arrives as
    /// text, not as a number.
    /// </summary>
    static JsonNode? ToJson(object? value) =>
        value switch
        {
            int whole => whole,
            float number => number,
            double number => number,
            bool flag => flag,
            _ => NumberText.Of(value),
        };
}
