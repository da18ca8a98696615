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
    void Write(LogLevel level, string text, object? context, string? category);
}

/// <summary>What the game says about itself. Any thread.</summary>
public static class Log
{
    static readonly Lock gate = new();
    static ILogSink[] sinks = [new ConsoleSink()];

    public static void Info(string text, object? context = null) => Write(LogLevel.Info, text, context);

    public static void Warning(string text, object? context = null) => Write(LogLevel.Warning, text, context);

    public static void Error(string text, object? context = null) => Write(LogLevel.Error, text, context);

    public static void Exception(Exception error, object? context = null) =>
        Write(LogLevel.Error, $"{(context is null ? "" : context + ": ")}{error}", context);

    public static void Write(LogLevel level, string text, object? context = null, string? category = null)
    {
        lock (gate)
            foreach (var sink in sinks)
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

    public static void Add(ILogSink sink)
    {
        lock (gate)
            sinks = [.. sinks, sink];
    }

    public static void Remove(ILogSink sink)
    {
        lock (gate)
            sinks = [.. sinks.Where(known => known != sink)];
    }

    /// <summary>Puts others in place of all sinks, and returns those.</summary>
    internal static ILogSink[] Exchange(ILogSink[] others)
    {
        lock (gate)
        {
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
