using System.Numerics;
using Duskline.Framework;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests;

public sealed class ConsentTests
{
    /// <summary>The ad network asks with our window, too, but starts before the question.</summary>
    [Theory]
    [InlineData(KVR_DataUsageConfig.ConsentProvider.Custom)]
    [InlineData(KVR_DataUsageConfig.ConsentProvider.Mediation)]
    public void The_first_start_asks_and_the_second_does_not(KVR_DataUsageConfig.ConsentProvider form)
    {
        using var game = new TestHost();
        KVR_DataUsage.SetUserConsent(UserResponse.Unknown);
        Ask(form);
        game.Load("Main");
        game.Until(() => World.Find<KVR_DataUsageUI>().Alive());
        // However long he reads.
        game.Run(60);
        Assert.False(KVR_DataUsage.IsSettled || KVR_Ads.Instance.OrNull() is { rvAvailable: true });
        ReadThePolicy(game);
        game.Tap("Agree");
        game.Until(() => World.Find<KVR_MainMenuController>().Alive());
        game.Run(2);
        var menus = new List<KVR_MainMenuController>();
        World.FindAll(menus);
        Assert.Single(menus);
        Assert.True(KVR_DataUsage.MayIdentify && KVR_Ads.Instance!.rvAvailable);

        game.Restart();
        Ask(form);
        game.Load("Main");
        game.Until(() => World.Find<KVR_MainMenuController>().Alive());
        Assert.False(World.Find<KVR_DataUsageUI>().Alive());
    }

    static void Ask(KVR_DataUsageConfig.ConsentProvider form)
    {
        KVR_AdsConfig.Instance!.adsEnabled = KVR_AdsConfig.Instance.rvEnabled = true;
        KVR_DataUsageConfig.Instance!.consentProvider = form;
        if (form != KVR_DataUsageConfig.ConsentProvider.Mediation)
            return;
        var steps = InitializationProfile.GetDefault()!.Steps;
        steps.Single(step => step.Id == "DataUsage").DependsOn = ["Ads"];
        steps.Single(step => step.Id == "Ads").DependsOn = [];
    }

    /// <summary>
    /// However the servers behave: the menu comes, and nobody can tell this player from another.
    /// </summary>
    [Theory]
    [InlineData(LocalServer.Manner.Answers)]
    [InlineData(LocalServer.Manner.TalksRubbish)]
    [InlineData(LocalServer.Manner.IsSilent)]
    public void Without_a_yes_nothing_that_identifies_the_player_leaves_the_machine(LocalServer.Manner manner)
    {
        using var server = new LocalServer(manner);
        using var game = new TestHost();
        game.Log.Expect("Failed to load prefab 'no window'");
        if (manner != LocalServer.Manner.Answers)
            foreach (
                var what in (string[])
                    ["GDPR fetching", "Privacy Policy couldn't", "Terms and conditions couldn't"]
            )
                game.Log.Expect(what);
        World.Current.System<WebSystem>().Instead = null;
        KVR_DataUsage.SetUserConsent(UserResponse.Unknown);
        var consent = KVR_DataUsageConfig.Instance!;
        // The question fails as well, so nobody ever says yes.
        (consent.DataUsageUIName, consent.globalConsentTimeoutSeconds) = ("no window", 1);
        consent.regionServiceAddress = server.Address;
        consent.privacyPolicyTextFetchURL = consent.termsAndConditionsTextFetchURL = server.Address + "text";
        KVR_AnalyticsConfig.Instance!.eventsAddress = server.Address + "events";
        KVR_RemoteManagerConfig.Instance!.remoteValuesAddress = server.Address + "values";
        AdNetworkConfig.Instance!.serverAddress = server.Address + "adverts";
        KVR_AdsConfig.Instance!.adsEnabled = KVR_AdsConfig.Instance.rvEnabled = true;

        game.Load("Main");
        KVR_Analytics.Instance!.SendCustomEvent("too early");
        Play(game, () => World.Find<KVR_MainMenuController>().Alive());
        KVR_Analytics.Instance!.SendCustomEvent("menu seen");
        Play(game, () => server.Heard("menu seen") > 0 && server.Heard("/adverts") > 0);
        Assert.Equal(0, server.Heard("\"player\""));
        Assert.Equal(0, server.Heard("ifa="));
        foreach (var telling in (string?[])["Cookie", "User-Agent", "Authorization", Device.Id, Device.Name])
            Assert.Equal((telling, 0), (telling, telling is null ? 0 : server.Heard(telling)));

        if (manner != LocalServer.Manner.Answers)
            return;
        KVR_DataUsage.SetUserConsent(UserResponse.Yes);
        KVR_Analytics.Instance!.SendCustomEvent("agreed");
        Play(game, () => server.Heard("agreed") > 0);
        Assert.Equal(1, server.Heard("\"player\""));
    }

    /// <summary>Real time passes for the servers, too.</summary>
    static void Play(TestHost game, Func<bool> until)
    {
        for (int i = 0; !until(); i++)
        {
            Assert.True(i < 6000, "It never came.");
            Thread.Sleep(1);
            game.Frames(3);
        }
    }

    static void ReadThePolicy(TestHost game)
    {
        var body = World.Find<KVR_DataUsageUI>()!.body;
        var words = body.Get<Rect>()!.Bounds;
        var link = new Vector2(words.Max.X, words.Max.Y);
        while (body.LinkAt(link) != "privacy")
            link = link.X > words.Min.X ? link with { X = link.X - 10 } : new(words.Max.X, link.Y - 10);
        game.Press(link.X, link.Y).Lift();
        game.Until(() => World.Find<KVR_PrivacyPolicyUI>().Alive(), 2);
        game.Run(0.5f);
        Assert.Contains("What stays with you", World.Find<KVR_PrivacyPolicyUI>()!.body.Text);
        game.Tap("Close");
        game.Run(0.5f);
        Assert.False(World.Find<KVR_PrivacyPolicyUI>().Alive());
    }
}
