using System.Runtime.InteropServices;

namespace Duskline.Desktop;

/// <summary>
/// A driver that draws on the processor asks for the same memory every frame and gives it back. The C library would
/// return it to the system each time, and getting it anew took a fifth of the frame.
/// </summary>
static partial class DriverMemory
{
    const int KeepAtMost = -1,
        AskForAtOnce = -2;

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int Set(int what, int bytes);

    public static void Keep()
    {
        if (!OperatingSystem.IsLinux())
            return;
        try
        {
            Set(KeepAtMost, 512 << 20);
            Set(AskForAtOnce, 32 << 20);
        }
        catch (EntryPointNotFoundException) { } // other C libraries keep it anyway, or have no such switch
    }
}
