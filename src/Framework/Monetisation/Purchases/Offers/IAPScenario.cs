namespace Duskline.Framework;

/// <summary>A special offer: its window, and when it comes.</summary>
public sealed class IAPScenario
{
    /// <summary>Also the name under which packs are linked to it. Stored data carries it.</summary>
    public string name = "";
    public AssetRef<Template> OfferWindow;

    /// <summary>Its name in reports.</summary>
    public string analyticsEventValue = "";

    /// <summary>Count until he has seen it once.</summary>
    public Scenario FirstSeenScenarios = new();

    /// <summary>Count from then on.</summary>
    public Scenario MainScenarios = new();

    /// <summary>What follows when it is shown or bought.</summary>
    [State] public List<Action> onCompleted = [];

    [State] public bool firstSeenCompleted;

    [State] public bool isBought;

    /// <summary>Its conditions hold, and it has not been shown since.</summary>
    [State] public bool offerReady;
}
