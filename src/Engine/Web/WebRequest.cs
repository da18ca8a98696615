using System.Text;

namespace Duskline.Engine;

/// <summary>What a request asks of the server.</summary>
public enum WebMethod
{
    Get,
    Post,
    Head,
    Put,
    Delete,
}

/// <summary>What to ask a server.</summary>
public sealed class WebRequest(string address, WebMethod method = WebMethod.Get)
{
    public string Address => address;
    public WebMethod Method => method;
    public Dictionary<string, string> Headers { get; } = [];
    public byte[]? Body { get; set; }

    /// <summary>Real seconds for the whole answer; 0 waits for ever.</summary>
    public float TimeOut { get; set; } = 30;

    /// <summary>A longer answer is cut off and counts as a bad one; 0 takes any.</summary>
    public int MostBytes { get; set; }

    /// <summary>
    /// Off: a server that sends us elsewhere gets no further, and its answer counts as an error.
    /// </summary>
    public bool FollowsRedirects { get; set; } = true;

    /// <summary>The body as UTF-8.</summary>
    public string Text
    {
        set => Body = Encoding.UTF8.GetBytes(value);
    }
}

/// <summary>How a request ended.</summary>
public enum WebResult
{
    /// <summary>No answer yet.</summary>
    Waiting,
    Success,
    NoConnection,
    TimedOut,

    /// <summary>The server answered that it didn't do it: any status but those from 200 to 299.</summary>
    HttpError,

    /// <summary>What came is no proper answer.</summary>
    BadAnswer,
}
