using System.Net.NetworkInformation;

namespace Duskline.Engine;

/// <summary>Requests to servers. Answers come on the main thread, in a later frame.</summary>
public static class Web
{
    const int LongestAddress = 4096;

    /// <summary>A blank address sends nothing and fails.</summary>
    public static WebCall Send(WebRequest request) => World.Current.System<WebSystem>().Send(request);

    /// <summary>Whether this machine has a network at all; a server may still be out of reach.</summary>
    public static bool Online
    {
        get => World.Current.System<WebSystem>().Online ?? NetworkInterface.GetIsNetworkAvailable();
    }

    /// <summary>
    /// Nobody on the way can read or change what goes there: https, or a server on this machine. To be asked
    /// before anything secret is sent, and of every address that a stranger wrote.
    /// </summary>
    public static bool IsPrivate(string address) =>
        address.Length <= LongestAddress
        && Uri.TryCreate(address, UriKind.Absolute, out var uri)
        && (uri.Scheme == Uri.UriSchemeHttps || uri.Scheme == Uri.UriSchemeHttp && uri.IsLoopback);
}
