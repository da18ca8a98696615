using System.Diagnostics;

namespace Duskline.Desktop.Tests;

public sealed class ProgramTests
{
    [Theory]
    [InlineData("--size 12", "--size is written like 1280x720")]
    [InlineData("--quality best", "--quality cannot be 'best'")]
    [InlineData("--consent perhaps", "--consent cannot be 'perhaps'")]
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
        string program = Path.Combine(AppContext.BaseDirectory, "Duskline.dll");
        var start = new ProcessStartInfo("dotnet", [program]) { RedirectStandardError = true };
        start.Environment["DISPLAY"] = display;
        using var game = Process.Start(start)!;
        string said = game.StandardError.ReadToEnd().Trim();
        game.WaitForExit();
        Assert.Equal(1, game.ExitCode);
        Assert.Single(said.Split('\n'));
        Assert.Contains("screen", said);
    }
}
