/*
 * Checks that quest rewards, progress prizes and field post are paid once each, however the player
 * clicks and whatever interrupts him. The tests complete orders with HomeBase.Do, open the quest
 * window and press its buttons, then compare the money in the inventory. On day 0 "Run" needs two
 * steps and pays 10, "Aim" needs one and pays 20; they are Lines[0] and Lines[1]. Restarts, kills,
 * slow saving, clock changes and repeated video rewards are put between the press and the payment,
 * where a reward could be lost or doubled.
 */
using Duskline.Framework;
using Duskline.Framework.Tests;
using quillmoor.dailyquest.runtime;

namespace Duskline.Tests.Retention;

/// <summary>Whatever the player presses, and however often: every reward once.</summary>
public class QuestClaimTests
{
    /// <summary>
    /// Button 0 of a line takes the reward; button 1 asks for another order.
    /// </summary>
    static void Press(DailyQuestUiAssigner line, int button = 0) => line._Buttons[button].Click();

    /// <summary>
    /// Looks the window up by object name and clicks the "Take" button below the named part. If any
    /// of them is missing the test fails here.
    /// </summary>
    static void PressIn(string window, string button) =>
        World
            .Find<KVR_UIManager>()!
            .GetAllspawnedUIs()
            .Find(ui => ui.Object.Name == window)!
            .Object.FindBelow(button)!
            .Child("Take")!
            .Get<Button>()!
            .Click();

    [Fact]
    public void A_double_click_claims_once_also_after_a_restart()
    {
        using var home = new HomeBase();
        var heard = new List<string>();
        home.Orders.OnClaimReward.Add(got => heard.Add($"{got.Names[0]} {got.Amounts[0]}"));
        // Three steps for an order of two: the surplus must not pay more than the 10.
        home.Do("Run", 3);
        home.Open();
        Press(home.Lines[0]);
        Press(home.Lines[0]);
        Press(home.Lines[1]); // not done
        Assert.Equal(10, home.Money);
        Assert.Equal(["Money 10"], heard);
        home.Restart();
        home.Open();
        // The order is still marked as taken after the restart, so neither this press nor claiming
        // all at once adds to the 10.
        Press(home.Lines[0]);
        Assert.True(home.Lines[0]._Objects[0].Active);
        Assert.Equal(0, home.Orders.ClaimAllCompletedQuests(out var why));
        Assert.Equal("No completed quests available to claim", why);
        Assert.Equal(10, home.Money);
    }

    [Fact]
    public void The_notice_of_a_done_order_has_one_number()
    {
        using var home = new HomeBase();
        // The description ends in a number of its own. The notice has to drop it, because its
        // counter already says 1/1.
        home.Today[1].Description = "Levels to clear: 1";
        home.Do("Aim");
        home.Game.Run(0.5f);
        var notice = World.Find<KVR_UIManager>()!.GetAllspawnedUIs().Find(ui => ui.Object.Name == "Order done")!;
        Assert.Equal(["1/1", "Levels to clear"], notice.texts.Select(text => text.Text));
    }

    [Fact]
    public void All_at_once_pays_each_and_brings_the_prizes()
    {
        using var home = new HomeBase(orders =>
            orders._Progress_Rewards = [
                new() { RewardName = "Money", RewardNumber = 100 },
                new() { RewardName = "Money", RewardNumber = 1000 },
            ]
        );
        home.Do("Run", 2);
        home.Do("Aim");
        home.Open();
        // Both orders are done but not yet claimed, and only claiming opens the prizes.
        Assert.Equal([false, false], home.Prizes.Select(prize => prize._Buttons[0].Interactable));
        var all = World.Find<Hotkey>(inactive: false); // the one orange button
        all!.Get<Button>()!.Click();
        // The second click comes before any frame has passed, and the sum stays at 10 + 20.
        all.Get<Button>()!.Click();
        Assert.Equal(30, home.Money);

        home.Game.Run(1);
        var first = home.Prizes[0];
        Press(first);
        Press(first);
        Assert.Equal(130, home.Money);
        home.Restart();
        home.Open();
        // The first prize stays taken after the restart and the second is still open. Pressing
        // both therefore adds 1000 to the 130 and not another 100.
        Assert.Equal([false, true], home.Prizes.Select(prize => prize._Buttons[0].Interactable));
        Assert.True(home.Orders.HasOpenPrize());
        Press(home.Prizes[0]);
        Press(home.Prizes[1]);
        Assert.Equal(1130, home.Money);
        Assert.False(home.Orders.HasOpenPrize());

        // On the new day one claimed order is enough to open a prize again, so yesterday's taken
        // prizes must not carry over.
        home.Game.Day(); // and again tomorrow
        home.Game.Run(1);
        home.Do("Aim");
        home.Orders.ClaimAllCompletedQuests(out _);
        Assert.True(home.Orders.HasOpenPrize());
    }

