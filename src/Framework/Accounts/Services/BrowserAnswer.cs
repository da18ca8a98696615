/*
 * Runs a small HTTP listener on the loopback address for the length of one browser sign-in. The
 * constructor binds the port, settles the address and starts Serve, which hands each connection to
 * a Talk of its own. The first GET for the expected path completes Query with its query string,
 * while other requests get a 404 and the wait goes on. Disposing stops the listener, which ends
 * the loop and cancels Query if nothing has come.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace quillmoor.loginmanager.runtime;

/// <summary>
/// Waits on this machine for the one page by which the browser comes back from a sign-in. Nobody else's machine can
/// reach it, and everything but that page is refused.
/// </summary>
sealed class BrowserAnswer : IDisposable
{
    const int LongestRequest = 8192;

    /// <summary>Browsers open connections ahead and say nothing on them.</summary>
    static readonly TimeSpan patience = TimeSpan.FromSeconds(10);

    readonly TcpListener listener;
    /// <summary>
    /// Without this option, whoever awaits Query could run on inside TrySetResult, while Talk still
    /// holds the connection.
    /// </summary>
    readonly TaskCompletionSource<string> query = new(TaskCreationOptions.RunContinuationsAsynchronously);
    readonly string path;
    readonly string page;

    /// <summary>Where the browser has to go.</summary>
    public string Address { get; }

    /// <param name="address">On this machine. Port 0 takes any that is free.</param>
    /// <param name="words">What the player then reads in his browser.</param>
    public BrowserAnswer(string address, string words)
    {
        if (
            !Uri.TryCreate(address, UriKind.Absolute, out var uri)
            || uri.Scheme != Uri.UriSchemeHttp
            || !uri.IsLoopback
        )
            throw new AccountServiceException(
                ServiceFailure.NoAnswer,
                "The browser can only come back to an http address on this machine"
            );
        // Only a literal such as [::1] listens on IPv6; the name localhost gets 127.0.0.1.
        var home = uri.HostNameType == UriHostNameType.IPv6 ? IPAddress.IPv6Loopback : IPAddress.Loopback;
        listener = new(home, uri.Port);
        try
        {
            listener.Start();
        }
        catch (SocketException taken)
        {
            throw new AccountServiceException(
                ServiceFailure.NoAnswer,
                $"The browser cannot come back: {taken.Message}"
            );
        }
        path = uri.AbsolutePath;
        page = words;
        Address = new UriBuilder(uri) { Port = ((IPEndPoint)listener.LocalEndpoint).Port }
            .Uri
            .AbsoluteUri;
        // Comes last, since Talk reads the path and the page.
        _ = Task.Run(Serve);
    }

    /// <summary>What the browser brings, as it stands behind the question mark.</summary>
    public Task<string> Query => query.Task;

    async Task Serve()
    {
        try
        {
            while (true)
            {
                var caller = await listener.AcceptTcpClientAsync();
                // Not awaited: a silent connection would otherwise hold up the real one behind it.
                _ = Talk(caller);
            }
        }
        catch (Exception closed)
            when (closed is SocketException or ObjectDisposedException or InvalidOperationException)
        {
            // Changes nothing once an answer is in; otherwise the waiter gets an
            // OperationCanceledException.
            query.TrySetCanceled();
        }
    }

    async Task Talk(TcpClient caller)
    {
        using (caller)
            try
            {
                // One time limit covers reading and writing together.
                using var limit = new CancellationTokenSource(patience, TimeProvider.System);
                var stream = caller.GetStream();
                var target = TargetOf(await Read(stream, limit.Token));
                // The path must match exactly, case included: /callback?code=a passes for
                // /callback, but /callback/ does not.
                bool isOurs = target is not null && target.Split('?', 2)[0] == path;
                await stream.WriteAsync(
                    isOurs ? Page("200 OK", page) : Page("404 Not Found", ""),
                    limit.Token
                );
                await stream.FlushAsync(limit.Token);
                caller.Client.Shutdown(SocketShutdown.Send);
                // Set only after the page has gone out: if writing fails, Query stays open for
                // another try. From /callback?code=a&state=b it gets code=a&state=b, and without a
                // question mark an empty text.
                if (isOurs)
                    query.TrySetResult(target!.Split('?', 2) is [_, var words] ? words : "");
            }
            catch (Exception broken)
                when (broken
                        is IOException
                            or SocketException
                            or OperationCanceledException
                            or ObjectDisposedException
                ) { }
    }

    /// <summary>Up to the empty line that ends a request without a body.</summary>
    static async Task<string> Read(NetworkStream stream, CancellationToken limit)
    {
        var bytes = new byte[LongestRequest];
        int length = 0;
        // A request may come in pieces, so all bytes so far are searched each time. It also ends
        // when the browser closes its side or the buffer is full.
        while (length < bytes.Length)
        {
            int count = await stream.ReadAsync(bytes.AsMemory(length), limit);
            length += count;
            if (count == 0 || bytes.AsSpan(0, length).IndexOf("\r\n\r\n"u8) >= 0)
                break;
        }
        return Encoding.ASCII.GetString(bytes, 0, length);
    }

    /// <summary>
    /// "GET /callback HTTP/1.1" has three parts and gives /callback; another method or shape gives
    /// null, and so a 404.
    /// </summary>
    static string? TargetOf(string request) =>
        request.Split("\r\n", 2)[0].Split(' ') is ["GET", var target, _] ? target : null;

    static byte[] Page(string status, string words)
    {
        var safe = WebUtility.HtmlEncode(words);
        var body = Encoding.UTF8.GetBytes(
            $"""
            <!doctype html><meta charset="utf-8"><title>{App.ProductName}</title>
            <body style="background:#11131D;color:#F4ECDD;font:24px sans-serif;text-align:center;padding-top:30vh">{safe}
            """
        );
        // Content-Length counts the encoded bytes, not the characters, so the body has to be built
        // first.
        var head =
            $"HTTP/1.1 {status}\r\nContent-Type: text/html; charset=utf-8\r\nContent-Length: {body.Length}\r\n"
            + "Cache-Control: no-store\r\nReferrer-Policy: no-referrer\r\nConnection: close\r\n\r\n";
        return [.. Encoding.ASCII.GetBytes(head), .. body];
    }

    public void Dispose() => listener.Dispose();
}
