using System.Globalization;

namespace Duskline.Framework.Tests;

public sealed class OfferTests
{
    const string Offer = "Road pack";

    static Scenario From(int level, bool inMenu = false) =>
        new()
        {
            openOnMainMenuReturn = inMenu,
            conditionGroups =
            [
                new()
                {
                    conditions =
                    [
                        new()
                        {
                            conditionName = "CurrentLevel",
                            valueType = ConditionValueType.Int,
                            operatorType = ConditionOperator.GreaterThanOrEqual,
                            intValue = level,
                        },
                    ],
                },
            ],
        };

    static KVR_IAPScenarioManager Begin(ShopCounter at, bool inMenu = false)
    {
        var offers = World.New("Offers").Add<KVR_IAPScenarioManager>();
        offers.IAPScenarios.Add(
            new()
            {
                name = Offer,
                OfferWindow = new("ui/shop/offer_window"),
                FirstSeenScenarios = From(5, inMenu),
                MainScenarios = From(8, inMenu),
            }
        );
        offers.Initialize(1);
        at.Game.Run(1.1f);
        return offers;
    }

    static int Shown
    {
        get
        {
            var all = new List<KVR_IAPScenarioOffer>();
            World.FindAll(all);
            return all.Count;
        }
    }

    [Fact]
    public void Offer_comes_once_for_each_time_its_conditions_hold_and_never_after_it_was_bought()
    {
        using var at = new ShopCounter();
        var offers = Begin(at);
        offers.SetCurrentLevel(5);
        // Its window takes a moment to come; another change in the same frame brings no second one.
        offers.IncrementCondition("wins");
        at.Game.Run(1);
        Assert.Equal((1, 1), (Shown, offers.totalOfferShown));
        at.Game.Tap("Close");
        at.Game.Run(0.5f);
        offers.SetCurrentLevel(7);
        at.Game.Run(0.5f);
        Assert.Equal(0, Shown);
        offers.SetCurrentLevel(8);
        at.Game.Run(0.5f);
        Assert.Equal(1, Shown);
        var heard = new List<string>();
        KVR_IAPScenarioManager.Bought += heard.Add;
        at.Store.Pay("road_pack");
        offers.OfferBought(Offer);
        Assert.Equal([Offer], heard);

        at.Restart();
        offers = Begin(at);
        offers.SetCurrentLevel(9);
        at.Game.Run(1);
        Assert.Equal((0, 2), (Shown, offers.totalOfferShown));
    }

    [Fact]
    public void Offer_waits_for_the_menu()
    {
        using var at = new ShopCounter();
        var offers = Begin(at, inMenu: true);
        offers.SetCurrentLevel(5);
        at.Game.Run(1);
        Assert.Equal(0, Shown);
        offers.SetCurrentLevel(4);
        offers.SetIsOnMainMenu(true);
        at.Game.Run(1);
        Assert.Equal(0, Shown);
        offers.SetCurrentLevel(5);
        at.Game.Run(1);
        Assert.Equal(1, Shown);
    }

    [Fact]
    public void What_players_do_with_an_offer_is_reported()
    {
        using var at = new ShopCounter();
        var heard = new NotedEvents(World.New("Analytics").Add<KVR_Analytics>());
        var offers = Begin(at);
        offers.sendCustomAnalytics = true;
        offers.SetCurrentLevel(7);
        offers.AnalyticsClickedEvent("S");
        offers.AnalyticsClosedEvent("S");
        Assert.Contains("iap_offers:S:clicked:level_index_7", heard.Events);
        Assert.Contains("iap_offers:S:closed:level_index_7", heard.Events);
    }

    static KVR_IAPMenuButton Entry(ShopCounter at)
    {
        var home = World.New("Entry");
        home.SetActive(false);
        var entry = home.Add<KVR_IAPMenuButton>();
        entry.popupAssetReference = new("ui/shop/offer_window");
        entry.buttons.Add(home.Add<Button>());
        entry.useTimer = true;
        entry.timerText = World.New("Left", home).Add<Text>();
        entry.objectToHide = World.New("Face", home);
        home.SetActive(true);
        at.Game.Frames(2);
        return entry;
    }

