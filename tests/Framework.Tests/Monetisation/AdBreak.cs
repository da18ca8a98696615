using Duskline.Tests.UI;

namespace Duskline.Framework.Tests;

/// <summary>A network that shows what the test tells it to, and writes down what it was asked for.</summary>
sealed class ScriptedNetwork : IAdsProvider, IExtendedAdsProvider
{
    public readonly List<string> Asked = [];
    public Action<string?>? Earned,
        Failed;

    public bool rvAvailable { get; set; }

    public void Initialize() => Asked.Add("initialize");

    public void ShowBanner(string? adTag) => Asked.Add($"banner {adTag}");

    public void HideBanner() => Asked.Add("no banner");

    public void ShowMRec(string? adTag) => Asked.Add($"rectangle {adTag}");

    public void HideMRec() => Asked.Add("no rectangle");

    public void ShowInterstitialAd(string? adTag) => Asked.Add($"interstitial {adTag}");

    public void ShowInterstitialAd(string? adTag, Action<string?>? onSuccess, Action<string?>? onFail)
    {
        Asked.Add($"instead {adTag}");
        (Earned, Failed) = (onSuccess, onFail);
    }

    public void ShowRewardedAd(string? adTag, Action<string?>? onSuccess, Action<string?>? onFail)
    {
        Asked.Add($"video {adTag}");
        (Earned, Failed) = (onSuccess, onFail);
    }

    public void Load(bool isAvailable) => RvAvailabilityChangedEvent!(rvAvailable = isAvailable);

    public void ReportInterstitial(string tag) => InterstitialShowedEvent?.Invoke(tag);

#pragma warning disable CS0067 // the manager listens to all of them
    public event Action<string?>? BannerClickedEvent;
    public event AdRevenuePaid? BannerRevenuePaidEventEvent;
    public event Action<string?>? MrecClickedEvent;
    public event AdRevenuePaid? MrecRevenuePaidEventEvent;
    public event Action<string?>? InterstitialClickedEvent;
    public event Action<string?>? InterstitialShowedEvent;
    public event AdRevenuePaid? InterstitialRevenuePaidEventEvent;
    public event Action<string?>? RvShowedEvent;
    public event Action<string?>? RvClickedEvent;
    public event AdRevenuePaid? RvRevenuePaidEventEvent;
    public event Action<bool>? RvAvailabilityChangedEvent;
#pragma warning restore CS0067
}

/// <summary>A game that shows adverts, with its interface and a service that hears of them.</summary>
sealed class AdBreak : IDisposable
{
    readonly GameScreen screen = new();
    readonly bool scripted;
    readonly Action<KVR_AdsConfig>? rules;

    /// <param name="scripted">Off: the game's own network.</param>
    /// <param name="rules">Changes the settings before the start.</param>
    /// <param name="asksFirst">The player is still reading how his data may be used.</param>
    public AdBreak(bool scripted = true, Action<KVR_AdsConfig>? rules = null, bool asksFirst = false)
    {
        (this.scripted, this.rules) = (scripted, rules);
        Begin(asksFirst);
    }

    public static KVR_AdsConfig Rules => KVR_AdsConfig.Instance!;
    public TestHost Game => screen.Game;
    public KVR_Ads Ads { get; private set; } = null!;
    public NotedEvents Heard { get; private set; } = null!;
    public ScriptedNetwork Network => (ScriptedNetwork)KVR_Ads.Ad_provider!;

    void Begin(bool asksFirst)
    {
        Rules.adsEnabled = Rules.rvEnabled = true;
        Rules.ShowPopB4FirstRV = Rules.ShowPopupBeforeFirstInters = false;
        rules?.Invoke(Rules);
        var analytics = World.New("Analytics").Add<KVR_Analytics>();
        Heard = new(analytics);
        Heard.Ready.SetResult();
        Finish(analytics.InitializeAsync(default));
        Heard.Events.Clear();
        if (scripted)
            KVR_Ads.RegisterProvider<ScriptedNetwork>();
        else
            KVR_Ads.RegisterProvider<MediationAdsProvider>();
        if (asksFirst)
            _ = World.New("Consent").Add<KVR_DataUsage>().InitializeAsync(default);
        Ads = World.New("Adverts").Add<KVR_Ads>();
        var start = Ads.InitializeAsync(default);
        if (asksFirst)
            Game.Run(20);
        else
            Finish(start);
        Game.Frames(3); // the first adverts load
    }

    void Finish(Task step)
    {
        Game.Until(() => step.IsCompleted, 5);
        Assert.True(step.IsCompletedSuccessfully);
    }

    public void Restart(MemoryStore? killed = null)
    {
        screen.Restart(killed);
        Begin(false);
    }

    /// <summary>Keys serve as tickets here.</summary>
    public void GiveTickets(int count)
    {
        Assets.Load<Template>("services/items")!.Instantiate();
        Finish(World.Find<KVR_InventoryInstance>()!.InitializeAsync(default));
        (Rules.TicketSystem, Rules.ticketItem) = (true, KVR_ItemDatabaseConfig.Instance!.itemDatabase["Key"]);
        KVR_InventoryInstance.Instance!.Inventory()!.SetQuantity("Key", count);
    }

    /// <summary>Asks for a video and says how that ended.</summary>
    public List<string> Watch(string? tag = "chest")
    {
        var answers = new List<string>();
        Ads.ShowRewardedAd(tag, () => answers.Add("paid"), () => answers.Add("none"));
        return answers;
    }

    public void Dispose() => screen.Dispose();
}
