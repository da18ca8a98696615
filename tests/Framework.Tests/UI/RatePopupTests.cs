using Duskline.Framework;
using quillmoor.bridge;
using quillmoor.uimanager.runtime;

namespace Duskline.Tests.UI;

public class RatePopupTests
{
    static KVR_GameSettings Hub => KVR_GameSettings.Instance!;

    [LiveOrNull]
    static KVR_UIElement? Popup =>
        GameScreen.Manager.GetspawnedUIsWithTag("Popup").Find(one => one.Object.Name == "Rating");

    static void Begin(GameScreen screen, int every = 7)
    {
        screen.Game.Until(() => Hub.GameSettingsManager is not null, 5);
        (Hub.GameSettingsManager!.enableRatePopup, Hub.GameSettingsManager.ratePopupRepeatInterval) = (
            true,
            every
        );
        GameScreen.Manager.Object.Add<KVR_RatePopupManager>().Initialize();
    }

    /// <summary>Comes home at a level, and closes what is there. True if he was asked.</summary>
    static bool IsAskedAt(GameScreen screen, int level)
    {
        Hub.GlobalLevelIndex = level;
        Hub.MainMenuStarted();
        screen.Game.Run(1);
        var isAsked = Popup is not null;
        Popup?.Close();
        screen.Game.Run(1);
        return isAsked;
    }

    [Fact]
    public void He_is_asked_once_at_every_seventh_level()
    {
        using var screen = new GameScreen();
        Begin(screen);
        int[] levels = [6, 7, 7, 8, 13, 14, 14, 21];
        Assert.Equal([7, 14, 21], levels.Where(level => IsAskedAt(screen, level)));

        Hub.GlobalLevelIndex = 28;
        Hub.MainMenuStarted();
        Hub.LevelStarted(); // PLAY came first: the next time he is asked
        screen.Game.Run(1);
        Assert.Null(Popup);
        Assert.True(IsAskedAt(screen, 28));

        Hub.GameSettingsManager!.ratePopupRepeatInterval = 0;
        Assert.Equal([7], ((int[])[6, 7, 14]).Where(level => IsAskedAt(screen, level)));
    }

    [Fact]
    public void Stars_shine_up_to_the_tapped_one_and_whoever_has_rated_is_left_in_peace()
    {
        using var screen = new GameScreen();
        Begin(screen);
        Hub.GlobalLevelIndex = 7;
        Hub.MainMenuStarted();
        screen.Game.Run(1);
        foreach (var star in (int[])[3, 1])
        {
            screen.Game.Tap(star.ToString());
            Assert.Equal(
                star,
                Popup!.buttons.Count(one => one.Get<KVR_UIColorTemplateBinder>() is { ColorSlot: "Select" })
            );
        }
        screen.Game.Tap("Rate");
        screen.Game.Run(1);
        Assert.Null(Popup);
        Assert.Equal(
            Hub.GameSettingsManager!.androidStoreUrl,
            Uri.UnescapeDataString(screen.Game.Links.Single())
        );

        screen.Restart();
        Begin(screen);
        Assert.False(IsAskedAt(screen, 14));
    }
}
