using System.Runtime.InteropServices;

namespace Duskline.Desktop;

/// <summary>What the player has to know when there is no window (any more) to show it in.</summary>
static partial class LastWords
{
    const uint ErrorSign = 0x10;
    const uint NoteSign = 0x40;

    public static void Say(string text, bool isMistake = true)
    {
        (isMistake ? Console.Error : Console.Out).WriteLine(text);
        // Downloads for Windows bring no terminal along.
        if (OperatingSystem.IsWindows() && GetConsoleWindow() == 0)
            _ = MessageBox(0, text, App.ProductName, isMistake ? ErrorSign : NoteSign);
    }

    [LibraryImport("kernel32")]
    private static partial nint GetConsoleWindow();

    [LibraryImport("user32", EntryPoint = "MessageBoxW", StringMarshalling = StringMarshalling.Utf16)]
    private static partial int MessageBox(nint owner, string text, string title, uint kind);
}
