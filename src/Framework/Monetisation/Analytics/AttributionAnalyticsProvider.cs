using System.Globalization;
using System.Text.Json.Nodes;
using Parameters = System.Collections.Generic.IReadOnlyDictionary<string, object?>;

namespace Duskline.Framework;

/// <summary>
/// Tells the service that knows which advert brought a player what came of it. Its events have a name and at
/// most one whole number. Nothing goes there without the player's Yes, and no failure gets out of here.
/// </summary>
public sealed partial class AttributionAnalyticsProvider : IAnalyticsProvider
{
    const string Who = nameof(AttributionAnalyticsProvider);
    const int MAX_EVENT_NAME_LENGTH = 80;

    /// <summary>Where an event's number is looked for first.</summary>
    static readonly string[] valueKeys =
    [
        "amount",
        "price",
        "revenue",
        "score",
        "level_number",
        "count",
        "quantity",
    ];

    readonly KVR_AnalyticsConfig Config;
    EventService? attributionInstance;

    public AttributionAnalyticsProvider(KVR_Analytics analytics, KVR_AnalyticsConfig config)
    {
        Config = config;
        RegisterToService(analytics);
    }

    public void RegisterToService(KVR_Analytics analytics) => analytics.RegisterProvider(this);

    public Task InitializeAsync()
    {
        if (Config.attributionApiKey == "")
            Config.DebugLogError($"{Who}: the app key is missing. Set it in the analytics settings.");
        else
        {
            attributionInstance = EventService.Begin(
                Config.attributionAddress,
                "attribution",
                Config.attributionApiKey,
                needsYes: true
            );
            Config.DebugLog($"{Who} is ready.");
        }
        return Task.CompletedTask;
    }

    public void Dispose() => Config.DebugLog($"{Who} disposed");

    /// <summary>Runs it if there is a service, and keeps its failures.</summary>
    void Try(string what, Action<EventService> send)
    {
        if (attributionInstance.OrNull() is not { } service)
        {
            Config.DebugLogWarning($"{Who} is not initialized: {what} is not sent.");
            return;
        }
        try
        {
            send(service);
        }
        catch (Exception e)
        {
            Config.DebugLogError($"{Who}: {what} is not sent: {e.Message}");
            Config.DebugLogException(e);
        }
    }

    public void SendCustom(string eventName, Parameters? parameters) =>
        Try(eventName, service => SendNamed(service, eventName, parameters));

    void SendNamed(EventService service, string eventName, Parameters? parameters)
    {
        if (string.IsNullOrEmpty(eventName))
        {
            Config.DebugLogError("Event name cannot be null or empty");
            return;
        }
        if (eventName.Length > MAX_EVENT_NAME_LENGTH)
        {
            Config.DebugLogWarning(
                $"Event name '{eventName}' exceeds {MAX_EVENT_NAME_LENGTH} characters. Truncating."
            );
            eventName = eventName[..MAX_EVENT_NAME_LENGTH];
        }
        var occurrence = new JsonObject { ["kind"] = "event", ["name"] = eventName };
        var value = ValueOf(parameters);
        if (value != "")
            occurrence["value"] = value;
        service.Add(occurrence);
        Config.DebugLog($"{Who}: {eventName} {value}");
    }

    static string ValueOf(Parameters? parameters)
    {
        if (parameters is null)
            return "";
        foreach (var key in valueKeys)
            if (parameters.TryGetValue(key, out var known) && known is not null)
                return WholeNumber(known);
        return parameters.Values.Select(WholeNumber).FirstOrDefault(text => text != "", "");
    }

    /// <summary>Blank for what is no number.</summary>
    static string WholeNumber(object? value) =>
        value switch
        {
            null => "",
            int or long => NumberText.Of(value)!,
            float or double => Cut(Convert.ToDouble(value, CultureInfo.InvariantCulture)),
            _ => double.TryParse(
                NumberText.Of(value),
                NumberStyles.Float,
                CultureInfo.InvariantCulture,
                out double number
            )
                ? Cut(number)
                : "",
        };

