using static System.FormattableString;

namespace Duskline.Desktop;

/// <summary>A timer of the player's own service manager, and the desktop's notices.</summary>
sealed class LinuxReminders(string folder) : SystemReminders(folder)
{
    const string Manager = "systemctl";
    const string Notifier = "notify-send";

    /// <summary>Not on each machine: some have the tools, but start their services in another way.</summary>
    public static bool ArePossible =>
        SystemTool.Has(Manager)
        && SystemTool.Has(Notifier)
        && File.Exists(Path.Combine(Variable("XDG_RUNTIME_DIR", ""), "systemd/private"));

    static string Units =>
        Path.Combine(Variable("XDG_CONFIG_HOME", Path.Combine(Home, ".config")), "systemd/user");

    string Timer => $"{Name}.timer";
    string Service => $"{Name}.service";

    /// <summary>When it rang last. What is set anew later would ring at once for the time between.</summary>
    string Stamp =>
        Path.Combine(
            Variable("XDG_DATA_HOME", Path.Combine(Home, ".local/share")),
            $"systemd/timers/stamp-{Timer}"
        );

    protected override void Set(IReadOnlyList<Reminder> waiting)
    {
        Directory.CreateDirectory(Units);
        // As arguments of another program, all of them are quoted in one way. Right after he has signed in nobody
        // shows notices yet: then it is tried again.
        File.WriteAllText(
            Path.Combine(Units, Service),
            $"""
            [Unit]
            Description=Reminders of {App.ProductName}
            StartLimitIntervalSec=900
            StartLimitBurst=10

            [Service]
            ExecStart=/usr/bin/env {string.Join(' ', Command.Select(Quoted))}
            Restart=on-failure
            RestartSec=30

            """
        );
        // Not in the player's own way: some count other years, or write a point for the colon.
        var times = waiting.Select(one =>
            one.IsDaily
                ? Invariant($"OnCalendar=*-*-* {one.At:HH:mm:ss}")
                : Invariant($"OnCalendar={one.At:yyyy-MM-dd HH:mm:ss}")
        );
        File.WriteAllText(
            Path.Combine(Units, Timer),
            $"""
            [Unit]
            Description=Reminders of {App.ProductName}

            [Timer]
            {string.Join('\n', times)}
            Persistent=true

            [Install]
            WantedBy=timers.target

            """
        );
        if (Run(Manager, "--user", "enable", Timer))
            Run(Manager, "--user", "restart", Timer);
    }

    protected override void Remove()
    {
        if (File.Exists(Path.Combine(Units, Timer)))
            Run(Manager, "--user", "disable", "--now", Timer);
        foreach (var file in (string[])[Path.Combine(Units, Timer), Path.Combine(Units, Service), Stamp])
            if (File.Exists(file))
                File.Delete(file);
    }

    public override bool Show(Reminder reminder) =>
        Run(Notifier, $"--app-name={App.ProductName}", $"--icon={Icon}", "--", reminder.Title, reminder.Text);

    /// <summary>So that the service manager reads it as it is.</summary>
    static string Quoted(string text) =>
        $"\"{text.Replace(@"\", @"\\").Replace("\"", "\\\"").Replace("%", "%%").Replace("$", "$$")}\"";

    static string Variable(string name, string otherwise) =>
        Environment.GetEnvironmentVariable(name) is { Length: > 0 } value ? value : otherwise;
}
