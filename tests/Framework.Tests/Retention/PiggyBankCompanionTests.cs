/*
 * Tests the parts around the piggy bank: its saved record, the offer panel, the debug panel, the
 * events it reports and a served capacity. Each test builds a HomeBase, drives its bank, and steps
 * the game clock so that saving, windows and offer timers get their turn. Windows that HomeBase
 * does not open itself are made from templates by Show. Purchases go to the scripted store, where
 * the test decides when one is paid or refused, so the state between request and answer can be
 * checked as well.
 */
using Duskline.Engine;
using Duskline.Framework;
using Duskline.Framework.Tests;
using quillmoor.piggybank.runtime;

namespace Duskline.Tests.Retention;

/// <summary>What stands beside the piggy bank: its record, its other windows, what it tells and is told.</summary>
public class PiggyBankCompanionTests
{
    const string Product = "piggy_bank";

    /// <summary>
    /// Gives the new window two frames before a test touches it, and fails at once if the template
    /// or the component is missing.
    /// </summary>
    static T Show<T>(HomeBase home, string template)
        where T : Component
    {
        var shown = Assets.Load<Template>(template)!.Instantiate().Get<T>()!;
        home.Game.Frames(2);
        return shown;
    }

    [Fact]
    public void A_damaged_record_comes_back_from_its_copy_and_a_changed_one_begins_anew()
    {
        using var home = new HomeBase();
        home.Bank.AddToPiggyBankOnWin(100);
        var record = World.New("Record").Add<KVR_PiggyBankPersistence>();
        home.Game.Frames(1);
        record.GetCurrentSaveData()!.totalPurchases = 7;
        // The total was written straight into the data, so the record is marked as changed before
        // the game runs on to the automatic save.
        record.MarkDirty();
        home.Game.Run(31); // saves by itself
        record.DebugSimulateCorruption();

        home.Game.Log.Expect("Failed to parse save data from key PiggyBankSaveData:");
        record.LoadData();
        Assert.Equal(
            (7, 100),
            (
                record.GetCurrentSaveData()!.totalPurchases,
                record.GetCurrentSaveData()!.piggyData.currentAmount
            )
        );
        // The log was told to expect one parse failure only, so this second load shows that the
        // first one also repaired the stored text.
        record.LoadData(); // mended
        Assert.Equal(7, record.GetCurrentSaveData()!.totalPurchases);

        // The edited text still parses, so it is refused for its content. The total falls to 0,
        // neither the 9 of the edit nor the 7 saved before, while the bank's own amount of 100
        // stays.
        var text = PlayerPrefsKVR.GetString("PiggyBankSaveData", "");
        PlayerPrefsKVR.SetString(
            "PiggyBankSaveData",
            text.Replace("\"totalPurchases\":7", "\"totalPurchases\":9")
        );
        record.LoadData();
        Assert.Equal(0, record.GetCurrentSaveData()!.totalPurchases);
        Assert.Equal(100, home.Bank.GetCurrentAmount());
    }

    [Fact]
    public void Its_panel_shows_only_what_can_be_bought_and_buys_once()
    {
        using var home = new HomeBase();
        var panel = Show<KVR_PiggyBankOfferPanel>(home, "ui/savings/offer");
        panel.ShowOffer();
        // An empty bank has nothing to sell, so the call leaves the panel hidden.
        Assert.False(panel.Object.Active);
        home.Bank.DebugForceFull();
        panel.ShowOffer();
        Assert.True(panel.Object.Active);
        home.Game.Run(1);

        panel.purchaseButton!.Click();
        panel.purchaseButton.Click();
        Assert.Single(home.Store.Asked, "buy " + Product);
        // The expected message is announced before the refusal that causes it.
        home.Game.Log.Expect("urchase failed");
        home.Store.Refuse(Product, "UserCancelled");
        // A refusal has to release the button, or the next click could not start the purchase that
        // is then paid.
        Assert.True(panel.purchaseButton.Interactable);
        panel.purchaseButton.Click();
        home.Store.Pay(Product, "1");
        home.Game.Run(3);
        Assert.False(panel.Object.Active);
    }

