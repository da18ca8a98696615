using System.Net;
using System.Net.Sockets;

namespace Duskline.Tests;

/// <summary>A server that only this machine can reach. Each test says how it answers.</summary>
public abstract class LoopbackServer : IDisposable
{
    readonly HttpListener listener = new();

    /// <summary>Ends with a slash.</summary>
    public string Address { get; }

    protected LoopbackServer()
    {
        using (var free = new TcpListener(IPAddress.Loopback, 0))
        {
            free.Start();
            Address = $"http://127.0.0.1:{((IPEndPoint)free.LocalEndpoint).Port}/";
        }
        listener.Prefixes.Add(Address);
        listener.Start();
        _ = Serve();
    }

    async Task Serve()
    {
        while (listener.IsListening)
            try
            {
                Answer(await listener.GetContextAsync().ConfigureAwait(false));
            }
            catch (Exception e) when (e is HttpListenerException or ObjectDisposedException)
            {
                return;
            }
    }

    /// <summary>One request at a time. A response that is left open keeps the caller waiting.</summary>
    protected abstract void Answer(HttpListenerContext call);

    public void Dispose() => listener.Close();
}
