using System.Numerics;
using Duskline.Framework;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests;

public sealed class ConsentTests
{
    [Fact]
    public void The_first_start_asks_and_the_second_does_not()
    {
        using var game = new TestHost();
        KVR_DataUsage.SetUserConsent(UserResponse.Unknown);
        game.Load("Main");
        game.Until(() => World.Find<KVR_DataUsageUI>().Alive());
        // However long he reads.
        game.Run(60);
        Assert.False(KVR_DataUsage.IsSettled);
        ReadThePolicy(game);
        game.Tap("Agree");
        game.Until(() => World.Find<KVR_MainMenuController>().Alive());
        game.Run(2);
        var menus = new List<KVR_MainMenuController>();
        World.FindAll(menus);
        Assert.Single(menus);
        Assert.True(KVR_DataUsage.MayIdentify);

        game.Restart();
        game.Load("Main");
        game.Until(() => World.Find<KVR_MainMenuController>().Alive());
        Assert.False(World.Find<KVR_DataUsageUI>().Alive());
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