    /// <summary>
    /// Each case is a list of buttons pressed from left to right and the state after the last.
    /// "Full, Purchase" stops at Purchased, for example, and adding "Skip rest" leads on to Closed.
    /// </summary>
    [Theory]
    [InlineData("Fill", PiggyBankState.Filling)]
    [InlineData("Add", PiggyBankState.Filling)]
    [InlineData("Full", PiggyBankState.OfferActive)]
    [InlineData("Full, Offer", PiggyBankState.OfferShown)]
    [InlineData("Full, Purchase", PiggyBankState.Purchased)]
    [InlineData("Full, Purchase, Skip rest", PiggyBankState.Closed)]
    [InlineData("Full, Expire", PiggyBankState.Expired)]
    [InlineData("Full, Reset", PiggyBankState.Closed)]
    [InlineData("Fill, Clear", PiggyBankState.Closed)]
    public void Makers_try_it_by_hand(string buttons, PiggyBankState then)
    {
        using var home = new HomeBase();
        // Set before the panel is created, because outside development the panel comes up
        // inactive.
        App.IsDevelopment = true;
        var panel = Show<KVR_PiggyBankDebugPanel>(home, "scenes/retention/bank_panel");
        panel.togglePanelButton!.Click();
        foreach (var name in buttons.Split(", "))
            panel.debugPanel!.FindBelow("Buttons")!.Child(name)!.Get<Button>()!.Click();
        home.Game.Frames(1);
        Assert.Equal(then, home.Bank.GetCurrentState());
        Assert.Contains(then.ToString(), panel.statusText!.Text);
    }

    [Fact]
    public void Players_never_see_the_makers_panel()
    {
        using var home = new HomeBase();
        App.IsDevelopment = false;
        Assert.False(Show<KVR_PiggyBankDebugPanel>(home, "scenes/retention/bank_panel").Object.Active);
    }

    [Fact]
    public void It_tells_of_a_purchase_and_of_an_offer_that_ended()
    {
        // 4 / 3600 of an hour is an offer of four seconds: long enough for the immediate purchase,
        // short enough to run out in the six seconds below.
        using var home = new HomeBase(_ => KVR_PiggyBankConfig.Instance!.offerHours = 4 / 3600f);
        home.Told.Clear();
        home.Bank.DebugForceFull();
        World.Find<KVR_PiggyBankIAPHandler>()!.InitiatePurchase();
        home.Store.Pay(Product, "1");
        Assert.Equal(
            [
                "piggy_full",
                "piggy_purchase_initiated",
                "piggy_purchase_completed",
                "piggy_claim",
                "piggy_purchase_success",
                "piggy_purchase_success", // by the bank and by whoever counts it
                "buy piggy_bank 1",
            ],
            home.Told
        );
        // The purchased bank is reset and filled again to get a fresh offer, and the list is
        // cleared after that so that just the ending is heard.
        home.Bank.DebugReset();
        home.Bank.DebugForceFull();
        home.Told.Clear();
        home.Game.Run(6);
        Assert.Equal(["piggy_expire"], home.Told.Distinct());
    }

    [Fact]
    public void A_served_size_counts_from_his_next_level_on_and_takes_nothing_away()
    {
        using var home = new HomeBase();
        var served = KVR_RemoteManager.Instance!;
        // With the other providers gone, the value of 900 can come from Server alone.
        served.providers.Clear();
        served.RegisterProvider(new Server());
        home.Game.Play(served.InitializeAsync(default));
        home.Bank.SetPlayerLevel(2);
        // 900 as served, and 20 more for level 2.
        Assert.Equal(920, home.Bank.GetCurrentCap());
        home.Bank.AddToPiggyBankOnWin(40);
        // The cap is put below the 40 already saved. The next win then adds nothing, and the
        // amount is not cut down to 10 either.
        home.Bank.CurrentData.cap = 10;
        home.Bank.AddToPiggyBankOnWin(40);
        Assert.Equal(40, home.Bank.GetCurrentAmount());
    }

    /// <summary>
    /// Answers with a capBase of 900 whatever keys it is asked for, in tasks that are already
    /// complete.
    /// </summary>
    sealed class Server : IRemoteConfigProvider
    {
        public string ProviderName => "Analytics";

        public Task Initialize() => Task.CompletedTask;

        public Task<List<KVR_MyValues>> FetchRemoteConfigs(List<KVR_MyValues> keys) =>
            Task.FromResult<List<KVR_MyValues>>([new() { Name = "capBase", Value = "900" }]);
    }
}
