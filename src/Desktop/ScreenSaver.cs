using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Duskline.Desktop;

/// <summary>
/// Keeps the screen from going dark while the game is in front: who watches a fight touches neither mouse nor
/// keys.
/// </summary>
sealed partial class ScreenSaver : IDisposable
{
    // Windows: until further notice, the display is needed.
    const uint Continuous = 0x80000000,
        DisplayNeeded = 2;

    bool off;
    nint screen;
    Process? macTool;

    /// <summary>Call it once a frame.</summary>
    public void Hold(bool wanted)
    {
        if (wanted == off)
            return;
        off = wanted;
        try
        {
            if (OperatingSystem.IsWindows())
                _ = SetThreadExecutionState(off ? Continuous | DisplayNeeded : Continuous);
            else if (OperatingSystem.IsMacOS())
                HoldMac();
            else
                HoldLinux();
        }
        catch (Exception missing) when (missing is DllNotFoundException or Win32Exception)
        {
            // Then the player's own settings decide, as for any other program.
        }
    }

    void HoldMac()
    {
        if (off)
            macTool = Process.Start("caffeinate", ["-d", "-w", $"{Environment.ProcessId}"]);
        else
            macTool?.Kill();
    }

    void HoldLinux()
    {
        if (screen == 0)
            screen = XOpenDisplay(0);
        if (screen == 0)
            return;
        XScreenSaverSuspend(screen, off ? 1 : 0);
        _ = XFlush(screen);
    }

    public void Dispose() => Hold(false);

    [LibraryImport("kernel32")]
    private static partial uint SetThreadExecutionState(uint state);

    [LibraryImport("libX11.so.6")]
    private static partial nint XOpenDisplay(nint name);

    [LibraryImport("libX11.so.6")]
    private static partial int XFlush(nint screen);

    [LibraryImport("libXss.so.1")]
    private static partial void XScreenSaverSuspend(nint screen, int suspend);
}
