namespace Duskline.Framework.Tests;

/// <summary>What videos bring beside the place that asks for them.</summary>
public sealed class RewardTests
{
    static T Asleep<T>(Action<T> fill)
        where T : Component, new()
    {
        var home = World.New(typeof(T).Name);
        home.SetActive(false);
        var made = home.Add<T>();
        fill(made);
        home.SetActive(true);
        return made;
    }

    static int Tags => KVR_InventoryInstance.Instance!.Inventory()!.GetQuantity("Soldier Tag");

    [Theory]
    [InlineData(true, true, "")]
    [InlineData(false, true, "intersbannerrectangle")]
    [InlineData(true, false, "")]
    [InlineData(false, false, "intersvideosbannerrectangle")]
    public void Places_for_adverts_go_with_their_switch(bool ads, bool videos, string hidden)
    {
        using var at = new AdBreak(rules: rules => (rules.adsEnabled, rules.rvEnabled) = (ads, videos));
        SceneObject[] places =
        [
            .. new[] { "inters", "videos", "banner", "rectangle" }.Select(name => World.New(name)),
        ];
        Asleep<KVR_AdsObjectHider>(hider =>
        {
            hider.hideInters = [places[0], null!];
            hider.hideRv = [places[1]];
            hider.hideBanner = [places[2]];
            hider.hideMrec = [places[3]];
        });
        Assert.Equal(hidden, string.Concat(places.Where(place => !place.Active).Select(place => place.Name)));
    }

    [Theory]
    [InlineData(3)]
    [InlineData(0)]
    public void Limited_reward_rests_after_its_last_time_also_while_the_game_is_closed(int videos)
    {
        using var at = new AdBreak();
        at.GiveTickets(0);
        at.Network.Load(true);
        KVR_LimitedReward Make() =>
            Asleep<KVR_LimitedReward>(reward =>
            {
                (reward.uniqueSaveId, reward.RewardTime, reward.adTag) = ("test", videos, "shop");
                reward.currencies = [new() { ItemName = "Soldier Tag", Amount = 2 }];
                reward.Button = reward.Object.Add<Button>();
                reward.TimerText = World.New("Time", reward.Object).Add<Text>();
            });
        var reward = Make();
        int before = Tags;
        for (int i = 0; i < Math.Max(videos, 1); i++)
        {
            reward.Button!.Click();
            if (videos > 0)
                at.Network.Earned!("shop");
        }
        reward.Button!.Click();
        at.Game.Run(1);
        Assert.Equal(before + 2 * Math.Max(videos, 1), Tags);
        Assert.Equal((false, "01:59"), (reward.Button.Interactable, reward.TimerText!.Text));

        // The clock was a year ahead, and is set right while he looks on.
        at.Game.Day(-365);
        at.Game.Run(1);
        Assert.Equal("01:59", reward.TimerText.Text);
        World.Destroy(reward.Object);
        reward = Make();
        World.Destroy(reward.Object);
        at.Game.Pass(TimeSpan.FromSeconds(100));
        Assert.False((reward = Make()).Button!.Interactable);
        at.Game.Run(20);
        Assert.True(reward.Button!.Interactable);

        // Neither claims nor a rest that brings them back.
        World.Destroy(reward.Object);
        PlayerPrefsKVR.SetInt("KVR_LimitedReward_test_Count", 0);
        Make();
        Assert.Equal(Math.Max(videos, 1), PlayerPrefsKVR.GetInt("KVR_LimitedReward_test_Count", 0));
    }

    static (KVR_DailyRewardTarget Panel, KVR_DailyRewardMilestone Mark) Panel(int videos)
    {
        var panel = Asleep<KVR_DailyRewardTarget>(panel =>
        {
            panel.milestonePrefab = Assets.Load<Template>("ui/shop/video_prize");
            panel.milestoneParent = panel.Object;
            panel.milestones =
            [
                new() { requiredAds = videos, rewards = [new() { ItemName = "Soldier Tag", Amount = 5 }] },
            ];
        });
        return (panel, panel.Object.GetInChildren<KVR_DailyRewardMilestone>()!);
    }

    static string Look(KVR_DailyRewardMilestone mark) =>
        mark.lockedState!.Active ? "locked"
        : mark.unlockedState!.Active ? "ready"
        : "taken";

    [Fact]
    public void Days_target_can_be_taken_once_a_day()
    {
        using var at = new AdBreak();
        at.GiveTickets(0);
        at.Network.Load(true);
        var (panel, mark) = Panel(2);
        int before = Tags;
        for (int i = 0; i < 2; i++)
        {
            Assert.Equal("locked", Look(mark));
            mark.claimButton!.Click();
            at.Watch();
            at.Network.Earned!("chest");
        }
        Assert.Equal("ready", Look(mark));
        mark.claimButton!.Click();
        mark.claimButton!.Click();
        Assert.Equal((before + 5, "taken"), (Tags, Look(mark)));

        // The same day later, then the next, which begins while no panel is there to see it.
        at.Restart();
        Assert.Equal("taken", Look(Panel(2).Mark));
        at.Game.Day();
        at.Restart();
        Assert.Equal("locked", Look(Panel(2).Mark));
    }

    [Fact]
    public void Two_panels_on_a_page_take_turns()
    {
        using var at = new AdBreak();
        var first = Panel(2).Panel;
        first.Object.SetActive(false);
        var second = Panel(2).Panel;
        Assert.Equal(second, KVR_DailyRewardTarget.Instance);
        second.Object.SetActive(false);
        first.Object.SetActive(true);
        Assert.Equal(first, KVR_DailyRewardTarget.Instance);
        second.Object.SetActive(true);
        Assert.False(second.Alive());
    }
}
