namespace Duskline.Framework;

/// <summary>
/// Where adverts come from, how long the game waits for them, and the pages that it brings itself.
/// </summary>
public sealed class AdNetworkConfig : KVR_Config
{
    /// <summary>A page of the game about itself.</summary>
    public sealed class HouseAd
    {
        public string title = "";
        public AssetRef<Template> page;
        public float seconds = 8;
    }

    /// <summary>
    /// Answers with VAST, the open form for adverts. Only https, or http on this machine. Blank = the game
    /// shows its own pages; they also stand in while the server does not answer.
    /// </summary>
    public string serverAddress = "";

    /// <summary>
    /// Real seconds for an answer, and again for its picture. Loading never holds the game up.
    /// </summary>
    public float answerSeconds = 5;

    /// <summary>A banner gives way to the next after this time.</summary>
    public float bannerSeconds = 30;

    public List<HouseAd> banners = [];
    public List<HouseAd> rectangles = [];

    /// <summary>Full-screen ones, for interstitials and rewarded videos.</summary>
    public List<HouseAd> clips = [];

    // What adverts are shown in.
    public AssetRef<Template> stage;
    public AssetRef<Template> banner;
    public AssetRef<Template> rectangle;

    public static AdNetworkConfig? Instance => Instance<AdNetworkConfig>();

    internal List<HouseAd> PagesFor(AdFormat format) =>
        format switch
        {
            AdFormat.Banner => banners,
            AdFormat.Mrec => rectangles,
            _ => clips,
        };
}
