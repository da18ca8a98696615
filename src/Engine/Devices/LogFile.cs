namespace Duskline.Engine;

/// <summary>Each run writes its log into the player's data folder; the one before is kept.</summary>
public sealed class LogFile : ILogSink, IDisposable
{
    const string Name = "log.txt";
    const string Previous = "log.previous.txt";

    readonly StreamWriter file;

    LogFile(StreamWriter file) => this.file = file;

    /// <summary>Null if the folder cannot be written to: the game can be played without a log.</summary>
    public static LogFile? Begin(string folder)
    {
        try
        {
            Directory.CreateDirectory(folder);
            var path = Path.Combine(folder, Name);
            if (File.Exists(path))
                File.Move(path, Path.Combine(folder, Previous), overwrite: true);
            var log = new LogFile(new StreamWriter(path) { AutoFlush = true });
            Log.Add(log);
            return log;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"This run keeps no log: {failure.Message}");
            return null;
        }
    }

    public void Write(LogLevel level, string text, object? context, string? category) =>
        file.WriteLine(FormattableString.Invariant($"{DateTime.UtcNow:HH:mm:ss.fff} {level, -7} {text}"));

    public void Dispose()
    {
        Log.Remove(this);
        try
        {
            file.Dispose();
        }
        catch (IOException)
        {
            // The disk is full: the last lines are lost, nothing else.
        }
    }
}
