using System.Net;

namespace Duskline.Engine;

/// <summary>Talks to servers, on any thread.</summary>
static class WebClient
{
    static readonly HttpClient client = Make(redirects: true),
        direct = Make(redirects: false);

    // No cookies: they would let a server know the player again, whether he agreed to that or not.
    static HttpClient Make(bool redirects) =>
        new(
            new SocketsHttpHandler
            {
                AutomaticDecompression = DecompressionMethods.All,
                AllowAutoRedirect = redirects,
                UseCookies = false,
            }
        )
        {
            Timeout = Timeout.InfiniteTimeSpan,
        };

    public static async Task<WebAnswer> Ask(WebRequest request, CancellationToken aborted)
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(aborted);
        if (request.TimeOut > 0)
            limit.CancelAfter(TimeSpan.FromSeconds(request.TimeOut));
        try
        {
            using var message = MessageFor(request);
            var sender = request.FollowsRedirects ? client : direct;
            using var response = await sender.SendAsync(
                message,
                HttpCompletionOption.ResponseHeadersRead,
                limit.Token
            );
            if (await Read(response.Content, request.MostBytes, limit.Token) is not { } bytes)
                return new(
                    WebResult.BadAnswer,
                    Error: $"The answer is longer than {request.MostBytes} bytes"
                );
            int status = (int)response.StatusCode;
            return response.IsSuccessStatusCode
                ? new(WebResult.Success, status, bytes) { Headers = HeadersOf(response) }
                : new(WebResult.HttpError, status, bytes, $"HTTP {status} {response.ReasonPhrase}");
        }
        catch (OperationCanceledException)
        {
            return new(WebResult.TimedOut, Error: "Request timed out");
        }
        catch (HttpRequestException failure)
        {
            bool unreadable =
                failure.HttpRequestError
                is HttpRequestError.InvalidResponse
                    or HttpRequestError.ResponseEnded
                    or HttpRequestError.ConfigurationLimitExceeded;
            return new(unreadable ? WebResult.BadAnswer : WebResult.NoConnection, Error: failure.Message);
        }
        catch (Exception failure)
        {
            // An address or header that cannot be sent, or a body that is cut off.
            return new(WebResult.BadAnswer, Error: failure.Message);
        }
    }

    static Dictionary<string, string> HeadersOf(HttpResponseMessage response)
    {
        var headers = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        foreach (var (name, values) in response.Headers)
            headers[name] = string.Join(", ", values);
        return headers;
    }

    /// <summary>Counts what is unpacked, too: a small answer can swell.</summary>
    static async Task<byte[]?> Read(HttpContent from, int most, CancellationToken aborted)
    {
        if (most <= 0)
            return await from.ReadAsByteArrayAsync(aborted);
        using var stream = await from.ReadAsStreamAsync(aborted);
        using var kept = new MemoryStream();
        var piece = new byte[Math.Min(most, 1 << 16)];
        for (int count; (count = await stream.ReadAsync(piece, aborted)) > 0; )
        {
            if (kept.Length + count > most)
                return null;
            kept.Write(piece, 0, count);
        }
        return kept.ToArray();
    }

    static HttpRequestMessage MessageFor(WebRequest request)
    {
        var message = new HttpRequestMessage(
            new HttpMethod(request.Method.ToString().ToUpperInvariant()),
            request.Address
        );
        if (request.Body is { } body)
            message.Content = new ByteArrayContent(body);
        foreach (var (name, value) in request.Headers)
            if (!message.Headers.TryAddWithoutValidation(name, value))
                message.Content?.Headers.TryAddWithoutValidation(name, value);
        return message;
    }
}
