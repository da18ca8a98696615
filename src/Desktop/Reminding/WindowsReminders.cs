using System.Text;
using System.Xml;
using System.Xml.Linq;

namespace Duskline.Desktop;

/// <summary>A task of the system's scheduler, and a notice above the clock.</summary>
sealed class WindowsReminders(string folder) : SystemReminders(folder)
{
    const string Manager = "schtasks";
    static readonly XNamespace names = "http://schemas.microsoft.com/windows/2004/02/mit/task";

    protected override void Set(IReadOnlyList<Reminder> waiting)
    {
        var task = Part(
            "Task",
            new XAttribute("version", "1.2"),
            Part("Triggers", waiting.Select(Trigger)),
            Part(
                "Principals",
                Part(
                    "Principal",
                    new XAttribute("id", "Author"),
                    Part("UserId", $@"{Environment.UserDomainName}\{Environment.UserName}"),
                    Part("LogonType", "InteractiveToken"),
                    Part("RunLevel", "LeastPrivilege")
                )
            ),
            Part(
                "Settings",
                Part("DisallowStartIfOnBatteries", false),
                Part("StopIfGoingOnBatteries", false),
                // What was missed while the machine was off comes when it is on again.
                Part("StartWhenAvailable", true)
            ),
            Part(
                "Actions",
                new XAttribute("Context", "Author"),
                Part(
                    "Exec",
                    Part("Command", Command[0]),
                    // No path here may hold a quote.
                    Part("Arguments", string.Join(' ', Command[1..].Select(word => $"\"{word}\"")))
                )
            )
        );
        var file = Path.Combine(Path.GetTempPath(), $"{Name}.xml");
        using (var writer = XmlWriter.Create(file, new() { Encoding = Encoding.Unicode }))
            task.Save(writer);
        Run(Manager, "/create", "/f", "/tn", Name, "/xml", file);
        File.Delete(file);
    }

    static XElement Trigger(Reminder one) =>
        one.IsDaily
            ? Part("CalendarTrigger", Start(one), Part("ScheduleByDay", Part("DaysInterval", 1)))
            : Part("TimeTrigger", Start(one));

    static XElement Start(Reminder one) => Part("StartBoundary", $"{one.At:s}");

    static XElement Part(string name, params object[] content) => new(names + name, content);

    protected override void Remove() => Run(Manager, "/delete", "/f", "/tn", Name);

    public override bool Show(Reminder reminder) => WindowsNotice.Show(reminder.Title, reminder.Text);
}
