/*
 * Follows the piggy bank through its life: filling, offer, purchase or expiry, rest and a new
 * beginning. Home sets known rules so that the amounts can be worked out by hand, and the tests
 * then add winnings, buy through the purchase handler and let the scripted store answer.
 * Restarting with a pause stands for time spent away from the game, and rebuilds the managers from
 * what was saved. Money in the inventory shows what was really paid out.
 */
using Duskline.Framework;
using quillmoor.piggybank.runtime;

namespace Duskline.Tests.Retention;

/// <summary>Holds 610 at level 1: half full from 305 on.</summary>
public class PiggyBankTests
{
    const string Product = "piggy_bank";

    /// <summary>
    /// The rules are set in the callback because it runs before the managers start, and again on
    /// every restart. Level 1 then gives a cap of 600 + 10 = 610, and the first purchase pays 50%
    /// extra.
    /// </summary>
    static HomeBase Home()
    {
        var home = new HomeBase(_ =>
        {
            var rules = KVR_PiggyBankConfig.Instance!;
            (rules.capBase, rules.capPerLevel, rules.firstBonus) = (600, 10, 50);
        });
        home.Bank.SetPlayerLevel(1);
        return home;
    }

    static void Buy() => World.Find<KVR_PiggyBankIAPHandler>()!.InitiatePurchase();

    [Theory]
    [InlineData(1190, 1230, "1190 / 1230, 96.7%")]
    [InlineData(1999, 2000, "1999 / 2000, 99.9%")]
    [InlineData(1900, 2000, "1.9K / 2.0K, 95.0%")]
    [InlineData(2000, 2000, "2.0K / 2.0K, 100.0%")]
    public void It_reads_full_when_it_is(float amount, float cap, string shown)
    {
        // The expected texts have a point as decimal sign, so the culture of the machine must not
        // decide.
        using var plain = new InCulture("");
        var (held, most) = PiggyBankText.Contents(amount, cap);
        // 1999 of 2000 is 99.95%, which rounding would turn into 100.0. It has to read 99.9%, with
        // both amounts written out, since 2.0K / 2.0K would look full too.
        Assert.Equal(shown, $"{held} / {most}, {PiggyBankText.Percent(amount / cap)}%");
    }

    [Fact]
    public void It_fills_is_offered_rests_and_begins_anew()
    {
        using var home = Home();
        var states = new List<string>();
        KVR_PiggyBankManager.OnStateChanged += (_, now) => states.Add(now.ToString());
        // 300 stays below the half of 305, so no offer begins yet. The negative amount and NaN
        // that follow must change nothing.
        home.Bank.AddToPiggyBankOnWin(300);
        home.Bank.AddToPiggyBank(-200, PiggyBankEarnSource.LevelRewards);
        home.Bank.AddToPiggyBank(float.NaN, PiggyBankEarnSource.LevelRewards);
        Assert.Equal(
            (300, PiggyBankState.Filling),
            (home.Bank.GetCurrentAmount(), home.Bank.GetCurrentState())
        );
        // 300 + 1000 is cut off at the cap of 610, and the offer begins.
        home.Bank.AddToPiggyBankOnWin(1000);
        Assert.Equal(610, home.Bank.GetCurrentAmount());

        // The offer lasts 24 hours and goes on while the game is closed: after 20 hours 4 remain,
        // and 5 more pass its end.
        home.Restart(TimeSpan.FromHours(20));
        Assert.Equal(4, home.Bank.GetRemainingOfferTime().TotalHours, 1);
        home.Restart(TimeSpan.FromHours(5)); // closed past the end of the offer
        Assert.Equal(PiggyBankState.Expired, home.Bank.GetCurrentState());
        home.Bank.AddToPiggyBankOnWin(40);
        Assert.Equal(610, home.Bank.GetCurrentAmount());
        // The rest still holds at 36.9 hours from the start of the offer. The 0.2 hours added next
        // end it, this time without a restart, which empties the bank and closes it.
        home.Restart(TimeSpan.FromHours(11.9));
        Assert.Equal(PiggyBankState.Expired, home.Bank.GetCurrentState());
        home.Game.Pass(TimeSpan.FromHours(0.2)); // ends while he plays
        home.Game.Run(61);
        Assert.Equal((0, PiggyBankState.Closed), (home.Bank.GetCurrentAmount(), home.Bank.GetCurrentState()));
        // Just the steps before the first restart are in the list; Expired and Closed, reached
        // later, are not.
        Assert.Equal(["Filling", "OfferActive"], states);
    }

