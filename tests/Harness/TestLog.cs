namespace Duskline.Engine;

/// <summary>Keeps what a game under test says.</summary>
public sealed class TestLog : ILogSink
{
    readonly List<Line> lines = [];
    readonly List<string> expected = [],
        allowed = [];

    public readonly record struct Line(LogLevel Level, string Text, object? Context, string? Category);

    public IReadOnlyList<Line> Lines
    {
        get
        {
            lock (lines)
                return [.. lines];
        }
    }

    bool ILogSink.WantsRepeats => true;

    void ILogSink.Write(LogLevel level, string text, object? context, string? category)
    {
        lock (lines)
            lines.Add(new(level, text, context, category));
    }

    public bool Has(string part) => Lines.Any(line => line.Text.Contains(part));

    /// <summary>
    /// An error with this text in it belongs to the test: the game must log one, before or after this call,
    /// and any number of them is fine.
    /// </summary>
    public void Expect(string part) => expected.Add(part);

    /// <summary>The same for one that may come, or not.</summary>
    public void Allow(string part) => allowed.Add(part);

    /// <summary>Errors that nobody expected, as text; "" if there are none.</summary>
    public string Unexpected()
    {
        var errors = Lines
            .Where(line => line.Level == LogLevel.Error && !expected.Exists(line.Text.Contains))
            .Where(line => !allowed.Exists(line.Text.Contains))
            .Select(line => "\n" + line.Text);
        return string.Concat(errors);
    }

    internal void Check()
    {
        if (Unexpected() is not "" and var errors)
            throw new InvalidOperationException($"The game logged errors:{errors}");
        if (expected.Find(part => !Has(part)) is { } missing)
            throw new InvalidOperationException($"The game never logged '{missing}'");
    }
}
