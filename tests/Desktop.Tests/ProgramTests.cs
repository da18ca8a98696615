using System.Diagnostics;

namespace Duskline.Desktop.Tests;

public sealed class ProgramTests
{
    static readonly bool hasScreen = OperatingSystem.IsLinux() && Display.Missing() is null;

    [Theory]
    [InlineData("--size 12", "--size is written like 1280x720")]
    [InlineData("--quality best", "--quality cannot be 'best'")]
    [InlineData("--consent perhaps", "--consent cannot be 'perhaps'")]
    [InlineData("--store real", "--store cannot be 'real'")]
    [InlineData("--services http://example.org", "--services cannot be 'http://example.org'")]
    [InlineData("--shot", "--shot needs a value")]
    [InlineData("--sise 1x1", "There is no option --sise")]
    public void Wrong_option_is_explained(string words, string sentence) =>
        Assert.Contains(
            sentence,
            Assert.Throws<FormatException>(() => Options.Read(words.Split(' '))).Message
        );

    [Theory]
    [InlineData("")]
    [InlineData(":987")]
    public void Without_a_screen_it_says_so_and_ends_with_1(string display)
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "other systems always have a screen");
        Refuses("screen", ("DISPLAY", display));
    }

    [Fact]
    public void Without_the_graphics_it_needs_it_says_so_and_ends_with_1()
    {
        Assert.SkipUnless(hasScreen, "no screen that a test may use");
        Refuses("OpenGL 3.3", ("MESA_GL_VERSION_OVERRIDE", "2.1"), ("LIBGL_ALWAYS_SOFTWARE", "1"));
    }

    static void Refuses(string reason, params (string Name, string Value)[] machine)
    {
        using var game = Start(machine);
        string said = game.StandardError.ReadToEnd().Trim();
        game.WaitForExit();
        Assert.Equal(1, game.ExitCode);
        Assert.Single(said.Split('\n'));
        Assert.Contains(reason, said);
    }

    /// <summary>The system shuts down, or somebody ends the program from outside.</summary>
    [Fact]
    public void When_the_system_ends_it_the_game_saves_and_goes()
    {
        Assert.SkipUnless(hasScreen, "no screen that a test may use");
        using var game = Start();
        game.BeginErrorReadLine();
        using var patience = new Timer(_ => game.Kill(), null, dueTime: 120_000, Timeout.Infinite);
        const string menu = "Start Screen Sequence Finished";
        while (game.StandardOutput.ReadLine() is { } said && !said.Contains(menu)) { }

        // A second one on the same folder leaves progress and log to the first.
        using (var second = Start())
        {
            Assert.Contains("is open already", second.StandardOutput.ReadToEnd());
            second.WaitForExit();
            Assert.Equal(0, second.ExitCode);
        }
        Assert.False(game.HasExited);
        Assert.Contains(menu, File.ReadAllText(Path.Combine(Data, "log.txt")));
        using (Process.Start("kill", $"{game.Id}")) { }
        string last = game.StandardOutput.ReadToEnd();
        game.WaitForExit();
        Assert.Equal(0, game.ExitCode);
        Assert.Contains("Focus Changed: False", last);
    }

    static string Data => Path.Combine(AppContext.BaseDirectory, "player");

    /// <summary>Not the copy that lies beside the tests: it would take them for a part of the game.</summary>
    internal static string Program =>
        Path.Combine(
            AppContext.BaseDirectory.Replace("tests/Desktop.Tests", "src/Desktop"),
            "Duskline.dll"
        );

    static Process Start(params (string Name, string Value)[] machine)
    {
        string[] words = [Program, "--data", Data, "--consent", "yes", "--quality", "low"];
        var start = new ProcessStartInfo("dotnet", words)
        {
            RedirectStandardError = true,
            RedirectStandardOutput = true,
        };
        foreach (var (name, value) in machine)
            start.Environment[name] = value;
        return Process.Start(start)!;
    }
}
