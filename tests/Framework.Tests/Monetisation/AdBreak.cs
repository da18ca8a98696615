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

    public AdBreak(bool scripted = true, Action<KVR_AdsConfig>? rules = null)
    {
        Rules.adsEnabled = true;
        Rules.ShowPopB4FirstRV = Rules.ShowPopupBeforeFirstInters = false;
        rules?.Invoke(Rules);
        var analytics = World.New("Analytics").Add<KVR_Analytics>();
        Heard = new(analytics);
        Heard.Ready.SetResult();
        Start(analytics);
        Heard.Events.Clear();
        if (scripted)
            KVR_Ads.RegisterProvider<ScriptedNetwork>();
        else
            KVR_Ads.RegisterProvider<MediationAdsProvider>();
        Ads = World.New("Adverts").Add<KVR_Ads>();
        Start(Ads);
    }

    public static KVR_AdsConfig Rules => KVR_AdsConfig.Instance!;
    public TestHost Game => screen.Game;
    public KVR_Ads Ads { get; }
    public NotedEvents Heard { get; }
    public ScriptedNetwork Network => (ScriptedNetwork)KVR_Ads.Ad_provider!;

    void Start(KVR_MonoInitializableBase step)
    {
        var run = step.InitializeAsync(default);
        Game.Until(() => run.IsCompleted, 5);
        Assert.True(run.IsCompletedSuccessfully);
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