    [Fact]
    public void A_kill_at_any_moment_pays_orders_prize_and_field_post_once()
    {
        using var home = new HomeBase(orders =>
            orders._Progress_Rewards = [new() { RewardName = "Money", RewardNumber = 100 }]
        );
        home.Do("Run", 2);
        home.Do("Aim");
        // The hour away gives the field post something to pay.
        home.Restart(TimeSpan.FromHours(1));
        // The game is reopened from each of the stored states a kill could leave, and TakeAll is
        // run once more on it. Whatever had been paid by then, the sum must come out the same.
        foreach (var end in EveryEnd.Of(home.Game, TakeAll))
        {
            home.Restart(killed: end);
            TakeAll();
        }

        void TakeAll()
        {
            home.Open();
            Press(home.Lines[1]);
            home.Orders.ClaimAllCompletedQuests(out _);
            home.Game.Run(1);
            Press(home.Prizes[0]);
            home.Post.ClaimRewards(false);
            // The orders pay 10 and 20, the prize 100 and the field post 60 for its hour.
            Assert.Equal(10 + 20 + 100 + 60, home.Money);
        }
    }

    [Fact]
    public void Without_an_inventory_nothing_is_lost()
    {
        using var home = new HomeBase();
        home.Do("Aim");
        home.Open();
        // Both ways of claiming must refuse without marking the order as taken, or the press after
        // the inventory is back would pay nothing.
        home.Owned.Ready = false;
        home.Game.Log.Expect("Inventory is null");
        Press(home.Lines[1]);
        Assert.Equal(0, home.Orders.ClaimAllCompletedQuests(out var why));
        Assert.Contains("Not ready", why);
        home.Owned.Ready = true;
        Press(home.Lines[1]);
        Assert.Equal(20, home.Money);
    }

    [Theory]
    [InlineData(false, 0, 40)]
    [InlineData(true, 0, 20)] // taken plainly while the video was on its way
    [InlineData(false, 1, 40)] // the next day began behind it
    [InlineData(false, -9, 40)] // the clock was put back
    public void A_video_doubles_once(bool takesMeanwhile, int days, int money)
    {
        using var home = new HomeBase();
        // With a video loaded, taking a reward first asks whether to double it, so the press on
        // the line pays nothing yet.
        home.Network.Load(true);
        home.Do("Aim");
        home.Open();
        Press(home.Lines[1]);
        home.Game.Run(0.5f);
        Assert.Equal(0, home.Money);
        PressIn("Twice as much", "Doubled");
        if (takesMeanwhile)
            PressIn("Twice as much", "Plain");
        // The clock is moved between the request for the video and its reward.
        home.Game.Day(days);
        home.Game.Run(0.5f);
        home.Network.Earned!("DQMultiplier");
        // A repeated report of the same video must not pay again: 20 doubled is 40.
        home.Network.Earned("DQMultiplier");
        home.Game.Run(1);
        Assert.Equal(money, home.Money);
        Assert.Equal(Math.Max(0, days), home.Orders.QuestDay);
        // If the day has changed, Today is the new day's list, whose order is unclaimed. With the
        // clock put back the day stays at 0 and the claimed order is still there.
        Assert.Equal(days <= 0, home.Today[1]._Claimed);
    }

    /// <summary>Of two questions the buttons of the first would close the second.</summary>
    [Fact]
    public void Who_takes_two_rewards_on_a_slow_disk_is_asked_about_the_last_one()
    {
        using var home = new HomeBase();
        home.Network.Load(true);
        home.Do("Aim");
        home.Do("Run", 2);
        home.Open();
        // With saving this slow the second press comes before the first has led to its question.
        home.Game.Slowness = _ => 1;
        Press(home.Lines[0]);
        Press(home.Lines[1]);
        home.Game.Run(2);
        PressIn("Twice as much", "Plain");
        home.Game.Run(1);
        // 20 is the reward of "Aim", pressed last. An answer that went to the first press would
        // have paid 10.
        Assert.Equal(20, home.Money);
        Assert.False(home.Game.Shows("Twice as much"));
    }

    [Fact]
    public void Another_order_for_a_video_keeps_the_prize_taken()
    {
        using var home = new HomeBase();
        home.Network.Load(true);
        var table = Assets.Load<KVR_DailyQuestData>("quests/days")!;
        // One entry in the pool makes the random choice certain.
        table.RandomNewQuestData = [new() { QuestName = "Jump", TaskNumber = 3 }];
        home.Do("Aim");
        home.Orders.ClaimAllCompletedQuests(out _);
        home.Open();
        Press(home.Prizes[0]);
        // Counted before the exchange, to show at the end that one paid for with a video costs no
        // tags.
        var tags = home.Owned.GetQuantity("Soldier Tag");
        Press(home.Lines[1], 1);
        home.Network.Earned!("DQNewQuest");
        home.Do("Jump");
        home.Network.Earned("DQNewQuest"); // must not take away what he has begun
        home.Restart();
        home.Open();
        var changed = home.Today[1];
        // The new order has its own name and the one step done, starts unclaimed, and keeps the 20
        // of the order it replaced.
        Assert.Equal(
            ("Jump", 1, false, 20),
            (
                changed.QuestName,
                changed.CurrentTaskNumber,
                changed._Claimed,
                changed.RewardDatas[0].RewardNumber
            )
        );
        // The claimed order that opened the prize is gone, yet the prize must still count as
        // taken.
        Assert.True(home.Orders.ProgressRewardHasKeyCheck(0));
        Assert.Equal(tags, home.Owned.GetQuantity("Soldier Tag"));
    }
}
