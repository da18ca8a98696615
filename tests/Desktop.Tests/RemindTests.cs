using System.Diagnostics;
using System.Text.Json;

namespace Duskline.Desktop.Tests;

/// <summary>What the system's scheduler starts, with tools of our own in place of the system's.</summary>
[System.Runtime.Versioning.UnsupportedOSPlatform("windows")]
public sealed class RemindTests : IDisposable
{
    const string Title = "-Dusk\"line\"";
    const string Text = "Don't $HOME; `wait`, 100% \\ \"free\" <b>";

    static readonly Reminder due = new(1, "Channel_01", Title, Text, DateTime.Now.AddDays(-1));
    static readonly Reminder later = new(2, "Channel_01", Title, "Later", DateTime.Now.AddDays(2));

    readonly string folder = Directory.CreateTempSubdirectory("dusk \"line\" 100% $x").FullName;
    readonly Dictionary<string, string?> machine = [];

    public RemindTests()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "the tools of other systems cannot be replaced");
        Set("PATH", $"{folder}:{Environment.GetEnvironmentVariable("PATH")}");
        foreach (var place in (string[])["XDG_RUNTIME_DIR", "XDG_CONFIG_HOME", "XDG_DATA_HOME"])
            Set(place, folder);
        Directory.CreateDirectory(Path.Combine(folder, "systemd"));
        File.WriteAllText(Path.Combine(folder, "systemd/private"), "");
        Make("notify-send");
        Make("systemctl");
    }

    string Data => Path.Combine(folder, "data");
    string List => Path.Combine(Data, "reminders.json");
    string Said => Path.Combine(folder, "said");

    public void Dispose()
    {
        foreach (var (name, value) in machine)
            Environment.SetEnvironmentVariable(name, value);
        Directory.Delete(folder, recursive: true);
    }

    void Set(string name, string value)
    {
        machine[name] = Environment.GetEnvironmentVariable(name);
        Environment.SetEnvironmentVariable(name, value);
    }

    /// <summary>Writes down each word that it is told.</summary>
    void Make(string tool, int exit = 0)
    {
        var file = Path.Combine(folder, tool);
        File.WriteAllText(
            file,
            $"#!/bin/sh\nprintf '%s|' {tool} \"$@\" >> \"${{0%/*}}/said\"\nexit {exit}\n"
        );
        File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
    }

    int Remind(params Reminder[] kept)
    {
        Directory.CreateDirectory(Data);
        File.WriteAllText(List, JsonSerializer.Serialize(kept));
        using var program = Process.Start("dotnet", [ProgramTests.Program, "remind", Data]);
        program.WaitForExit();
        return program.ExitCode;
    }

    [Fact]
    public void What_is_due_is_shown_as_it_stands_and_the_rest_waits()
    {
        Assert.Equal(0, Remind(due, later));
        Assert.EndsWith($"|--|{Title}|{Text}|", File.ReadAllText(Said));
        Assert.Equal([later], JsonSerializer.Deserialize<Reminder[]>(File.ReadAllText(List))!);

        // The desktop isn't ready yet: the system tries again.
        Make("notify-send", exit: 1);
        Assert.Equal(1, Remind(due));
        Make("notify-send");
        Assert.Equal(0, Remind(due));
        Assert.False(File.Exists(List));
    }

    [Fact]
    public void The_job_knows_times_only_and_goes_with_the_last_reminder()
    {
        using var persian = new InCulture("fa-IR");
        var system = SystemReminders.Find(Data)!;
        var evening = new DateTime(2031, 5, 9, 19, 30, 0);
        system.Plan([later with { At = evening }, new(3, "Channel_04", Title, Text, evening, IsDaily: true)]);
        var job = Directory.GetFiles(Path.Combine(folder, "systemd/user"));
        var text = string.Concat(job.Select(File.ReadAllText));
        Assert.Contains("OnCalendar=2031-05-09 19:30:00\nOnCalendar=*-*-* 19:30:00\n", text);
        Assert.DoesNotContain("free", text);
        Assert.Contains("--user|restart|duskline-reminders-", File.ReadAllText(Said));

        Assert.Equal(0, Remind(due));
        Assert.Empty(Directory.GetFiles(Path.Combine(folder, "systemd/user")));
        Assert.Contains("--user|disable|--now|duskline-reminders-", File.ReadAllText(Said));
    }
}