    [Fact]
    public void It_is_bought_once_and_pays_what_he_was_shown()
    {
        using var home = Home();
        home.Bank.AddToPiggyBankOnWin(400);
        Buy();
        Buy(); // while the first one waits
        Assert.Equal(["buy piggy_bank"], home.Store.Asked);
        // These 100 come after the purchase was asked for. The payout stays at the 400 he was
        // shown, with half as much again: 600, not 750. The bank is emptied all the same.
        home.Bank.AddToPiggyBankOnWin(100);
        // A payment for another product must not open the bank.
        home.Store.Pay("tags_1", "1");
        home.Store.Pay(Product, "2");
        Assert.Equal((600, 0), (home.Money, (int)home.Bank.GetCurrentAmount()));
        Assert.Equal(PiggyBankState.Purchased, home.Bank.GetCurrentState());
        home.Game.Log.Expect("urchase failed");
        home.Store.Refuse(Product, "UserCancelled"); // late, for a press before
        // The late refusal has not reopened the offer, so this press sends no further request to
        // the store.
        Buy();
        Assert.Equal(PiggyBankState.Purchased, home.Bank.GetCurrentState());
        Assert.Single(home.Store.Asked, "buy piggy_bank");

        home.Restart(TimeSpan.FromDays(1));
        Assert.Equal(PiggyBankState.Closed, home.Bank.GetCurrentState());
        // A day later the bank fills anew, and this second purchase adds a plain 400 to the 600.
        home.Bank.AddToPiggyBankOnWin(400);
        Buy();
        home.Store.Pay(Product, "3");
        Assert.Equal(1000, home.Money); // the bonus is for the first time only
    }

    [Fact]
    public void An_answer_after_a_restart_pays_what_he_was_shown()
    {
        using var home = Home();
        home.Bank.AddToPiggyBankOnWin(400);
        // The amount shown at this moment, 400 and its bonus of 200, has to outlast both restarts
        // and the end of the offer.
        Buy();
        home.Store.Open.Add(new([Product], null, "paid")); // in the browser, while the game is closed
        home.Store.IsDeaf = true;
        home.Restart(TimeSpan.FromDays(3)); // the offer is long over
        home.Restart(); // the store reports it again
        Assert.Equal(600, home.Money);
    }

    [Fact]
    public void Every_payment_is_worth_its_money()
    {
        using var home = Home();
        home.Store.Pay(Product, "elsewhere"); // for an offer that nobody here remembers
        // 305 with half as much again is 457.5, paid as 458.
        Assert.Equal(458, home.Money); // the smallest one: half of 610, and half as much again the first time
        home.Restart(TimeSpan.FromDays(1));
        home.Bank.AddToPiggyBankOnWin(400);
        Buy();
        // After 31 seconds without an answer a second request is possible. Both are paid later,
        // and each is worth the full 400, though the first payment has already emptied the bank.
        // The bonus went with the unknown payment above.
        home.Game.Run(31); // he is told that it failed, and tries again
        Buy();
        home.Store.Pay(Product, "1");
        home.Store.Pay(Product, "2");
        Assert.Equal(458 + 400 + 400, home.Money);
    }

