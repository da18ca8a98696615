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
        for (int frame = 0; frame < 3601; frame++)
            Log.Warning("no way there");
        Log.Info("a step");
        Log.Info("a step");
        Log.Remove(paper);
        Assert.Equal(["no way there", $"again {3600:N0} times", "a step", "again"], paper.Lines);
        Assert.Equal(3603, game.Log.Lines.Count(line => line.Text is "no way there" or "a step"));
    }
}
