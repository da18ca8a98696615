using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Duskline.Engine;

/// <summary>The machine that the game runs on.</summary>
public static class Device
{
    public static string Name => Environment.MachineName;
    public static string Model => RuntimeInformation.OSArchitecture.ToString();

    /// <summary>Set by the window once it knows.</summary>
    public static string Graphics { get; set; } = "";
    public static string Platform =>
        OperatingSystem.IsWindows() ? "Windows"
        : OperatingSystem.IsMacOS() ? "macOS"
        : "Linux";
    public static int MemoryMB => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    /// <summary>0 to 1, or -1 without a battery.</summary>
    public static float Battery => -1;

    /// <summary>The same at every start on this machine; null if the system tells none.</summary>
    public static string? Id => null;

    /// <summary>Only web and mail addresses; everything else is refused with a warning.</summary>
    public static bool OpenLink(string address)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme is not ("http" or "https" or "mailto"))
        {
            Log.Warning($"Not a web address: '{address}'");
            return false;
        }
        try
        {
            Process.Start(new ProcessStartInfo(uri.AbsoluteUri) { UseShellExecute = true })?.Dispose();
            return true;
        }
        catch (Exception failure)
        {
            Log.Warning($"The browser could not be opened: {failure.Message}");
            return false;
        }
    }
}
