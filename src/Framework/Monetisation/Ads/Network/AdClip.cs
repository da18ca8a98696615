namespace Duskline.Framework;

/// <summary>
/// One advert, loaded and ready: a page of the game's own, or a picture that the ad server sent.
/// </summary>
public sealed class AdClip
{
    // What addresses are called for, as the answer names it.
    internal const string Impression = "impression",
        Start = "start",
        FirstQuartile = "firstQuartile",
        Midpoint = "midpoint",
        ThirdQuartile = "thirdQuartile",
        Complete = "complete",
        Skip = "skip",
        Click = "click",
        Error = "error";

    public string Id = "";
    public string Title = "";
    public string Network = "";

    /// <summary>How long it runs.</summary>
    public float Seconds = 8;

    /// <summary>Until an interstitial can be closed.</summary>
    public float SkipSeconds = 4;
    public AssetRef<Template> Page;
    public Bitmap? Picture;

    /// <summary>Opened by a press on the advert; blank = it cannot be pressed.</summary>
    public string Link = "";

    /// <summary>What one showing earns.</summary>
    public double Revenue;

    /// <summary>Whom to tell what became of it: addresses by moment.</summary>
    public Dictionary<string, List<string>> Calls = [];
}
