using System.Diagnostics;

namespace Duskline.Framework.Tests;

/// <summary>The game's own network, with its own pages and with every kind of ad server.</summary>
public class AdNetworkTests
{
    static AdStage? Stage => World.Find<AdStage>();

    [Fact]
    public void Only_a_video_seen_to_its_end_pays_and_the_game_waits_meanwhile()
    {
        using var at = new AdBreak(scripted: false);
        var answers = at.Watch();
        at.Game.Run(1);
        double now = World.Clock.Now;
        Assert.Equal(["none"], at.Watch("second"));
        at.Game.Run(5);
        Assert.Equal((now, true), (World.Clock.Now, Stage.Alive()));
        Assert.Empty(answers);
        at.Game.Run(4);
        Assert.Equal(["paid"], answers);
        Assert.False(Stage.Alive() || World.Clock.IsHeld);

        answers = at.Watch();
        at.Game.Run(2);
        at.Game.Tap("Close");
        at.Game.Run(10);
        Assert.Empty(answers);
        Assert.False(Stage.Alive() || World.Clock.IsHeld);
        Assert.Equal((1, true), (at.Ads.DailyAdsWatchedCount, at.Ads.rvAvailable));
    }

    [Fact]
    public void Interstitial_can_be_closed_after_a_few_seconds()
    {
        using var at = new AdBreak(scripted: false, rules => rules.fsAdDelay = 0);
        at.Ads.ShowInterstitialAd("win_continue");
        at.Game.Run(2);
        Assert.False(Stage!.Close!.Object.Active);
        at.Game.Run(3);
        at.Game.Tap("Close");
        Assert.False(World.Clock.IsHeld);
        // A second press meets nothing that lies below.
        at.Game.Tap("Close");
        at.Game.Run(0.5f);
        Assert.False(Stage.Alive());
        Assert.Equal(1, at.Ads.GetInterstitialAdsCount());
    }

    [Fact]
    public void Videos_come_again_after_a_change_of_scene()
    {
        List<AdNetworkConfig.HouseAd> clips = [];
        using var at = new AdBreak(
            scripted: false,
            _ => (AdNetworkConfig.Instance!.clips, clips) = (clips, AdNetworkConfig.Instance.clips)
        );
        Assert.False(at.Ads.rvAvailable);
        // The next attempt was to run on the old manager.
        World.Destroy(at.Ads.Object);
        at.Game.Frames();
        AdNetworkConfig.Instance!.clips = clips;
        var next = World.New("Adverts").Add<KVR_Ads>();
        _ = next.InitializeAsync(default);
        at.Game.Frames(5);
        Assert.True(next.rvAvailable);
    }

    [Fact]
    public void Settings_panel_keeps_a_place_for_an_advert()
    {
        using var at = new AdBreak(scripted: false);
        // Not only the first time.
        for (int i = 0; i < 2; i++)
        {
            KVR_UIManager.Instance!.OpenSettingsMenu();
            at.Game.Run(0.5f);
            KVR_UIManager.Instance.ClsoeSettingsMenu();
            at.Game.Run(0.5f);
        }
        KVR_UIManager.Instance!.OpenSettingsMenu();
        at.Game.Run(0.5f);
        var room = KVR_UIManager.Instance.settingsManager.settingsUI!.MrectTransform!;
        var advert = World.Find<AdBoard>()!.Frame!;
        Assert.True(Vector3.Distance(room.Centre, advert.Centre) < 1);
        KVR_UIManager.Instance.ClsoeSettingsMenu();
        at.Game.Run(0.5f);
        Assert.False(advert.Object.Active || room.Object.Active);
    }

    [Fact]
    public void Banner_stands_at_its_edge_until_it_is_hidden()
    {
        using var at = new AdBreak(scripted: false);
        var access = World.New("Access").Add<KVR_AdsAccess>();
        access.ShowBanner("menu");
        at.Game.Frames(2);
        var advert = World.Find<AdBoard>()!.Frame!;
        Assert.Equal(
            (Screen.Width / 2f, 50f, true),
            (advert.Centre.X, advert.Centre.Y, advert.Object.Active)
        );
        access.HideBanner();
        Assert.False(advert.Object.Active);
    }