    static string Cut(double number) => NumberText.Of((int)number);

    /// <summary>An event's own values, then the caller's. A name on both sides is a mistake.</summary>
    void Send(string eventName, Parameters? callers, params ReadOnlySpan<(string Name, object? Value)> own)
    {
        var all = new Dictionary<string, object?>();
        foreach (var (name, value) in own)
            all.Add(name, value);
        Try(eventName, service => SendNamed(service, eventName, Merge(all, callers)));
    }

    static Dictionary<string, object?> Merge(Dictionary<string, object?> own, Parameters? callers)
    {
        foreach (var (name, value) in callers ?? new Dictionary<string, object?>())
            own.Add(name, value);
        return own;
    }

    public void SendLevelStart(string levelName, Parameters? parameters) =>
        Send("level_start", parameters, ("level_name", levelName));

    public void SendLevelFailed(string levelName, Parameters? parameters) =>
        Send("level_fail", parameters, ("level_name", levelName));

    public void SendLevelCompleted(string levelName, int score, Parameters? parameters) =>
        Send("level_complete", parameters, ("level_name", levelName), ("score", score));

    public void SendResourceGainedEvent(
        string currency,
        float amount,
        string itemType,
        string itemId,
        Parameters? parameters
    ) => SendResource("resource_gain", currency, amount, itemType, itemId, parameters);

    public void SendResourceSpentEvent(
        string currency,
        float amount,
        string itemType,
        string itemId,
        Parameters? parameters
    ) => SendResource("resource_spend", currency, amount, itemType, itemId, parameters);

    void SendResource(
        string eventName,
        string currency,
        float amount,
        string itemType,
        string itemId,
        Parameters? parameters
    ) =>
        Send(
            eventName,
            parameters,
            ("currency", currency),
            ("amount", amount),
            ("item_type", itemType),
            ("item_id", itemId)
        );

    public void SendAdEvent(
        AdAction adAction,
        AdType adType,
        string adSdkName,
        string adPlacement,
        AdError noAdReason,
        Parameters? customFields
    ) =>
        Send(
            "ad_event",
            customFields,
            ("ad_action", adAction.ToString()),
            ("ad_type", adType.ToString()),
            ("sdk_name", adSdkName),
            ("placement", adPlacement),
            ("error", noAdReason.ToString())
        );

    public void SendAdEvent(
        AdAction adAction,
        AdType adType,
        string adSdkName,
        string adPlacement,
        Parameters? customFields
    ) =>
        Send(
            "ad_event",
            customFields,
            ("ad_action", adAction.ToString()),
            ("ad_type", adType.ToString()),
            ("sdk_name", adSdkName),
            ("placement", adPlacement)
        );

    public void SendAdImpression(
        double revenue,
        string networkName,
        string adUnitId,
        string adFormat,
        string sdkName,
        Parameters? extraParameters
    )
    {
        if (sdkName != nameof(MediationAdsProvider))
        {
            Send(
                "ad_impression",
                extraParameters,
                ("revenue", revenue),
                ("network", networkName),
                ("ad_unit_id", adUnitId),
                ("ad_format", adFormat),
                ("sdk_name", sdkName)
            );
            return;
        }
        string Entry(string name) => NumberText.Of(extraParameters?.GetValueOrDefault(name)) ?? "";
        var impression = new JsonObject
        {
            ["creative_id"] = Entry("creativeId"),
            ["placement"] = Entry("placement"),
            ["format"] = adFormat,
            ["country"] = Entry("countryCode"),
            ["ad_revenue_currency"] = "USD",
            ["network_placement"] = Entry("networkPlacement"),
            ["revenue_precision"] = Entry("revenuePrecision"),
            ["ad_unit_id"] = adUnitId,
            ["revenue"] = revenue,
            ["network_name"] = networkName,
        };
        Try("impression", service =>
            service.Add(new() { ["kind"] = "impression", ["impression"] = impression })
        );
    }
}
