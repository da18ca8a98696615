using System.Collections.Concurrent;
using System.Net;
using System.Text;
using Duskline.Tests;

namespace Duskline.Framework.Tests;

/// <summary>An ad server on this machine that answers as badly as the test wants.</summary>
sealed class LocalAdServer(string mood) : LoopbackServer
{
    readonly byte[] picture = File.ReadAllBytes(Path.Combine(ContentFolder.Path!, "pictures/danger.png"));

    /// <summary>All that was asked for, in order.</summary>
    public readonly ConcurrentQueue<string> Heard = new();

    protected override void Answer(HttpListenerContext call)
    {
        var path = call.Request.RawUrl!;
        Heard.Enqueue(path);
        var answer = path switch
        {
            "/picture" => picture,
            _ when path.StartsWith("/ads", StringComparison.Ordinal) => Encoding.UTF8.GetBytes(
                Advert(call.Response)
            ),
            _ => [],
        };
        if (mood == "hangs" && path != "/picture")
            return;
        call.Response.Close(answer, willBlock: true);
    }

    string Advert(HttpListenerResponse response)
    {
        switch (mood)
        {
            case "refuses":
                response.StatusCode = 503;
                return "no";
            case "sends elsewhere":
                response.Redirect(Address + "ads-elsewhere");
                return "";
            case "has nothing":
                return "<VAST version=\"4.2\"/>";
            case "sends rubbish":
                return "<html><body>Sign in to this network";
            case "swells":
                return "<!DOCTYPE x [<!ENTITY a \"aaaaaaaaaa\"><!ENTITY b \"&a;&a;&a;&a;&a;&a;&a;&a;\">]><VAST>&b;</VAST>";
            case "nests":
                return "<VAST>" + string.Concat(Enumerable.Repeat("<a>", 60_000));
            case "never ends":
                return "<VAST>" + new string(' ', 1 << 20);
            case "has only videos":
                return Vast("video/mp4", Address + "video");
            case "points outside":
                return Vast("image/png", "http://example.invalid/picture");
            default:
                return Vast("image/png", Address + "picture");
        }
    }

    string Vast(string type, string media) =>
        $"""
        <?xml version="1.0" encoding="UTF-8"?>
        <VAST version="4.2" xmlns="http://www.iab.com/VAST">
          <Ad id="lamp"><InLine>
            <AdSystem>Street Lights</AdSystem><AdTitle>A &lt;b&gt;lamp&lt;/b&gt;</AdTitle>
            <Impression><![CDATA[ {Address}seen ]]></Impression>
            <Error>{Address}error?code=[ERRORCODE]</Error>
            <Pricing model="CPM" currency="USD">4.00</Pricing>
            <Creatives><Creative><Linear skipoffset="50%">
              <Duration>00:00:04</Duration>
              <TrackingEvents>
                <Tracking event="midpoint">{Address}half</Tracking>
                <Tracking event="complete">{Address}end</Tracking>
                <Tracking event="skip">{Address}left</Tracking>
              </TrackingEvents>
              <MediaFiles><MediaFile type="{type}" width="640" height="360">{media}</MediaFile></MediaFiles>
            </Linear></Creative></Creatives>
          </InLine></Ad>
        </VAST>
        """;
}
