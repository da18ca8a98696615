namespace Duskline.Framework;

/// <summary>A place beside the game, and the adverts that take turns there.</summary>
sealed class AdStand
{
    readonly AdFormat format;
    AdBoard? board;
    Routine? turns;
    string? tag;
    bool isWanted;

    public AdStand(AdFormat format)
    {
        this.format = format;
        Loader = new(format);
        Loader.Loaded += ShowLate;
    }

    public AdLoader Loader { get; }

    /// <summary>With the tag of the last show.</summary>
    public event Action<string?>? Clicked;
    public event Action<AdClip, string?>? Shown;

    public void Show(string? adTag)
    {
        tag = adTag;
        if (isWanted && board.OrNull() is { Object.Active: true })
            return;
        isWanted = true;
        Next();
    }

    public void Hide()
    {
        isWanted = false;
        turns?.Stop();
        board.OrNull()?.Hide();
    }

    /// <summary>It was asked for before it had come.</summary>
    void ShowLate(bool isLoaded)
    {
        if (isLoaded && isWanted && board.OrNull() is not { Object.Active: true })
            Next();
    }

    void Next()
    {
        if (!Loader.IsReady || AdNetworkConfig.Instance is not { } network || !TryMakeBoard(network))
            return;
        var clip = Loader.Take()!;
        if (format == AdFormat.Banner)
            board!.Show(clip, Rules?.BannerAdOptions, BannerAdOptions.BannerPosition.BottomCenter);
        else
            board!.Show(clip, Rules?.MrecAdOptions, BannerAdOptions.BannerPosition.Centered);
        board.StayOver(tag == KVR_Ads.SettingsTag ? RoomInSettings : null);
        Shown.Raise(clip, tag);
        turns?.Stop();
        turns = board.Run(TakeTurns(network.bannerSeconds));
    }

    IEnumerator<Wait> TakeTurns(float seconds)
    {
        yield return Wait.RealSeconds(seconds);
        yield return Wait.Until(() => Loader.IsReady);
        Next();
    }

    static KVR_AdsConfig? Rules => KVR_AdsConfig.Instance;

    [LiveOrNull]
    static Rect? RoomInSettings =>
        Here.Screens?.settingsManager.ShownPanel?.MrectTransform.OrNull();

    bool TryMakeBoard(AdNetworkConfig network)
    {
        if (board.Alive())
            return true;
        var key = format == AdFormat.Banner ? network.banner : network.rectangle;
        board = Assets.Load<Template>(key.Key)?.Instantiate().Get<AdBoard>();
        if (!board.Alive())
            return false;
        board.Object.SurviveLoads();
        board.Clicked += () => Clicked.Raise(tag);
        return true;
    }
}
