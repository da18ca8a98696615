using System.Net.NetworkInformation;

namespace Duskline.Engine;

/// <summary>Requests to servers. Answers come on the main thread, in a later frame.</summary>
public static class Web
{
    /// <summary>A blank address sends nothing and fails.</summary>
    public static WebCall Send(WebRequest request) => World.Current.System<WebSystem>().Send(request);

    /// <summary>Whether this machine has a network at all; a server may still be out of reach.</summary>
    public static bool Online
    {
        get => World.Current.System<WebSystem>().Online ?? NetworkInterface.GetIsNetworkAvailable();
    }
}
