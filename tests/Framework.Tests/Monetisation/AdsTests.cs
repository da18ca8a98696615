using Duskline.Tests.Retention;

namespace Duskline.Framework.Tests;

public class AdsTests
{
    /// <summary>Everything that a reward, or none, leaves behind.</summary>
    static string Traces(AdBreak at, List<string> answers, int reports) =>
        $"{string.Join(',', answers)} today {at.Ads.DailyAdsWatchedCount} ever {at.Ads.GetRewardedAdsCount()} "
        + $"events {reports} heard {string.Join(", ", at.Heard.Events)}";

    [Theory]
    [InlineData(
        "video",
        "paid today 1 ever 1 events 1 heard ad RewardReceived RewardedVideo ScriptedNetwork chest"
    )]
    [InlineData(
        "ticket",
        "paid today 0 ever 1 events 1 heard ad RewardReceived RewardedVideo Ticket chest, TicketUsed"
    )]
    [InlineData("instead", "paid today 0 ever 0 events 0 heard ")]
    [InlineData("broken", "none today 0 ever 0 events 0 heard ")]
    [InlineData("off", "none today 0 ever 0 events 0 heard ")]
    public void Each_road_to_a_reward_counts_in_its_own_way(string road, string traces)
    {
        using var at = new AdBreak(rules: rules => rules.rvEnabled = road != "off");
        int reports = 0;
        at.Ads.RvSuccesfulEvent.Add(() => reports++);
        at.Network.Load(road is "video" or "broken");
        if (road == "ticket")
            at.GiveTickets(1);
        var answers = at.Watch();
        if (road is "video" or "instead")
            at.Network.Earned!("chest");
        if (road == "broken")
            at.Network.Failed!("chest");
        Assert.Equal(traces, Traces(at, answers, reports));
    }

    [Fact]
    public void A_kill_at_any_moment_leaves_him_his_ticket_or_what_it_paid_for()
    {
        using var home = new HomeBase();
        home.Owned.AddItem("Key");
        (AdBreak.Rules.TicketSystem, AdBreak.Rules.ticketItem) = (true, home.Owned.Config.itemDatabase["Key"]);
        var ends = EveryEnd.Of(home.Game, () =>
            KVR_Ads.Instance!.ShowRewardedAd("chest", () => home.Owned.AddItem("Money"), null)
        );
        Assert.Equal(1, home.Money);
        foreach (var end in ends)
        {
            home.Restart(killed: end);
            Assert.Equal(1, home.Money + home.Owned.GetQuantity("Key"));
        }
    }

    [Fact]
    public void Player_is_asked_before_his_first_video()
    {
        using var at = new AdBreak(rules: rules => rules.ShowPopB4FirstRV = true);
        at.Network.Load(true);
        var answers = at.Watch();
        at.Game.Run(0.5f);
        at.Game.Tap("No");
        Assert.Equal(["none"], answers);
        at.Game.Run(0.5f);

        answers = at.Watch();
        at.Game.Run(0.5f);
        at.Game.Tap("Play");
        at.Game.Run(0.5f);
        at.Network.Earned!("chest");
        Assert.Equal(["paid"], answers);
        at.Watch();
        Assert.Equal(2, at.Network.Asked.Count(what => what == "video chest"));
    }

    [Fact]
    public void Nobody_is_asked_about_a_video_who_has_closed_its_offer()
    {
        using var at = new AdBreak(rules: rules => rules.ShowPopB4FirstRV = true);
        at.Network.Load(true);
        KVR_UIElement? offer = null;
        Here.Screens!.SpawnPopupWithAssetReference(new("ui/windows/rate"), null, window => offer = window);
        at.Game.Run(1);
        at.Game.Slowness = _ => 1;
        var answers = at.Watch();
        offer!.Close();
        at.Game.Run(2);
        Assert.Equal((false, "none"), (Here.Screens.IsMenuCovered, answers.SingleOrDefault()));
    }

    [Fact]
    public void Interstitials_leave_the_player_alone_for_a_while()
    {
        using var at = new AdBreak();
        int Shown()
        {
            at.Ads.ShowInterstitialAd("win_continue");
            return at.Network.Asked.Count(what => what == "interstitial win_continue");
        }

        at.Game.Run(118);
        Assert.Equal(0, Shown());
        at.Game.Run(4);
        Assert.Equal((1, 1), (Shown(), Shown()));
        // A video in the middle of the pause begins a new one; early in a longer one it changes nothing.
        at.Game.Run(30);
        at.Network.Load(true);
        at.Watch();
        at.Game.Run(50);
        Assert.Equal(1, Shown());
        at.Game.Run(12);
        Assert.Equal(2, Shown());
    }

    [Fact]
    public void Game_waits_while_the_first_interstitial_is_explained_and_never_longer()
    {
        using var at = new AdBreak(rules: rules =>
            (rules.ShowPopupBeforeFirstInters, rules.fsAdDelay) = (true, 0)
        );
        at.Ads.ShowInterstitialAd("win_continue");
        at.Ads.ShowInterstitialAd("fail_retry");
        at.Game.Run(0.5f);
        Assert.True(World.Clock.IsHeld);
        // Taken away without a word, as a change of scene does.
        World.Destroy(World.Find<KVR_UIElement>()!.Object);
        at.Game.Frames(3);
        Assert.False(World.Clock.IsHeld);

        at.Ads.ShowInterstitialAd("win_continue");
        at.Game.Run(0.5f);
        at.Game.Tap("Ok");
        at.Game.Run(0.5f);
        Assert.False(World.Clock.IsHeld);
        Assert.Equal(["initialize", "interstitial win_continue"], at.Network.Asked);
    }

    [Fact]
    public void Countdown_mode_brings_interstitials_by_itself()
    {
        using var at = new AdBreak(rules: rules =>
            (rules.TimerBasedInters, rules.fsAdDelay, rules.fsAdInterval) = (true, 5, 10)
        );
        at.Game.Run(7);
        Assert.Equal("Get ready for ad...", World.Find<KVR_UIElement>()!.texts[0].Text);
        at.Game.Run(23);
        Assert.Equal(2, at.Network.Asked.Count(what => what == "interstitial interval_ad"));
    }

    [Fact]
    public void Videos_are_counted_by_day()
    {
        using var at = new AdBreak();
        at.Network.Load(true);
        at.Watch();
        at.Network.Earned!("chest");
        at.Restart();
        Assert.Equal((1, 1), (at.Ads.DailyAdsWatchedCount, at.Ads.GetRewardedAdsCount()));
        at.Game.Day();
        at.Restart();
        Assert.Equal((0, 1), (at.Ads.DailyAdsWatchedCount, at.Ads.GetRewardedAdsCount()));
    }

    [Fact]
    public void Adverts_wait_until_the_player_has_answered()
    {
        using var at = new AdBreak(asksFirst: true);
        at.Ads.ShowBanner("menu");
        Assert.Empty(at.Network.Asked);
        KVR_DataUsage.SetUserConsent(UserResponse.No);
        at.Game.Run(0.5f);
        at.Ads.ShowBanner("menu");
        Assert.Equal(["initialize", "banner menu"], at.Network.Asked);
    }
}
