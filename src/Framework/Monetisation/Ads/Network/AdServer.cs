using System.Xml;

namespace Duskline.Framework;

/// <summary>
/// Asks the configured server for adverts. Says who the player is only if he has agreed to that.
/// </summary>
static class AdServer
{
    const string IdKey = "KVR_Ads_AdvertisingId";
    const int MostPictureBytes = 4 << 20,
        WidestPicture = 2048;

    // How the open form numbers what can go wrong.
    const int NoPicture = 403,
        PictureNotLoaded = 401;

    /// <param name="Answered">Also when the server had nothing to show.</param>
    /// <param name="Clip">Ready to be shown.</param>
    public readonly record struct Reply(bool Answered, AdClip? Clip = null);

    /// <summary>Comes back within twice the given seconds, whatever the server does.</summary>
    public static async Task<Reply> Ask(string server, AdFormat format, AdOptions? unit, float seconds)
    {
        if (!Web.IsPrivate(server))
            return Failed("its address must begin with https://");
        var call = await Send(Address(server, format, unit), seconds, VastReader.MostBytes);
        if (!call.Succeeded)
            return Failed(call.Error);
        if (call.Bytes.Length == 0)
            return new(true);
        VastReader.Answer answer;
        try
        {
            answer = await Task.Run(() => VastReader.Read(call.Bytes, format));
        }
        catch (XmlException e)
        {
            return Failed(e.Message);
        }
        if (answer.Clip is not { } clip)
            return new(true);
        if (answer.Picture == "")
            return Unusable(clip, NoPicture, "its advert has no picture that the game can show");

        var picture = await Send(answer.Picture, seconds, MostPictureBytes);
        clip.Picture = picture.Succeeded
            ? await Task.Run(() => Bitmap.Read(picture.Bytes, WidestPicture))
            : null;
        return clip.Picture is null
            ? Unusable(clip, PictureNotLoaded, picture.Error ?? "its picture cannot be read")
            : new(true, clip);
    }

    static WebCall Send(string address, float seconds, int most) =>
        Web.Send(new(address) { TimeOut = seconds, MostBytes = most, FollowsRedirects = false });

    static Reply Unusable(AdClip clip, int errorCode, string why)
    {
        AdAddress.Call(clip, AdClip.Error, errorCode);
        return Failed(why);
    }

    static Reply Failed(string? why)
    {
        KVR_AdsConfig.Instance?.DebugLogWarning($"Ad server: {why}");
        return default;
    }

    static string Address(string server, AdFormat format, AdOptions? unit)
    {
        var id = Identifier();
        return server
            + (server.Contains('?') ? '&' : '?')
            + $"unit={Uri.EscapeDataString(unit?.GetAdUnitId() ?? "")}&format={format.ToString().ToLowerInvariant()}"
            + (id is null ? "&lmt=1" : $"&lmt=0&ifa={id}");
    }

    /// <summary>
    /// A number of our own that means nothing elsewhere. Forgotten when the player takes his word back.
    /// </summary>
    static string? Identifier()
    {
        if (!KVR_DataUsage.MayIdentify)
        {
            PlayerPrefsKVR.DeleteKey(IdKey);
            return null;
        }
        var id = PlayerPrefsKVR.GetString(IdKey, "");
        if (id == "")
            PlayerPrefsKVR.SetString(IdKey, id = Guid.NewGuid().ToString());
        return id;
    }
}
