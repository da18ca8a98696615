using System.Security.Cryptography;
using System.Text;

namespace Duskline.Desktop;

/// <summary>
/// Has the system wake this program when a reminder is due, by one job for all of them, and shows it then. The job
/// knows times only: texts stay in the data folder.
/// </summary>
abstract class SystemReminders(string folder)
{
    /// <summary>The game's window is gone by then, but nobody likes programs that linger.</summary>
    static readonly TimeSpan patience = TimeSpan.FromSeconds(3);

    readonly string folder = Path.TrimEndingDirectorySeparator(folder);

    /// <summary>Each data folder has a job of its own.</summary>
    protected string Name => $"duskline-reminders-{Convert.ToHexStringLower(Hash)[..8]}";

    byte[] Hash => SHA256.HashData(Encoding.UTF8.GetBytes(folder));

    protected static string Home => Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);

    protected static string Icon => Path.Combine(AppContext.BaseDirectory, "icon.png");

    /// <summary>The program first, then what it is told.</summary>
    protected string[] Command
    {
        get
        {
            var program = Environment.ProcessPath!;
            string[] told = [RemindCommand.Word, folder];
            return Path.GetFileNameWithoutExtension(program) == "dotnet"
                ? [program, Path.Combine(AppContext.BaseDirectory, "Duskline.dll"), .. told]
                : [program, .. told];
        }
    }

    /// <summary>Null where nobody wakes programs or shows notices.</summary>
    public static SystemReminders? Find(string folder) =>
        OperatingSystem.IsWindows() ? new WindowsReminders(folder)
        : OperatingSystem.IsMacOS() ? new MacReminders(folder)
        : LinuxReminders.ArePossible ? new LinuxReminders(folder)
        : null;

    /// <summary>Puts the job for these reminders in place of the one before; none if nothing waits.</summary>
    public void Plan(IReadOnlyList<Reminder> waiting)
    {
        var work = Task.Run(() =>
        {
            try
            {
                if (waiting.Count > 0)
                    Set(waiting);
                else
                    Remove();
            }
            catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
            {
                Log.Warning($"The system could not be told of reminders: {failure.Message}");
            }
        });
        if (!work.Wait(patience))
            Log.Warning("The system takes too long over the reminders.");
    }

    protected abstract void Set(IReadOnlyList<Reminder> waiting);

    protected abstract void Remove();

    /// <summary>False if nobody is there yet who shows it, as right after the player has signed in.</summary>
    public abstract bool Show(Reminder reminder);

    /// <summary>The exit code says whether it worked; what went wrong stands in the log.</summary>
    protected static bool Run(string tool, params string[] arguments)
    {
        var (exit, _, complaint) = SystemTool.Run(tool, TimeSpan.FromSeconds(30), "", arguments);
        if (exit != 0)
            Log.Warning($"{tool} {arguments[0]}: {complaint.Trim()}");
        return exit == 0;
    }
}
