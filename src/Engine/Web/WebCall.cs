using System.Runtime.CompilerServices;
using System.Text;

namespace Duskline.Engine;

/// <summary>
/// A running request and its answer. Await it, ask <see cref="IsDone"/>, or wait for it in a routine; in a
/// <c>using</c> it also ends with the routine.
/// </summary>
public sealed class WebCall : IDisposable
{
    readonly TaskCompletionSource<WebCall> answer = new(TaskCreationOptions.RunContinuationsAsynchronously);
    readonly CancellationTokenSource abort = new();

    internal WebCall() { }

    public bool IsDone => Result != WebResult.Waiting;
    public bool Succeeded => Result == WebResult.Success;
    public WebResult Result { get; private set; }

    /// <summary>The server's number, or 0 if none came.</summary>
    public int Status { get; private set; }

    /// <summary>Why it failed, or null.</summary>
    public string? Error { get; private set; }
    public byte[] Bytes { get; private set; } = [];
    public string Text => Encoding.UTF8.GetString(Bytes);
    IReadOnlyDictionary<string, string>? headers;

    /// <summary>What the server says beside the answer, such as its "ETag"; null if it doesn't.</summary>
    public string? Header(string name) => headers?.GetValueOrDefault(name);

    internal CancellationToken Aborted => abort.Token;

    /// <summary>Ends a running request as not connected. Later it does nothing.</summary>
    public void Abort()
    {
        if (IsDone)
            return;
        abort.Cancel();
        Finish(new WebAnswer(WebResult.NoConnection, Error: "Request aborted"));
    }

    public void Dispose() => Abort();

    internal void Finish(WebAnswer from)
    {
        if (IsDone)
            return;
        (Result, Status, Error) = (from.Result, from.Status, from.Error);
        Bytes = from.Bytes ?? [];
        headers = from.Headers;
        answer.SetResult(this);
    }

    public TaskAwaiter<WebCall> GetAwaiter() => answer.Task.GetAwaiter();

    /// <summary>For routines: <c>yield return Wait.For(call)</c>.</summary>
    public static implicit operator Task(WebCall call) => call.answer.Task;
}

/// <summary>What came back, or why nothing did.</summary>
public sealed record WebAnswer(WebResult Result, int Status = 0, byte[]? Bytes = null, string? Error = null)
{
    /// <summary>By names in any case.</summary>
    public IReadOnlyDictionary<string, string>? Headers { get; init; }

    /// <summary>A proper answer with this text.</summary>
    public static WebAnswer Of(string text) => new(WebResult.Success, 200, Encoding.UTF8.GetBytes(text));
}
