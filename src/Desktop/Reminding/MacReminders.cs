using System.Xml.Linq;

namespace Duskline.Desktop;

/// <summary>A launch agent, and notices through the system's scripts.</summary>
sealed class MacReminders(string folder) : SystemReminders(folder)
{
    const string Manager = "launchctl";

    string Agent => Path.Combine(Home, "Library/LaunchAgents", $"{Name}.plist");

    protected override void Set(IReadOnlyList<Reminder> waiting)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Agent)!);
        if (File.Exists(Agent))
            Run(Manager, "unload", Agent);
        Text(
                "plist",
                new XAttribute("version", "1.0"),
                new XElement(
                    "dict",
                    Text("key", "Label"),
                    Text("string", Name),
                    Text("key", "ProgramArguments"),
                    Text("array", Command.Select(word => Text("string", word))),
                    // Also when he signs in, for what was missed while the machine was off.
                    Text("key", "RunAtLoad"),
                    Text("true"),
                    Text("key", "StartCalendarInterval"),
                    Text("array", waiting.Select(Time))
                )
            )
            .Save(Agent);
        Run(Manager, "load", Agent);
    }

    static XElement Time(Reminder one)
    {
        var parts = new List<XElement>();
        Add("Hour", one.At.Hour);
        Add("Minute", one.At.Minute);
        if (!one.IsDaily)
        {
            Add("Day", one.At.Day);
            Add("Month", one.At.Month);
        }
        return Text("dict", parts);

        void Add(string name, int value)
        {
            parts.Add(Text("key", name));
            parts.Add(Text("integer", value));
        }
    }

    static XElement Text(string name, params object[] content) => new(name, content);

    /// <summary>Unloading ends this program too when the job has started it, so that comes last.</summary>
    protected override void Remove()
    {
        if (!File.Exists(Agent))
            return;
        File.Delete(Agent);
        Run(Manager, "remove", Name);
    }

    public override bool Show(Reminder reminder) =>
        Run(
            "osascript",
            "-e",
            "on run argv",
            "-e",
            "display notification (item 2 of argv) with title (item 1 of argv)",
            "-e",
            "end run",
            reminder.Title,
            reminder.Text
        );
}
