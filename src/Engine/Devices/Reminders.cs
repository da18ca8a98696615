namespace Duskline.Engine;

/// <summary>What the player reads, and when on his own clock.</summary>
/// <param name="Id">Cancels it; another one with the same number takes its place.</param>
/// <param name="Channel">What kind it is. If several of a kind were missed, only the last one is shown.</param>
/// <param name="Title">As it stands, without marks.</param>
/// <param name="Text">The same.</param>
/// <param name="At">Local time, whatever the clocks do until then.</param>
/// <param name="IsDaily">Comes again each day.</param>
public sealed record Reminder(
    int Id,
    string Channel,
    string Title,
    string Text,
    DateTime At,
    bool IsDaily = false
);

/// <summary>Short notices that the system shows at a given time, also while the game is closed.</summary>
public static class Reminders
{
    static ReminderSystem System => World.Current.System<ReminderSystem>();

    /// <summary>Somebody is there who wakes the game's program at a time, and who shows a notice.</summary>
    public static bool ArePossible => System.ArePossible;

    /// <summary>The player's own word. Until he gives it nothing is taken.</summary>
    public static bool AreAllowed
    {
        get => Prefs.GetInt("RemindersAllowed") == 1;
        set => Prefs.SetInt("RemindersAllowed", value ? 1 : 0);
    }

    /// <summary>Taken and not shown yet.</summary>
    public static IReadOnlyList<Reminder> Waiting => System.Waiting;

    /// <summary>False if it will never be shown.</summary>
    public static bool Send(Reminder reminder) => ArePossible && AreAllowed && System.Take(reminder);

    /// <summary>Harmless if there is none.</summary>
    public static void Cancel(int id) => System.Remove(id);

    /// <summary>The player is here: what came meanwhile needs no telling any more.</summary>
    public static void ClearShown() => System.TakeDue();
}
