using System.Net.Sockets;

namespace Duskline.Desktop;

/// <summary>Whether there is a screen to open a window on.</summary>
static class Display
{
    /// <summary>
    /// Says why no window can open, or null. Asked first, because the window library crashes without a
    /// display.
    /// </summary>
    public static string? Missing()
    {
        if (!OperatingSystem.IsLinux())
            return null;
        string name = Environment.GetEnvironmentVariable("DISPLAY") ?? "";
        if (name == "")
            return "There is no screen here to open a window on (DISPLAY is not set).";
        return Answers(name) ? null : $"The screen {name} does not answer, so no window can open.";
    }

    static bool Answers(string name)
    {
        int colon = name.LastIndexOf(':');
        if (colon < 0 || !int.TryParse(name[(colon + 1)..].Split('.')[0], out int number))
            return false;
        string host = name[..colon];
        if (host is "" or "unix")
            return Connects(new UnixDomainSocketEndPoint($"/tmp/.X11-unix/X{number}"), AddressFamily.Unix)
                || Connects(new UnixDomainSocketEndPoint($"\0/tmp/.X11-unix/X{number}"), AddressFamily.Unix);
        try
        {
            using var client = new TcpClient();
            return client.ConnectAsync(host, 6000 + number).Wait(2000);
        }
        catch (AggregateException)
        {
            return false;
        }
    }

    static bool Connects(System.Net.EndPoint end, AddressFamily family)
    {
        try
        {
            using var socket = new Socket(family, SocketType.Stream, ProtocolType.Unspecified);
            socket.Connect(end);
            return true;
        }
        catch (SocketException)
        {
            return false;
        }
    }
}
