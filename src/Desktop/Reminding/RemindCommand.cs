namespace Duskline.Desktop;

/// <summary>"remind": shows what is due and goes. The system's scheduler starts it, never a player.</summary>
static class RemindCommand
{
    public const string Word = "remind";

    /// <summary>Returns the program's exit code; after 1 it is worth another try.</summary>
    public static int Run(string folder)
    {
        Files.Use(new DiskStore(folder));
        var system = SystemReminders.Find(folder);
        // Without this the job would outlive a folder that somebody deleted, and make it anew.
        if (!ReminderSystem.AreKept)
        {
            system?.Plan([]);
            return 0;
        }
        // He plays, and the game keeps the list itself.
        using (var game = new OnlyGame(folder))
            if (game.IsSecond)
                return 0;
        var world = new World();
        var reminders = world.System<ReminderSystem>();
        var areShown = reminders.TakeDue().TrueForAll(one => system?.Show(one) == true);
        if (!areShown)
            return 1;
        world.Close();
        if (reminders.Waiting.Count == 0)
            system?.Plan([]);
        return 0;
    }
}
