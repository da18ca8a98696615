/*
 * Checks that the log counts repeated lines instead of writing them out, and that the file of a
 * run that broke off is kept apart from those of later runs. The first test collects what a sink
 * receives in a Paper, the second works on real files in a temporary folder.
 */
namespace Duskline.Engine.Tests;

public class LogTests
{
    sealed class Paper : ILogSink
    {
        public readonly List<string> Lines = [];

        public void Write(LogLevel level, string text, object? context, string? category) => Lines.Add(text);
    }

    [Fact]
    public void Line_that_comes_in_every_frame_is_counted_not_repeated()
    {
        using var game = new TestHost();
        var paper = new Paper();
        Log.Add(paper);
        // The first of 3601 warnings is written and the other 3600 are counted. The count is
        // written once a different line arrives.
        for (int frame = 0; frame < 3601; frame++)
            Log.Warning("no way there");
        Log.Info("a step");
        Log.Info("a step");
        // No other line follows the second "a step", so removing the sink has to write the
        // outstanding "again".
        Log.Remove(paper);
        Assert.Equal(["no way there", $"again {3600:N0} times", "a step", "again"], paper.Lines);
        // The host's own log keeps each line: 3601 + 2 = 3603.
        Assert.Equal(3603, game.Log.Lines.Count(line => line.Text is "no way there" or "a step"));
    }

    [Fact]
    public void Log_of_a_game_that_broke_off_outlasts_the_next_ones()
    {
        using var game = new TestHost();
        string folder = Directory.CreateTempSubdirectory().FullName;
        try
        {
            for (int run = 0; run < 3; run++)
                LogFile.Begin(folder)!.Dispose();
            Assert.Equal(["log.previous.txt", "log.txt"], Names());
            // Takes the place of a log whose run never reached Dispose. The next Begin must set it
            // aside as crashed, and the clean runs after that must not replace it.
            File.WriteAllText(Path.Combine(folder, "log.txt"), "12:00:00.000 Info    Loading the driver\n");
            for (int run = 0; run < 3; run++)
                LogFile.Begin(folder)!.Dispose();
            Assert.Equal(["log.crashed.txt", "log.previous.txt", "log.txt"], Names());
            Assert.Contains("driver", File.ReadAllText(Path.Combine(folder, "log.crashed.txt")));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }

        // Sorted, because GetFiles promises no order.
        IEnumerable<string?> Names() => Directory.GetFiles(folder).Select(Path.GetFileName).Order();
    }
}
