/*
 * Sends requests to a small server on this machine and checks what the WebCall reports. The server
 * picks its answer by path and notes what it heard. A call ends inside a frame of the world, so
 * each test makes a World first, and Finish alternates short sleeps with frames until the call is
 * done. Waiting without frames would not finish a call.
 */
using System.Net;
using Duskline.Tests;

namespace Duskline.Engine.Tests;

public class WebTests
{
    /// <summary>Says hello, but at some addresses something else.</summary>
    sealed class Server : LoopbackServer
    {
        public readonly List<string> Heard = [];

        protected override void Answer(HttpListenerContext call)
        {
            var (request, response) = (call.Request, call.Response);
            using var reader = new StreamReader(request.InputStream);
            // The test's thread is busy waiting while the server answers, so the list is shared
            // between threads.
            lock (Heard)
                Heard.Add($"{request.HttpMethod} {request.Headers["X-Key"]} {reader.ReadToEnd()}");
            // Left without closing the response, so the client waits until its own time runs out.
            if (request.RawUrl == "/slow")
                return;
            response.StatusCode = request.RawUrl == "/lost" ? 404 : 200;
            // Redirect replaces the status 200 set above with 302.
            if (request.RawUrl == "/moved")
                response.Redirect(Address);
            // An answer to HEAD must not have a body.
            if (request.HttpMethod != "HEAD")
                response.OutputStream.Write("héllo"u8);
            response.Close();
        }
    }

    /// <summary>Real time passes for the network, one frame at a time for the game.</summary>
    static WebCall Finish(WebCall call)
    {
        // Gives up after 1000 rounds, at least 5 s, and returns the call unfinished, so the
        // caller's check fails and the test does not hang.
        for (int i = 0; i < 1000 && !call.IsDone; i++)
        {
            Thread.Sleep(5);
            World.Current.Frame();
        }
        return call;
    }

    [Fact]
    public void Answers_come_in_a_later_frame_with_status_and_text()
    {
        using var server = new Server();
        _ = new World();
        var request = new WebRequest(server.Address, WebMethod.Put)
        {
            Text = "body",
            Headers = { ["X-Key"] = "k" },
        };
        var call = Web.Send(request);
        // Long enough for the answer to arrive, yet the call must not be done, because no frame
        // has passed.
        Thread.Sleep(100);
        Assert.False(call.IsDone);
        Finish(call);
        Assert.Equal((WebResult.Success, 200, "héllo"), (call.Result, call.Status, call.Text));
        Assert.Equal(["PUT k body"], server.Heard);
        Assert.Equal(WebResult.Success, Finish(Web.Send(new(server.Address, WebMethod.Head))).Result);
    }

    [Fact]
    public void Failures_say_what_went_wrong()
    {
        using var server = new Server();
        _ = new World();
        var lost = Finish(Web.Send(new(server.Address + "lost")));
        Assert.Equal((WebResult.HttpError, 404, "héllo"), (lost.Result, lost.Status, lost.Text));
        Assert.Equal(
            WebResult.TimedOut,
            Finish(Web.Send(new(server.Address + "slow") { TimeOut = 0.1f })).Result
        );
        Assert.Equal(WebResult.NoConnection, Finish(Web.Send(new("http://127.0.0.1:1/"))).Result);
        Assert.Equal(WebResult.BadAnswer, Finish(Web.Send(new("  "))).Result);
        // A failure carries an error text both when the server answered and when the address was
        // no address.
        Assert.All([lost.Error, Finish(Web.Send(new("no address"))).Error], Assert.NotNull);
    }

    [Fact]
    public void Careful_requests_take_no_long_answer_and_go_nowhere_else()
    {
        using var server = new Server();
        _ = new World();
        WebResult Ask(string path, int most, bool redirects) =>
            Finish(
                Web.Send(new(server.Address + path) { MostBytes = most, FollowsRedirects = redirects })
            ).Result;

        // "héllo" has five letters but six bytes in UTF-8, so a limit of 6 just lets it through
        // and 5 does not.
        Assert.Equal(WebResult.Success, Ask("", 6, false));
        Assert.Equal(WebResult.BadAnswer, Ask("", 5, false));
        Assert.Equal(WebResult.Success, Ask("moved", 6, true));
        // Without following, the 302 itself is the answer and counts as an HTTP error.
        Assert.Equal(WebResult.HttpError, Ask("moved", 6, false));
    }

    sealed class Asker : Component
    {
        public WebCall? Call;

        public IEnumerator<Wait> Ask(string address)
        {
            // Stopping the routine disposes of the enumerator, which leaves this using and so ends
            // the request.
            using var call = Call = Web.Send(new(address));
            yield return Wait.For(call);
        }
    }

    [Fact]
    public void Stopped_routine_frees_its_request()
    {
        using var server = new Server();
        _ = new World();
        var asker = World.New("Asker").Add<Asker>();
        var routine = asker.Run(asker.Ask(server.Address + "slow"));
        // Run goes as far as the first yield at once, so Call is already set here.
        Assert.False(asker.Call!.IsDone);
        routine.Stop();
        Assert.True(asker.Call.IsDone);
    }

    /// <summary>
    /// Https may go to any host, plain http just to this machine. Other schemes and addresses
    /// without a host are refused, even on 127.0.0.1.
    /// </summary>
    [Theory]
    [InlineData("https://shop.example/buy", true)]
    [InlineData("http://127.0.0.1:8080/", true)]
    [InlineData("http://localhost/", true)]
    [InlineData("http://shop.example/buy", false)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("ftp://127.0.0.1/", false)]
    [InlineData("/buy", false)]
    [InlineData("", false)]
    public void Secrets_travel_only_where_nobody_can_read_them(string address, bool isPrivate) =>
        Assert.Equal(isPrivate, Web.IsPrivate(address));
}
