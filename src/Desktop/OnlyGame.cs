using Microsoft.Win32.SafeHandles;

namespace Duskline.Desktop;

/// <summary>
/// Holds the data folder for one game at a time: two would write over each other's progress. The system lets go of it
/// when the program ends, however it ends.
/// </summary>
sealed class OnlyGame : IDisposable
{
    const string Name = "in_use.lock";

    readonly SafeFileHandle? held;

    /// <summary>Why the folder could not be held though no other game has it. One can play all the same.</summary>
    public string? Problem { get; }

    /// <summary>Another game has the folder.</summary>
    public bool IsSecond { get; }

    public OnlyGame(string folder)
    {
        try
        {
            Directory.CreateDirectory(folder);
            // Its being there says nothing: after a crash it stays.
            held = File.OpenHandle(
                Path.Combine(folder, Name),
                FileMode.OpenOrCreate,
                FileAccess.ReadWrite,
                FileShare.None
            );
        }
        catch (IOException failure) when (failure.HResult == HeldByAnother)
        {
            IsSecond = true;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Problem = failure.Message;
        }
    }

    /// <summary>What each system says of a file that is open elsewhere.</summary>
    static int HeldByAnother =>
        OperatingSystem.IsWindows() ? unchecked((int)0x80070020)
        : OperatingSystem.IsMacOS() ? 35
        : 11;

    public void Dispose() => held?.Dispose();
}
