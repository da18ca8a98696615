using Duskline.Framework;
using Duskline.Tests.UI;

namespace Duskline.Tests.Screens;

public class TabTests
{
    static KVR_MainMenuButton Tab(string name, Action<KVR_MainMenuButton> set)
    {
        var holder = World.New("Holder of " + name, GameScreen.Windows);
        holder.SetActive(false);
        holder.Add<Rect>();
        var made = Assets
            .Load<Template>("ui/screens/menu_tab")!
            .Instantiate(holder)
            .Get<KVR_MainMenuButton>()!;
        made._buttonName = name;
        set(made);
        holder.SetActive(true);
        return made;
    }

    [Fact]
    public void A_tab_waits_for_its_level_and_then_says_so()
    {
        using var screen = new GameScreen();
        var hub = KVR_GameSettings.Instance!;
        hub.GlobalLevelIndex = 3;
        int unlocked = 0;
        var tab = Tab("M_Notes", made => made.unlockLevel = 5);
        var soon = Tab("M_Radio", made => made.comingSoon = true);
        tab.UnlockedEvent.Add(() => unlocked++);
        screen.Game.Run(1);
        tab.NotificationPipControl(true);
        Assert.Equal((true, false), (tab.isLocked, tab.uiElement!.gameObjects[1].ActiveSelf));
        Assert.Equal("Level 5: Notes", tab.uiElement.texts[0].Text);
        Assert.Equal("Coming soon", soon.uiElement!.texts[0].Text);
        tab.ButtonClicked();
        Assert.False(tab.isOpened);

        hub.GlobalLevelIndex = 4;
        hub.IncreaseGlobalLevelIndex();
        Assert.Equal((false, 1, true), (tab.isLocked, unlocked, tab.uiElement.gameObjects[1].ActiveSelf));
        Assert.True(soon.isLocked);
        tab.ButtonClicked();
        Assert.True(tab.isOpened);
    }

    [Fact]
    public void A_window_that_was_seen_before_can_be_seen_again()
    {
        using var screen = new GameScreen();
        var first = Tab("First", Window);
        var second = Tab("Second", Window);
        screen.Game.Run(1);
        foreach (var tab in new[] { first, second, first, second })
        {
            tab.ButtonClicked();
            screen.Game.Run(1);
            Assert.True(tab.GetSpawnedWindow().OrNull() is { Object.Active: true });
            Assert.False((tab == first ? second : first).GetSpawnedWindow().Alive());
        }

        static void Window(KVR_MainMenuButton tab)
        {
            tab.SpawnThisPrefab = new("ui/windows/question");
            tab.DestroyWhenClose = true;
        }
    }
}