    /// <summary>Seconds. Much longer than a frame takes on a busy machine, or nobody could tell who was waited for.</summary>
    const int Patience = 3;

    static AdBreak At(LocalAdServer server, Action? first = null) =>
        new(
            scripted: false,
            rules =>
            {
                rules.BannerAdOptions = null;
                rules.MrecAdOptions = null;
                rules.InterstitialAdOptions = null;
                World.Current.System<WebSystem>().Instead = null;
                (AdNetworkConfig.Instance!.serverAddress, AdNetworkConfig.Instance.answerSeconds) = (
                    server.Address + "ads",
                    Patience
                );
                first?.Invoke();
            }
        );

    /// <summary>Real time passes for the network, and no frame of the game may wait for it.</summary>
    static void Until(AdBreak at, Func<bool> test)
    {
        var clock = Stopwatch.StartNew();
        while (!test())
        {
            Assert.True(clock.Elapsed.TotalSeconds < 30, "Still not so after 30 s");
            Thread.Sleep(5);
            var frame = Stopwatch.StartNew();
            at.Game.Frames();
            Assert.True(frame.Elapsed.TotalSeconds < Patience - 0.5, "The game froze");
        }
    }

    [Theory]
    [InlineData("refuses")]
    [InlineData("hangs")]
    [InlineData("sends rubbish")]
    [InlineData("sends elsewhere")]
    [InlineData("swells")]
    [InlineData("nests")]
    [InlineData("never ends")]
    [InlineData("has only videos")]
    [InlineData("points outside")]
    public void Own_pages_stand_in_when_the_server(string mood)
    {
        using var server = new LocalAdServer(mood);
        using var at = At(server);
        Until(at, () => at.Ads.rvAvailable);
        var answers = at.Watch();
        Assert.False(Stage!.PicturePage!.Active);
        at.Game.Run(10);
        Assert.Equal(["paid"], answers);
        if (mood is "has only videos" or "points outside")
            Until(at, () => server.Heard.Contains("/error?code=403"));
    }

    [Fact]
    public void Server_without_adverts_means_no_video()
    {
        using var server = new LocalAdServer("has nothing");
        using var at = At(server);
        Until(at, () => server.Heard.Count == 1);
        for (int i = 0; i < 20; i++)
            Until(at, () => true);
        Assert.Equal(["none"], at.Watch());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Server_shows_its_picture_and_hears_how_it_ended(bool toTheEnd)
    {
        using var server = new LocalAdServer("answers");
        using var at = At(server);
        Until(at, () => at.Ads.rvAvailable);
        var answers = at.Watch();
        Assert.True(Stage!.PicturePage!.Active);
        Assert.Equal("A <b>lamp</b>", Stage.Title!.Text.Replace("\u200B", ""));
        at.Game.Run(3);
        if (!toTheEnd)
            at.Game.Tap("Close");
        at.Game.Run(2);
        Assert.Equal(toTheEnd ? ["paid"] : [], answers);
        // Each goes its own way: on a busy machine a later one can arrive first.
        foreach (var told in (string[])["/seen", "/half", toTheEnd ? "/end" : "/left"])
            Until(at, () => server.Heard.Contains(told));
        Assert.Contains("earned Street Lights rewarded", at.Heard.Events);
    }

    [Fact]
    public void Only_a_stored_yes_tells_the_server_who_is_playing()
    {
        using var server = new LocalAdServer("answers");
        using (var at = At(server))
            Until(at, () => at.Ads.rvAvailable);
        using (var at = At(server, () => KVR_DataUsage.SetUserConsent(UserResponse.Yes)))
        {
            Until(at, () => at.Ads.rvAvailable);
            at.Watch();
            Until(at, () => Asked(server).Length == 3);
        }
        var asked = Asked(server);
        Assert.Equal("/ads?unit=rewarded&format=rewarded&lmt=1", asked[0]);
        Assert.Matches("&lmt=0&ifa=[0-9a-f-]{36}$", asked[1]);
        Assert.Equal(asked[1], asked[2]);
    }

    static string[] Asked(LocalAdServer server) =>
        [.. server.Heard.Where(path => path.StartsWith("/ads", StringComparison.Ordinal))];
}