    [Fact]
    public void Offer_stands_for_an_hour_a_day_also_while_the_game_is_closed()
    {
        using var at = new ShopCounter();
        _ = KVR_GameSettings.Instance!.InitializeAsync(default);
        at.Game.Frames(3);
        var entry = Entry(at);
        Assert.Equal((true, "01:00:00"), (entry.objectToHide!.Active, entry.timerText!.Text));
        at.Game.Pass(TimeSpan.FromMinutes(59));
        at.Game.Run(2);
        Assert.StartsWith("00:5", entry.timerText.Text);
        at.Game.Run(60);
        Assert.False(entry.objectToHide.Active);

        // Times, as the game is started again so many hours later, and whether the offer stands.
        foreach (var (hours, stands) in ((double, bool)[])[(23, false), (1, true), (0.5, true), (0.6, false)])
        {
            World.Destroy(entry.Object);
            at.Game.Pass(TimeSpan.FromHours(hours));
            entry = Entry(at);
            Assert.Equal(stands, entry.objectToHide!.Active);
        }

        // Closed with its page a while before its end; then his clock is set back by a year.
        World.Destroy(entry.Object);
        at.Game.Day(4);
        entry = Entry(at);
        entry.Object.SetActive(false);
        at.Game.Pass(TimeSpan.FromHours(2));
        entry.Object.SetActive(true);
        Assert.Equal((false, false), (entry.objectToHide!.Active, entry.buttons[0].Interactable));
        at.Game.Day(4);
        World.Destroy(entry.Object);
        (entry = Entry(at)).Object.SetActive(false);
        var window = World.New("Window").Add<KVR_IAPMenuButtonTimer>();
        window.timerText = window.Object.Add<Text>();
        at.Game.Day(-365);
        entry.Object.SetActive(true);
        Assert.Equal("01:00:00", entry.timerText!.Text);
        at.Game.Run(2);
        Assert.StartsWith("59:5", window.timerText.Text);

        PlayerPrefsKVR.SetString(entry.CooldownEndKey, "soon");
        World.Destroy(entry.Object);
        Assert.True(Entry(at).objectToHide!.Active);
    }

    [Fact]
    public void Second_tap_on_an_offer_brings_no_second_window()
    {
        using var at = new ShopCounter();
        _ = KVR_GameSettings.Instance!.InitializeAsync(default);
        at.Game.Frames(3);
        var entry = Entry(at);
        for (int i = 0; i < 3; i++)
            entry.buttons[0].Click();
        at.Game.Run(0.5f);
        entry.buttons[0].Click();
        at.Game.Run(0.5f);
        Assert.Equal(1, Shown);
        at.Game.Tap("Close");
        at.Game.Run(0.5f);
        entry.buttons[0].Click();
        at.Game.Run(0.5f);
        Assert.Equal(1, Shown);
    }

    [Theory]
    [InlineData("USD 9.99", "USD 4.99", "50%")]
    [InlineData("USD 10.00", "USD 8.75", "12%")]
    [InlineData("EUR 9,99", "EUR 4,99", "50%")]
    [InlineData("US $9.99", "4.99", "50%")]
    [InlineData("USD 4.99", "USD 9.98", "100%")]
    [InlineData("USD 0", "USD 4.99", "-")]
    [InlineData("gratis", "USD 4.99", "-")]
    public void Discount_is_told_from_what_the_store_writes(string normal, string less, string shown)
    {
        using var at = new ShopCounter();
        var prices = new PriceList { [nameof(normal)] = normal, [nameof(less)] = less };
        KVR_IAP.provider = prices;
        World.Destroy(at.Purchases.Object);
        at.BeginSelling();
        var home = World.New("Discount");
        home.SetActive(false);
        var discount = home.Add<KVR_IAPDiscountValue>();
        discount.DiscountValue = home.Add<Text>();
        (discount.NormalProduct, discount.DiscountedProduct) = (nameof(normal), nameof(less));
        home.SetActive(true);
        at.Game.Run(11);
        Assert.Equal(shown, discount.DiscountValue.Text);
    }

    /// <summary>Knows prices and nothing else.</summary>
    sealed class PriceList : Dictionary<string, string>, IIApProvider
    {
        public void Initialize(Action? onInitialized) { }

        public void FetchProduct(string productId) => onProductFetchedEvent!(productId, this[productId]);

        public void Purchase(string productId) { }

        public void IsProductAvailable(string productId, Action<bool> response) { }

        public event Action<string, string>? onProductFetchedEvent;
        public event ProductPurchased? onProductPurchasedEvent
        {
            add { }
            remove { }
        }
        public event Action<string, string>? onProductPurchaseFailedEvent
        {
            add { }
            remove { }
        }
    }
}
