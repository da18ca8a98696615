using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Duskline.Tests;

/// <summary>A server on this machine, as a test wants it.</summary>
public abstract class LoopbackServer : IDisposable
{
    readonly HttpListener listener = new();

    /// <summary>Ends with a slash.</summary>
    public string Address { get; }

    /// <param name="address">Several can share a port, each below a path of its own. Without one it finds a free
    /// port.</param>
    protected LoopbackServer(string? address = null)
    {
        Address = address ?? $"http://127.0.0.1:{FreePort()}/";
        listener.Prefixes.Add(Address);
        listener.Start();
        _ = Serve();
    }

    public static int FreePort()
    {
        using var free = new TcpListener(IPAddress.Loopback, 0);
        free.Start();
        return ((IPEndPoint)free.LocalEndpoint).Port;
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

    protected static void Reply(
        HttpListenerContext call,
        int status,
        string text,
        string type = "application/json"
    )
    {
        call.Response.StatusCode = status;
        call.Response.ContentType = type + "; charset=utf-8";
        call.Response.Close(Encoding.UTF8.GetBytes(text), willBlock: true);
    }

    protected static string BodyOf(HttpListenerContext call)
    {
        using var reader = new StreamReader(call.Request.InputStream);
        return reader.ReadToEnd();
    }

    public void Dispose()
    {
        listener.Close();
        GC.SuppressFinalize(this);
    }
}
