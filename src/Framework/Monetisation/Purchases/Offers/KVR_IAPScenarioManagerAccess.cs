namespace Duskline.Framework;

/// <summary>Lets the buttons of an offer's window report what was pressed.</summary>
public sealed class KVR_IAPScenarioManagerAccess : Component
{
    [State] public KVR_IAPScenarioManager? _IAPScenarioManager;

    [State] public string _IAPScenarioEventName = "";

    public void AnalyticsClickedEvent() =>
        _IAPScenarioManager.OrNull()?.AnalyticsClickedEvent(_IAPScenarioEventName);

    public void AnalyticsTakenEvent() =>
        _IAPScenarioManager.OrNull()?.AnalyticsTakenEvent(_IAPScenarioEventName);

    public void AnalyticsClosedEvent() =>
        _IAPScenarioManager.OrNull()?.AnalyticsClosedEvent(_IAPScenarioEventName);
}
