namespace Duskline.Engine;

/// <summary>How much a line of the log matters.</summary>
public enum LogLevel
{
    Info,
    Warning,
    Error,
}

/// <summary>Gets every line, in order, from any thread but never two at once.</summary>
public interface ILogSink
{
    /// <summary>Wants each line, not "again 3,600 times" for those that repeat the one before.</summary>
    bool WantsRepeats => false;

    void Write(LogLevel level, string text, object? context, string? category);
}

/// <summary>What the game says about itself. Any thread.</summary>
public static class Log
{
    static readonly Lock gate = new();
    static ILogSink[] sinks = [new ConsoleSink()];

    // A fault that comes in every frame would fill the disk and push all else out of a crash's note.
    static (LogLevel Level, string Text, string? Category) last;
    static int repeats;

    public static void Info(string text, object? context = null) => Write(LogLevel.Info, text, context);

    public static void Warning(string text, object? context = null) => Write(LogLevel.Warning, text, context);

    public static void Error(string text, object? context = null) => Write(LogLevel.Error, text, context);

    public static void Exception(Exception error, object? context = null) =>
        Write(LogLevel.Error, $"{(context is null ? "" : context + ": ")}{error}", context);

    public static void Write(LogLevel level, string text, object? context = null, string? category = null)
    {
        lock (gate)
        {
            bool isRepeat = last == (level, text, category);
            if (isRepeat)
                repeats++;
            else
                TellRepeats();
            last = (level, text, category);
            Tell(level, text, context, category, toAll: !isRepeat);
        }
    }

    /// <summary>How often the last line came again, before another one follows or the log ends.</summary>
    static void TellRepeats()
    {
        int count = repeats;
        repeats = 0;
        if (count > 0)
            foreach (var sink in sinks)
                if (!sink.WantsRepeats)
                    Tell(sink, last.Level, count == 1 ? "again" : $"again {count:N0} times", null, last.Category);
    }

    static void Tell(LogLevel level, string text, object? context, string? category, bool toAll)
    {
        foreach (var sink in sinks)
            if (toAll || sink.WantsRepeats)
                Tell(sink, level, text, context, category);
    }

    static void Tell(ILogSink sink, LogLevel level, string text, object? context, string? category)
    {
        try
        {
            sink.Write(level, text, context, category);
        }
        catch (IOException)
        {
            // A full disk or a closed terminal must not end the game; the other sinks go on.
            Remove(sink);
        }
    }

    /// <summary>Says how often the last line came again, for whoever reads the log right now.</summary>
    public static void Flush()
    {
        lock (gate)
            TellRepeats();
    }

    public static void Add(ILogSink sink)
    {
        lock (gate)
            sinks = [.. sinks, sink];
    }

    public static void Remove(ILogSink sink)
    {
        lock (gate)
        {
            TellRepeats();
            sinks = [.. sinks.Where(known => known != sink)];
        }
    }

    /// <summary>Puts others in place of all sinks, and returns those.</summary>
    internal static ILogSink[] Exchange(ILogSink[] others)
    {
        lock (gate)
        {
            TellRepeats();
            last = default;
            var before = sinks;
            sinks = others;
            return before;
        }
    }

    sealed class ConsoleSink : ILogSink
    {
        public void Write(LogLevel level, string text, object? context, string? category) =>
            (level == LogLevel.Error ? Console.Error : Console.Out).WriteLine(text);
    }
}
