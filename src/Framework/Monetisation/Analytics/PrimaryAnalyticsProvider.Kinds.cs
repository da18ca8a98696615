/*
 * Builds one JSON object per event, marked by its "kind", and hands it to the private Send, which
 * attaches custom fields and passes it to the event service. The shorter overloads only fill gaps
 * with null and end in the fullest method of their kind. Enums are written as numbers, so
 * renumbering their members changes the data sent. Design events are the exception with custom
 * fields: their values go into the name instead of a separate object.
 */
using System.Text.Json.Nodes;
using Parameters = System.Collections.Generic.IReadOnlyDictionary<string, object?>;

namespace Duskline.Framework;

/// <summary>The service's own kinds of events.</summary>
public sealed partial class PrimaryAnalyticsProvider
{
    /// <summary>With fields their values become part of the name; the value then does, too.</summary>
    public void SendDesignEvent(string eventName, float? eventValue = null, Parameters? customFields = null)
    {
        // Comes back equal to eventName when there are no values to add; the comparison below
        // relies on that to choose where the number goes.
        var name = NameWithValues(eventName, customFields);
        var design = new JsonObject { ["kind"] = "design" };
        // "Quest" with the field value 1 and the number 2 becomes the name "Quest:1:2" without a
        // "value" entry. Without fields the name stays "Quest" and "value" is 2.
        if (eventValue is { } value && name != eventName)
            name += ":" + NumberText.Of(value);
        else if (eventValue is not null)
            design["value"] = eventValue;
        design["name"] = name;
        // The fields aren't passed along, as their values are in the name already. Their keys
        // don't go out at all.
        Send(design);
        Config.DebugLog($"{Who} :SendCustom ({name})");
    }

    /// <summary>
    /// The explicit null in the middle selects the three-parameter method; with two arguments this
    /// would call itself.
    /// </summary>
    public void SendDesignEvent(string eventName, Parameters? customFields) =>
        SendDesignEvent(eventName, null, customFields);

    public void SendProgressionEvent(
        ProgressionStatus status,
        string progression01,
        string? progression02 = null,
        string? progression03 = null,
        int? score = null,
        Parameters? customFields = null
    )
    {
        // Holds just what every progression event has. The optional entries are added below, so an
        // absent one is missing from the object and not written as null.
        var progress = new JsonObject
        {
            ["kind"] = "progression",
            ["status"] = (int)status,
            ["progression01"] = progression01,
        };
        if (progression02 is not null)
            progress["progression02"] = progression02;
        if (progression03 is not null)
            progress["progression03"] = progression03;
        // Only null counts as no score: a score of 0 is sent.
        if (score is not null)
            progress["score"] = score;
        // The fields end up in their own "custom_fields" object, so a field called "status" can't
        // overwrite the entry above.
        Send(progress, customFields);
    }

    // The same with gaps: a score or fields after one part or two.

    public void SendProgressionEvent(
        ProgressionStatus status,
        string progression01,
        int score,
        Parameters? customFields = null
    ) => SendProgressionEvent(status, progression01, null, null, score, customFields);

    /// <summary>
    /// The fields have no default here. With one, a call with just a status and one part would fit
    /// this overload and the full method equally well and wouldn't compile.
    /// </summary>
    public void SendProgressionEvent(
        ProgressionStatus status,
        string progression01,
        Parameters? customFields
    ) => SendProgressionEvent(status, progression01, null, null, null, customFields);

    /// <summary>
    /// The third part is passed as null, so "progression03" is left out while "score" is written.
    /// </summary>
    public void SendProgressionEvent(
        ProgressionStatus status,
        string progression01,
        string progression02,
        int score,
        Parameters? customFields = null
    ) => SendProgressionEvent(status, progression01, progression02, null, score, customFields);

    public void SendProgressionEvent(
        ProgressionStatus status,
        string progression01,
        string progression02,
        Parameters? customFields
    ) => SendProgressionEvent(status, progression01, progression02, null, null, customFields);

    public void SendProgressionEvent(
        ProgressionStatus status,
        string progression01,
        string progression02,
        string progression03,
        Parameters? customFields
    ) => SendProgressionEvent(status, progression01, progression02, progression03, null, customFields);

    /// <summary>
    /// The amount goes out as given, with no sign added: "flow" alone tells a gain from a spending.
    /// </summary>
    public void SendResourceEvent(
        ResourceFlowType flowType,
        string currency,
        float amount,
        string itemType,
        string itemId,
        Parameters? customFields = null
    ) =>
        Send(
            new()
            {
                ["kind"] = "resource",
                ["flow"] = (int)flowType,
                ["currency"] = currency,
                ["amount"] = amount,
                ["item_type"] = itemType,
                ["item_id"] = itemId,
            },
            customFields
        );

    /// <param name="amount">In the currency's smallest unit.</param>
    public void SendBusinessEvent(
        string currency,
        int amount,
        string itemType,
        string itemId,
        string cartType,
        Parameters? customFields = null
    ) => Send(Business(currency, amount, itemType, itemId, cartType), customFields);

    /// <summary>
    /// Returns the object unsent, so that the purchase method can add receipt and signature before
    /// it goes out. The amount is whole smallest units: 499 stands for 4.99.
    /// </summary>
    static JsonObject Business(
        string currency,
        int amount,
        string itemType,
        string itemId,
        string cartType
    ) =>
        new()
        {
            ["kind"] = "business",
            ["currency"] = currency,
            ["amount"] = amount,
            ["item_type"] = itemType,
            ["item_id"] = itemId,
            ["cart_type"] = cartType,
        };

    public void SendErrorEvent(ErrorSeverity severity, string message, Parameters? customFields = null) =>
        Send(
            new()
            {
                ["kind"] = "error",
                ["severity"] = (int)severity,
                ["message"] = message,
            },
            customFields
        );

    /// <summary>
    /// The overload for an advert with a reason: it alone writes "reason", so an event without that
    /// entry came through one of the others.
    /// </summary>
    public void SendAdEvent(
        AdAction adAction,
        AdType adType,
        string adSdkName,
        string adPlacement,
        AdError noAdReason,
        Parameters? customFields = null
    )
    {
        var advert = Advert(adAction, adType, adSdkName, adPlacement);
        advert["reason"] = (int)noAdReason;
        Send(advert, customFields);
    }

    public void SendAdEvent(
        AdAction adAction,
        AdType adType,
        string adSdkName,
        string adPlacement,
        Parameters? customFields = null
    ) => Send(Advert(adAction, adType, adSdkName, adPlacement), customFields);

    /// <param name="duration">As the advert's maker counts it.</param>
    public void SendAdEvent(
        AdAction adAction,
        AdType adType,
        string adSdkName,
        string adPlacement,
        long duration
    )
    {
        // Takes no custom fields, so such an event carries the common entries and the duration
        // only.
        var advert = Advert(adAction, adType, adSdkName, adPlacement);
        advert["duration"] = duration;
        Send(advert);
    }

    /// <summary>
    /// Makes a new object on each call, which lets the overloads add "reason" or "duration" without
    /// touching another event.
    /// </summary>
    static JsonObject Advert(AdAction adAction, AdType adType, string adSdkName, string adPlacement) =>
        new()
        {
            ["kind"] = "ad",
            ["action"] = (int)adAction,
            ["type"] = (int)adType,
            ["sdk"] = adSdkName,
            ["placement"] = adPlacement,
        };
}
