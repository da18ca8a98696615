namespace Duskline.Desktop;

/// <summary>
/// Keeps the last lines of the log; after a crash they lie in a file that the player can send.
/// </summary>
sealed class CrashNote : ILogSink
{
    const int Lines = 80;
    readonly Queue<string> last = new(Lines);

    public void Write(LogLevel level, string text, object? context, string? category)
    {
        if (last.Count == Lines)
            last.Dequeue();
        last.Enqueue($"{DateTime.UtcNow:HH:mm:ss} {level} {text}");
    }

    /// <summary>Returns where the note lies.</summary>
    public string Leave(Exception crash)
    {
        string name = $"crash-{DateTime.UtcNow:yyyyMMdd-HHmmss}.txt";
        string about = $"{App.ProductName} {App.Version} on {Environment.OSVersion}";
        Files.Write(name, $"{about}\n\n{crash}\n\nBefore that:\n{string.Join('\n', last)}\n");
        return Path.Combine(Files.Folder, name);
    }
}
