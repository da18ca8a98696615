using System.Globalization;

namespace Duskline.Framework;

/// <summary>Addresses that come with adverts: strangers wrote them.</summary>
static class AdAddress
{
    const int MostBytes = 1 << 16;

    /// <summary>Tells the server what became of an advert. Nobody waits for the answer.</summary>
    /// <param name="clip">Brings the addresses.</param>
    /// <param name="moment">One of those that <see cref="AdClip"/> names.</param>
    /// <param name="errorCode">As the open form numbers them.</param>
    public static void Call(AdClip clip, string moment, int errorCode = 0)
    {
        foreach (var address in clip.Calls.GetValueOrDefault(moment) ?? [])
            Web.Send(
                new(Fill(address, errorCode))
                {
                    TimeOut = 10,
                    MostBytes = MostBytes,
                    FollowsRedirects = false,
                }
            );
    }

    static string Fill(string address, int errorCode)
    {
        var now = World.Clock.GetUtcNow();
        var number = (now.Ticks / 10 % 100_000_000).ToString("D8", CultureInfo.InvariantCulture);
        var time = now.ToString("yyyy-MM-ddTHH:mm:ssZ", CultureInfo.InvariantCulture);
        return address
            .Replace("[ERRORCODE]", NumberText.Of(errorCode))
            .Replace("[CACHEBUSTING]", number)
            .Replace("[TIMESTAMP]", Uri.EscapeDataString(time));
    }
}
