namespace Duskline.Framework.Tests;

public sealed class StoreButtonTests
{
    /// <summary>A card with a button of its own, as content makes it.</summary>
    static KVR_IAPButton Card(Action<KVR_IAPButton>? change = null)
    {
        var home = World.New("Card");
        home.SetActive(false);
        var card = home.Add<KVR_IAPButton>();
        card.productID = "money_1";
        card.buttons.Add(home.Add<Button>());
        card.priceText = World.New("Price", home).Add<Text>();
        change?.Invoke(card);
        home.SetActive(true);
        return card;
    }

    static Currency Money(int amount) => new() { ItemName = "Money", Amount = amount };

    [Fact]
    public void Press_buys_and_the_goods_come_as_one()
    {
        using var at = new ShopCounter();
        var told = new List<string>();
        var card = Card(card =>
        {
            card.currencies = [Money(100), Money(50)];
            (card.BonusRewardForFirstPurchase, card.BonusCurrencies) = (true, [Money(7)]);
            card.PurchaseConsumable.Add(goods => told.Add(string.Join(' ', goods.Amounts)));
        });
        KVR_InventoryInstance.Instance!.Inventory()!.ItemAdded += (_, amount) => told.Add($"added {amount}");
        Assert.Equal("EUR 4.90", card.priceText!.Text);
        card.buttons[0].Click();
        Assert.False(card.buttons[0].Interactable);
        at.Store.Pay();
        Assert.True(card.buttons[0].Interactable);
        at.Store.Pay(transaction: "t2");
        // The bonus once in the life of an install.
        Assert.Equal(["100 50 7", "added 157", "100 50", "added 150"], told);
    }

    [Fact]
    public void Who_left_the_page_in_the_middle_finds_his_goods_and_a_button_that_works()
    {
        using var at = new ShopCounter();
        int before = ShopCounter.Money;
        var card = Card();
        card.buttons[0].Click();
        card.Object.SetActive(false);
        at.Store.Pay();
        Assert.Equal(before + 500, ShopCounter.Money);
        card.Object.SetActive(true);
        card.buttons[0].Click();
        Assert.Equal(["buy money_1", "confirm t1", "buy money_1"], at.Store.Asked);
    }

    [Fact]
    public void Pack_that_is_bought_once_is_given_once_and_shows_as_bought_everywhere()
    {
        using var at = new ShopCounter();
        int before = ShopCounter.Money;
        void Once(KVR_IAPButton card)
        {
            (card.isConsumable, card.alsoHasCurrencies) = (false, true);
            card.purchasedGos.Add(World.New("Tick", card.Object));
        }
        // On the page and in the offer's window at once, and a smaller pack that it contains.
        KVR_IAPButton[] cards =
        [
            Card(Once),
            Card(Once),
            Card(card =>
            {
                Once(card);
                (card.productID, card.ParentPacks) = ("bare", ["money_1"]);
            }),
        ];
        Assert.All(cards, card => Assert.False(card.purchasedGos[0].Active));
        at.Store.Pay();
        Assert.Equal(before + 500, ShopCounter.Money);
        at.Store.Pay("tags_1", "t2");
        Assert.All(cards, card =>
            Assert.Equal((true, false), (card.purchasedGos[0].Active, card.buttons[0].Interactable))
        );
    }

    [Fact]
    public void Game_may_buy_in_its_own_way()
    {
        using var at = new ShopCounter();
        KVR_IAPConfig.Instance!.useInternalIAPLogic = false;
        var told = new List<string>();
        var card = Card(card =>
        {
            card.OnFetchProduct.Add(product => told.Add($"fetch {product}"));
            card.OnTryPurchase.Add(product => told.Add($"try {product}"));
            card.OnPurchaseSuccess.Add(() => told.Add("never"));
        });
        int before = ShopCounter.Money;
        card.buttons[0].Click();
        Assert.False(card.buttons[0].Interactable);
        card.PurchaseSuccess("money_1", "receipt");
        Assert.Equal(["fetch money_1", "try money_1"], told);
        Assert.Equal((before + 500, true), (ShopCounter.Money, card.buttons[0].Interactable));
        Assert.Empty(at.Store.Asked);
    }

    [Fact]
    public void Free_thing_comes_at_every_press_that_may_be_made()
    {
        using var at = new ShopCounter();
        int before = ShopCounter.Money;
        var home = World.New("Free");
        home.SetActive(false);
        var free = home.Add<KVR_FreeItem>();
        free.FreeItemList = [Money(3)];
        free._freeItemButton = home.Add<Button>();
        home.SetActive(true);
        free._freeItemButton.Click();
        free._freeItemButton.Click();
        free._freeItemButton.Interactable = false;
        free.AddItem();
        Assert.Equal(before + 6, ShopCounter.Money);
    }

    [Fact]
    public void Menu_of_goods_comes_once_however_often_it_is_asked_for()
    {
        using var at = new ShopCounter(store =>
            store.Products = [new("money_2", "EUR", 1), new("tags_1", "EUR", 1), new("tags_2", null, 0)]
        );
        var page = World.New("Page", KVR_UIManager.Instance!.Object);
        var controller = page.Add<KVR_IAPMenuController>();
        (controller.iapMenuReference, controller.iapMenuParent) = (new("ui/shop/goods"), page);
        controller.OpenIAPMenu();
        controller.SpawnIAPMenu();
        controller.SpawnIAPMenu();
        at.Game.Run(0.5f);
        Assert.Single(page.Children);
        // What the store doesn't sell, or names no price for, isn't there.
        var cards = new List<KVR_IAPButton>();
        page.GetAllInChildren(cards);
        Assert.Equal(["money_2", "tags_1"], cards.Select(card => card.productID));
        controller.CloseIAPMenu();
        at.Game.Run(0.5f);
        Assert.False(controller.iapMenu!.Object.Active);
        controller.DestroyIAPMenu();
        at.Game.Frames(2);
        controller.SpawnIAPMenu();
        at.Game.Run(0.5f);
        Assert.Single(page.Children);
    }
}
