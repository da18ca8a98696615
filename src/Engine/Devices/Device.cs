using System.Diagnostics;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using Microsoft.Win32;

namespace Duskline.Engine;

/// <summary>The machine that the game runs on.</summary>
public static partial class Device
{
    static readonly Lazy<string?> id = new(() => FindId() is { } found ? Hidden(found) : null);

    public static string Name => Environment.MachineName;

    /// <summary>System and processor: desktops have no model name that means anything.</summary>
    public static string Model => $"{RuntimeInformation.OSDescription} {RuntimeInformation.OSArchitecture}";

    /// <summary>The graphics card, once the window knows it.</summary>
    public static string Graphics { get; set; } = "";

    /// <summary>Set by the window, which alone knows the system's clipboard.</summary>
    public static Action<string>? Clipboard { private get; set; }

    /// <summary>Puts a text where other programs can paste it. Nothing happens without a window.</summary>
    public static void Copy(string text) => Clipboard?.Invoke(text);

    /// <summary>
    /// Opens an address in place of the system's browser and mail program, and says whether it could.
    /// </summary>
    public static Func<string, bool>? Browser { private get; set; }

    /// <summary>What the system has in all, in megabytes.</summary>
    public static int Memory => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    public static string Platform =>
        OperatingSystem.IsWindows() ? "Windows"
        : OperatingSystem.IsMacOS() ? "macOS"
        : "Linux";

    /// <summary>0 to 1, or −1 without a battery.</summary>
    public static float Battery
    {
        get
        {
            if (OperatingSystem.IsWindows())
                return GetSystemPowerStatus(out var power) && power.Percent <= 100
                    ? power.Percent / 100f
                    : -1;
            if (OperatingSystem.IsLinux() && Directory.Exists("/sys/class/power_supply"))
                foreach (var supply in Directory.GetDirectories("/sys/class/power_supply", "BAT*"))
                    if (int.TryParse(FirstLine(Path.Combine(supply, "capacity")), out int percent))
                        return percent / 100f;
            return -1;
        }
    }

    /// <summary>
    /// The same at every start on this machine, and of no use to other programs; null if the system tells
    /// none.
    /// </summary>
    public static string? Id => id.Value;

    /// <summary>
    /// Shows a web page or a new mail outside the game. Every other address is refused with a warning.
    /// </summary>
    public static bool OpenLink(string address)
    {
        if (
            !Uri.TryCreate(address, UriKind.Absolute, out var uri)
            || uri.Scheme is not ("http" or "https" or "mailto")
        )
        {
            Log.Warning($"Not a web address: '{address}'");
            return false;
        }
        if (Browser is not null)
            return Browser(uri.AbsoluteUri);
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

    static string? FindId() =>
        OperatingSystem.IsWindows()
            ? Registry.GetValue(@"HKEY_LOCAL_MACHINE\SOFTWARE\Microsoft\Cryptography", "MachineGuid", null)
                as string
            : FirstLine("/etc/machine-id");

    static string Hidden(string found) =>
        System.Convert.ToHexStringLower(
            SHA256.HashData(Encoding.UTF8.GetBytes($"{App.ProductName} {found}"))
        )[..32];

    static string? FirstLine(string path)
    {
        try
        {
            return File.ReadLines(path).FirstOrDefault();
        }
        catch (Exception missing) when (missing is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    [StructLayout(LayoutKind.Sequential)]
    struct Power
    {
        public byte OnMains,
            Flags,
            Percent,
            Saver;
        public int SecondsLeft,
            SecondsWhenFull;
    }

    [LibraryImport("kernel32")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool GetSystemPowerStatus(out Power power);
}
