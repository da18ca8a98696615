namespace Duskline.Framework;

/// <summary>What players do with offers, for the services that count.</summary>
public sealed partial class KVR_IAPScenarioManager
{
    public bool sendAnalytics = true;

    /// <summary>All in the event's name, joined.</summary>
    public bool sendCustomAnalytics;

    /// <summary>One name, and the rest as its parameters.</summary>
    public bool sendCustomDictionaryAnalytics = true;
    public string analyticsTitleEvent = "iap_offers";
    public string analyticsTotalEvent = "iap_total";
    public string analyticsOfferNameParameter = "offer_name";
    public string analyticsClickedTakenParameter = "clicked_taken";
    public string analyticsClickedValue = "clicked";
    public string analyticsTakenParameter = "transaction_done";
    public string analyticsClosedParameter = "closed";
    public string analyticsLevelIndexParameter = "level_index";

    KVR_Analytics? analytics;

    void ReportShown(IAPScenario offer)
    {
        Report(
            [analyticsTotalEvent, NumberText.Of(totalOfferShown)],
            new() { [analyticsTotalEvent] = totalOfferShown }
        );
        Report(
            [offer.analyticsEventValue, $"{analyticsLevelIndexParameter}_{currentChapter}"],
            new() { [analyticsOfferNameParameter] = offer.name }
        );
    }

    public void AnalyticsClickedEvent(string offerName) =>
        ReportDeed(offerName, analyticsClickedTakenParameter, analyticsClickedValue);

    public void AnalyticsTakenEvent(string offerName) =>
        ReportDeed(offerName, analyticsClickedTakenParameter, analyticsTakenParameter);

    public void AnalyticsClosedEvent(string offerName) =>
        ReportDeed(offerName, analyticsClosedParameter, analyticsClosedParameter);

    void ReportDeed(string offerName, string parameter, string value) =>
        Report(
            [offerName, value, $"{analyticsLevelIndexParameter}_{currentLevel}"],
            new()
            {
                [analyticsOfferNameParameter] = offerName,
                [parameter] = value,
                [analyticsLevelIndexParameter] = currentLevel,
            }
        );

    void Report(string[] nameParts, Dictionary<string, object?> parameters)
    {
        if (!sendAnalytics || KVR_IAP.IsPractice || !analytics.Alive())
            return;
        if (sendCustomAnalytics)
            analytics.SendCustomEvent(
                analytics.FormatEventName(
                    analyticsTitleEvent,
                    nameParts[0],
                    nameParts[1],
                    nameParts.ElementAtOrDefault(2),
                    null
                )
            );
        if (sendCustomDictionaryAnalytics)
            analytics.SendCustomEvent(analyticsTitleEvent, parameters);
    }
}