    [Fact]
    public void Its_window_can_always_be_left_and_earnings_go_on()
    {
        using var home = Home();
        home.Bank.AddToPiggyBankOnWin(400);
        // Asks for the window twice; Single fails the test if that opens two.
        KVR_UIElement Window()
        {
            home.Bank.ShowOfferPanel();
            home.Bank.ShowOfferPanel();
            home.Game.Run(0.5f);
            return World.Find<KVR_UIManager>()!.GetspawnedUIsWithTag("Popup").Single();
        }

        var window = Window();
        Assert.Equal("Piggy Bank Offer", window.texts[0].Text);
        Assert.Contains("+50% First Time Bonus!\nYou'll get 600!", window.texts[1].Text);
        // The extra 200 is half of the 400 saved, and the price comes from the store's product
        // with its currency.
        Assert.Equal(("+200", "XTS 1.99"), (window.texts[4].Text, window.texts[5].Text));
        window.closeButtons[0].Click();
        home.Game.Run(0.5f);
        // Closing the window without buying returns the bank to OfferActive, so the offer can be
        // opened again.
        Assert.Equal(PiggyBankState.OfferActive, home.Bank.GetCurrentState());

        Window();
        // The restart catches the bank with its offer on show. It must not stay stuck there: the
        // 40 still count, and the window opens again.
        home.Restart(); // with the window open
        home.Bank.AddToPiggyBankOnWin(40);
        Assert.Equal(440, home.Bank.GetCurrentAmount());
        window = Window();
        window.buttons[1].Click();
        home.Store.Pay(Product, "1");
        home.Game.Frames(2);
        Assert.False(window.Alive());
        home.Bank.ShowOfferPanel();
        home.Game.Run(0.5f);
        // After the purchase the window can still be opened, but its buy button is hidden.
        Assert.False(World.Find<KVR_UIManager>()!.GetspawnedUIsWithTag("Popup")[^1].buttons[1].Object.Active);
    }

    [Theory]
    [InlineData("""{"currentAmount":100,"cap":610,"state":1}""", 100, false)] // a bonus is never given twice
    [InlineData("{ rubbish", 0, true)]
    public void A_damaged_record_keeps_what_can_be_read(string stored, float amount, bool begunAnew)
    {
        using var home = Home();
        // The text is replaced while the game runs, and the restart reads it. A record that parses
        // but lacks the first-purchase flag counts as already bought, while an unreadable one
        // starts empty with the bonus still to come.
        PlayerPrefsKVR.SetString("PiggyBankData", stored);
        if (begunAnew)
            home.Game.Log.Expect("cannot be read and begins anew");
        home.Restart();
        Assert.Equal(
            (amount, begunAnew),
            (home.Bank.GetCurrentAmount(), home.Bank.CurrentData.isFirstTimePurchase)
        );
    }

    /// <summary>
    /// The first day away costs nothing, and each further full day takes one off: 10 after 3.5 days
    /// is 10 - 2 = 8, and 30 days stop at 0. A win within the day continues the streak, 5 to 6;
    /// after more than a day it starts at 1, even where the streak still reads 5.
    /// </summary>
    [Theory]
    [InlineData(5, 0.5, 5, 6)]
    [InlineData(5, 1.5, 5, 1)]
    [InlineData(5, 2, 4, 1)]
    [InlineData(15, 2, 14, 1)]
    [InlineData(10, 3.5, 8, 1)]
    [InlineData(10, 30, 0, 1)]
    public void A_streak_shrinks_with_the_days_he_misses(int streak, double days, int then, int afterWin)
    {
        using var home = Home();
        var listener = World.Find<KVR_PiggyBankAccumulationListener>()!;
        for (var i = 0; i < streak; i++)
            listener.TriggerLevelComplete(1, true, 0);
        home.Restart(TimeSpan.FromDays(days));
        // The restart builds a new listener, so the one from before must not be asked.
        listener = World.Find<KVR_PiggyBankAccumulationListener>()!;
        Assert.Equal(then, listener.GetCurrentStreak());
        listener.TriggerLevelComplete(1, true, 0);
        Assert.Equal(afterWin, listener.GetCurrentStreak());
    }
}
