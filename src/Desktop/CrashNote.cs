namespace Duskline.Desktop;

/// <summary>
/// Keeps the last lines of the log; after a crash they lie in a file that the player can send.
/// </summary>
sealed class CrashNote : ILogSink
{
    const int Lines = 80;
    readonly Queue<string> last = new(Lines);

    public CrashNote()
    {
        Log.Add(this);
        // On other threads nobody could catch it, and the system ends the program.
        AppDomain.CurrentDomain.UnhandledException += (_, e) => Leave(e.ExceptionObject);
    }

    public void Write(LogLevel level, string text, object? context, string? category)
    {
        lock (last)
        {
            if (last.Count == Lines)
                last.Dequeue();
            last.Enqueue(FormattableString.Invariant($"{DateTime.UtcNow:HH:mm:ss} {level} {text}"));
        }
    }

    /// <summary>Writes the note, and tells the player where it lies.</summary>
    public void Leave(object crash)
    {
        string name = FormattableString.Invariant($"crash-{DateTime.UtcNow:yyyyMMdd-HHmmss}.txt");
        string machine = $"{Environment.OSVersion}, {Device.Memory} MB, {Device.Graphics}";
        string about = $"{App.ProductName} {App.Version} on {machine}";
        string before;
        Log.Flush();
        lock (last)
            before = string.Join('\n', last);
        string sorry = $"{App.ProductName} stopped because of a mistake in the game.";
        try
        {
            Files.Write(name, $"{about}\n\n{crash}\n\nBefore that:\n{before}\n");
            LastWords.Say($"{sorry} What happened is written in\n{Path.Combine(Files.Folder, name)}");
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            LastWords.Say($"{sorry}\n{about}\n{crash}");
        }
    }
}
