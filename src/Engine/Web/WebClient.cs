using System.Net;

namespace Duskline.Engine;

/// <summary>Talks to servers, on any thread.</summary>
static class WebClient
{
    static readonly HttpClient client = new(
        new SocketsHttpHandler { AutomaticDecompression = DecompressionMethods.All }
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
            using var response = await client.SendAsync(message, limit.Token);
            var bytes = await response.Content.ReadAsByteArrayAsync(limit.Token);
            int status = (int)response.StatusCode;
            return status < 400
                ? new(WebResult.Success, status, bytes)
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
