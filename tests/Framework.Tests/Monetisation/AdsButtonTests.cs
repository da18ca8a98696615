namespace Duskline.Framework.Tests;

public class AdsButtonTests
{
    sealed class Offer
    {
        public readonly KVR_AdsButton Ads;
        public readonly Button Button;
        public readonly SceneObject Film = World.New("Film"),
            Ticket = World.New("Ticket"),
            Count = World.New("Count");
        public int Paid,
            Failed;

        public Offer(AdBreak at)
        {
            var home = World.New("Offer");
            home.SetActive(false);
            Button = home.Add<Button>();
            Ads = home.Add<KVR_AdsButton>();
            (Ads.adTag, Ads.button, Ads.adImages) = ("chest", Button, [Film]);
            (Ads.ticketIconRoot, Ads.ticketValueText) = (Ticket, Count.Add<Text>());
            Ads.rvSuccesfulEvent.Add(() => Paid++);
            Ads.rvFailedEvent.Add(() => Failed++);
            home.SetActive(true);
            at.Game.Frames(2);
        }
    }

    [Fact]
    public void Pays_at_once_while_adverts_are_off()
    {
        using var at = new AdBreak(rules: rules => rules.adsEnabled = false);
        var offer = new Offer(at);
        offer.Button.Click();
        offer.Button.Click();
        Assert.Equal((2, 0, false), (offer.Paid, offer.Failed, offer.Film.Active));
        Assert.DoesNotContain("video chest", at.Network.Asked);
    }

    [Fact]
    public void One_press_asks_once_however_often_it_was_switched()
    {
        using var at = new AdBreak();
        at.Network.Load(true);
        var offer = new Offer(at);
        foreach (var on in (bool[])[false, true, false, true])
        {
            offer.Ads.Enabled = on;
            at.Game.Frames(2);
        }
        offer.Button.Click();
        Assert.Single(at.Network.Asked, "video chest");
        Assert.False(offer.Button.Interactable);
        at.Network.Earned!("chest");
        Assert.Equal((1, true), (offer.Paid, offer.Button.Interactable));

        offer.Ads.Enabled = false;
        at.Game.Frames(2);
        offer.Button.Click();
        Assert.Single(at.Network.Asked, "video chest");
    }

    [Fact]
    public void Can_be_pressed_again_after_a_video_that_was_closed_early()
    {
        using var at = new AdBreak(scripted: false);
        var offer = new Offer(at);
        offer.Button.Click();
        at.Game.Run(1);
        at.Game.Tap("Close");
        Assert.Equal((0, 0, true), (offer.Paid, offer.Failed, offer.Button.Interactable));
    }

    [Fact]
    public void Shows_a_ticket_in_place_of_the_video_and_takes_it()
    {
        using var at = new AdBreak();
        at.GiveTickets(2);
        var offer = new Offer(at);
        Assert.Equal(
            (true, false, "2"),
            (offer.Ticket.Active, offer.Film.Active, offer.Ads.ticketValueText!.Text)
        );
        offer.Button.Click();
        offer.Button.Click();
        Assert.Equal((2, false, false), (offer.Paid, offer.Ticket.Active, offer.Count.Active));
        at.Network.Load(true);
        Assert.True(offer.Film.Active);
    }
}
