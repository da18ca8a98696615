using System.Net;

namespace Duskline.Tests;

/// <summary>One text for everybody who asks.</summary>
public sealed class ValueServer(string text, string? address = null) : LoopbackServer(address)
{
    protected override void Answer(HttpListenerContext call) => Reply(call, 200, text);
}
