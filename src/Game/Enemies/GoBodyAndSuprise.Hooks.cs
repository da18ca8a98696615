namespace Duskline.Game;

/// <summary>For scenes that raise an alarm; whoever finds a body raises his own.</summary>
public sealed partial class GoBodyAndSuprise
{
    public static void TriggerAlarmStartedEvent() { }

    public void AlarmStarter() { }
}
