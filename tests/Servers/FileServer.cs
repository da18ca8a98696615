using System.Net;

namespace Duskline.Tests;

/// <summary>One file for everybody who asks.</summary>
public sealed class FileServer(string path, string? address = null) : LoopbackServer(address)
{
    protected override void Answer(HttpListenerContext call) =>
        call.Response.Close(File.ReadAllBytes(path), willBlock: true);
}
