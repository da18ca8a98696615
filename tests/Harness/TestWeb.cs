namespace Duskline.Engine;

/// <summary>Answers requests as the test says. Without an answer there is no connection.</summary>
public sealed class TestWeb
{
    readonly List<(string Address, WebAnswer Answer)> answers = [];

    /// <summary>All requests so far.</summary>
    public List<WebRequest> Asked { get; } = [];

    /// <param name="address">Any part of it. The newest answer that fits counts.</param>
    public void Answer(string address, string text) => Answer(address, WebAnswer.Of(text));

    public void Answer(string address, WebAnswer answer) => answers.Add((address.TrimStart('…'), answer));

    internal WebAnswer Reply(WebRequest request)
    {
        Asked.Add(request);
        var (_, answer) = answers.FindLast(known => request.Address.Contains(known.Address));
        return answer
            ?? new WebAnswer(WebResult.NoConnection, Error: $"No test answer for {request.Address}");
    }
}
