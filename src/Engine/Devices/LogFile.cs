namespace Duskline.Engine;

/// <summary>
/// Each run writes its log into the player's data folder; the one before is kept. So is the last one that broke off:
/// after a crash in a driver nobody else could tell what went before.
/// </summary>
public sealed class LogFile : ILogSink, IDisposable
{
    const string Name = "log.txt";
    const string Previous = "log.previous.txt";
    const string BrokenOff = "log.crashed.txt";
    const string LastWord = "The log ends here.";

    readonly StreamWriter file;

    LogFile(StreamWriter file) => this.file = file;

    /// <summary>Null if the folder cannot be written to: the game can be played without a log.</summary>
    public static LogFile? Begin(string folder)
    {
        try
        {
            Directory.CreateDirectory(folder);
            var path = Path.Combine(folder, Name);
            bool brokeOff = File.Exists(path) && !HasEnded(path);
            if (File.Exists(path))
                File.Move(path, Path.Combine(folder, brokeOff ? BrokenOff : Previous), overwrite: true);
            var log = new LogFile(new StreamWriter(path) { AutoFlush = true });
            Log.Add(log);
            if (brokeOff)
                Log.Warning($"The last game ended without a word, as in a crash: its log is kept as {BrokenOff}");
            return log;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"This run keeps no log: {failure.Message}");
            return null;
        }
    }

    static bool HasEnded(string path)
    {
        using var log = File.OpenRead(path);
        log.Seek(-Math.Min(log.Length, LastWord.Length + Environment.NewLine.Length), SeekOrigin.End);
        return new StreamReader(log).ReadToEnd().TrimEnd() == LastWord;
    }

    public void Write(LogLevel level, string text, object? context, string? category)
    {
        try
        {
            file.WriteLine(FormattableString.Invariant($"{DateTime.UtcNow:HH:mm:ss.fff} {level, -7} {text}"));
        }
        catch (IOException)
        {
            // The disk is full: the log goes on as soon as there is room again.
        }
    }

    public void Dispose()
    {
        Log.Remove(this);
        try
        {
            file.WriteLine(LastWord);
            file.Dispose();
        }
        catch (IOException)
        {
            // The disk is full: the last lines are lost, nothing else.
        }
    }
}
