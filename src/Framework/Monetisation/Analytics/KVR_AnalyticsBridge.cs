/*
 * Passes what scene objects report on to listeners: each reporting method packs its arguments into
 * one tuple and raises the matching scene event with it. Nothing is checked, stored or sent here,
 * so a report without a listener ends in this class. Enum arguments reach listeners as member
 * names, not as numbers. The divider is separate state: FormatEventName reads it, while the
 * raising methods pass names on untouched.
 */
namespace Duskline.Framework;

/// <summary>
/// Lets buttons and animations of a scene report something: whatever the scene ties to its events gets it, for
/// the game's own hub doesn't.
/// </summary>
public sealed class KVR_AnalyticsBridge : Component
{
    public enum ProgressionType
    {
        Undefined,
        Start,
        Complete,
        Fail,
    }

    /// <summary>
    /// Nested, so the plain name ResourceFlowType in other classes doesn't mean this type.
    /// </summary>
    public enum ResourceFlowType
    {
        Undefined,
        Source,
        Sink,
    }

    public SceneEvent<(string Name, float Value)> SendCustomEvent = new();
    public SceneEvent<(
        string Name,
        IReadOnlyDictionary<string, object?>? Parameters
    )> SendCustomEventDictionary = new();
    /// <summary>
    /// Flow holds a member's name such as "Source". It can be null, because Enum.GetName returns
    /// null for a number that no member has.
    /// </summary>
    public SceneEvent<(
        string? Flow,
        string Currency,
        float Amount,
        (string Type, string Id) Item
    )> SendResourceEvent = new();
    public SceneEvent<(string? Status, string Progression, int Score)> SendProgressionEvent = new();
    public SceneEvent<(
        string Currency,
        float Amount,
        string ItemType,
        string ItemId,
        string CartType
    )> SendBusinessEvent = new();
    public string EventNameDivider = ":";

    public void CustomEvent(string name, float value) => SendCustomEvent.Raise((name, value));

    public void CustomEventDictionary(string eventName, IReadOnlyDictionary<string, object?>? parameters) =>
        SendCustomEventDictionary.Raise((eventName, parameters));

    public void ResourceEvent(
        ResourceFlowType flowType,
        string currency,
        float amount,
        string itemType,
        string itemId
    ) => SendResourceEvent.Raise((Enum.GetName(flowType), currency, amount, (itemType, itemId)));

    public void BusinessEvent(
        string currency,
        float amount,
        string itemType,
        string itemId,
        string cartType
    ) => SendBusinessEvent.Raise((currency, amount, itemType, itemId, cartType));

    /// <summary>
    /// Undefined isn't filtered out: listeners get the text "Undefined". Renaming a member changes
    /// the text they compare with.
    /// </summary>
    public void ProgressionEvent(ProgressionType progressionStatus, string progression01, int score) =>
        SendProgressionEvent.Raise((Enum.GetName(progressionStatus), progression01, score));

    /// <summary>Joins the parts of a name. Of the last three, an empty one ends it.</summary>
    public string FormatEventName(
        string? args01,
        string? args02,
        string? args03,
        string? args04,
        string? args05
    ) => EventNames.Join(EventNameDivider, args01, args02, args03, args04, args05);

    public void ChangeEventNameDivider(string newDivider) => EventNameDivider = newDivider;
}
