/*
 * Sends requests to the account services and turns failures into an AccountServiceException whose
 * kind tells callers what to do. The Send that takes an address builds a text request, passes it
 * to the other Send and reads the answer as JSON. The other checks the address, sets the limits
 * and attaches the token; ObjectStore calls it directly, with a size limit of its own.
 */
using System.Text.Json;

namespace quillmoor.loginmanager.runtime;

/// <summary>Requests that carry something secret: to private addresses only, and nowhere else from there.</summary>
static class ServiceCall
{
    const int MostBytes = 1 << 16;
    const int Conflict = 409;

    /// <summary>Real seconds.</summary>
    internal static float Patience { get; set; } = 30;

    [OnReset]
    static void Forget() => Patience = 30;

    /// <summary>The answer, or an <see cref="AccountServiceException"/>.</summary>
    public static async Task<JsonTree> Send(
        string what,
        string address,
        WebMethod method = WebMethod.Get,
        string? body = null,
        string type = "application/json",
        string? token = null
    )
    {
        var request = new WebRequest(address, method) { MostBytes = MostBytes };
        if (body is not null)
        {
            request.Text = body;
            request.Headers["Content-Type"] = type;
        }
        var answer = await Send(what, request, token);
        try
        {
            // An empty body counts as an empty object, so a success without content isn't taken
            // for an unreadable answer.
            return Json.Tree(answer.Text is "" ? "{}" : answer.Text);
        }
        catch (JsonException)
        {
            throw new AccountServiceException(
                ServiceFailure.NoAnswer,
                $"{what}: the answer cannot be read",
                answer.Status
            );
        }
    }

    /// <summary>The same for answers of any kind; who asks says how long they may be.</summary>
    public static async Task<WebCall> Send(string what, WebRequest request, string? token)
    {
        if (!Web.IsPrivate(request.Address))
            throw new AccountServiceException(
                ServiceFailure.NoAnswer,
                $"{what}: its address is missing, or does not begin with https"
            );
        // A redirect could carry the token or the body to an address that was never checked.
        request.FollowsRedirects = false;
        request.TimeOut = Patience;
        if (token is not null)
            request.Headers["Authorization"] = $"Bearer {token}";
        var answer = await Web.Send(request);
        return answer.Succeeded
            ? answer
            : throw new AccountServiceException(Why(answer.Status), $"{what}: {answer.Error}", answer.Status);
    }

    /// <summary>
    /// 409 lies within the 4xx range, so it is matched first. The difference matters to
    /// BrowserAccount.Renew: Refused, as from 401, signs the player out, while NoAnswer, as from
    /// 503, leaves him signed in.
    /// </summary>
    static ServiceFailure Why(int status) =>
        status switch
        {
            Conflict => ServiceFailure.AlreadyLinked,
            >= 400 and < 500 => ServiceFailure.Refused,
            _ => ServiceFailure.NoAnswer,
        };
}
