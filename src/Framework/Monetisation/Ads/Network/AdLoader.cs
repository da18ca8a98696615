namespace Duskline.Framework;

/// <summary>
/// Keeps one advert of a format ready. Loads behind the game's back, and tries again ever more rarely.
/// </summary>
sealed class AdLoader(AdFormat format)
{
    // Waits 2, 4, 8 ... seconds, at last 64.
    const int MostDoublings = 6;

    AdClip? ready;
    bool isLoading;
    int failures,
        nextPage;

    /// <summary>With true when one has come, with false when there is none.</summary>
    public event Action<bool>? Loaded;

    public bool IsReady => ready is not null;

    static KVR_AdsConfig? Rules => KVR_AdsConfig.Instance;

    AdOptions? Unit =>
        format switch
        {
            AdFormat.Banner => Rules?.BannerAdOptions,
            AdFormat.Mrec => Rules?.MrecAdOptions,
            AdFormat.Interstitial => Rules?.InterstitialAdOptions,
            _ => Rules?.RewardedAdOptions,
        };

    public string UnitId => Unit?.GetAdUnitId() ?? "";

    /// <summary>Hands it out and begins to load the next.</summary>
    public AdClip? Take()
    {
        var taken = ready;
        ready = null;
        if (taken is not null)
            Load();
        return taken;
    }

    public void Load()
    {
        if (!isLoading && ready is null && Unit is { } unit && unit.IsIdValid())
            _ = LoadNow(unit);
    }

    async Task LoadNow(AdOptions unit)
    {
        isLoading = true;
        // Never inside the call that asked: who hears of it may ask again at once, and again without end.
        await Task.Yield();
        try
        {
            ready = await Find(unit);
        }
        catch (Exception e)
        {
            Rules?.DebugLogException(e);
        }
        isLoading = false;
        failures = ready is null ? failures + 1 : 0;
        Loaded.Raise(ready is not null);
        if (ready is null && KVR_Ads.Instance.OrNull() is { } ads)
            ads.Run(MediationAdsProvider.CallWithDelay(1 << Math.Min(failures, MostDoublings), Load));
    }

    async Task<AdClip?> Find(AdOptions unit)
    {
        // Nobody is asked for what will not be shown.
        if (Rules is not { adsEnabled: true } || AdNetworkConfig.Instance is not { } network)
            return null;
        if (network.serverAddress.Trim() != "")
        {
            var reply = await AdServer.Ask(network.serverAddress, format, unit, network.answerSeconds);
            if (reply.Answered)
                return reply.Clip;
        }
        return OwnPage(network);
    }

    AdClip? OwnPage(AdNetworkConfig network)
    {
        var pages = network.PagesFor(format);
        if (pages.Count == 0)
            return null;
        var page = pages[nextPage++ % pages.Count];
        return new()
        {
            Id = page.page.Key,
            Title = page.title,
            Network = App.ProductName,
            Seconds = page.seconds,
            Page = page.page,
        };
    }
}
