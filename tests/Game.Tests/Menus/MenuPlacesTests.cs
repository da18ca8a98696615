using Duskline.Engine;
using Duskline.Framework;
using quillmoor.gametools.runtime;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests;

public class MenuPlacesTests
{
    static readonly string[] Tabs = ["Shop", "Inventory", "Battle", "Orders", "Notes"];

    static string Open =>
        KVR_MainMenuButtonsController.Instance!.Buttons.Values.Single(tab => tab.isOpened)._buttonName;

    [Theory]
    [InlineData(1)]
    [InlineData(2, "Inventory", "Battle", "Notes")]
    [InlineData(3, "Shop", "Inventory", "Battle", "Orders", "Notes")]
    public void The_menu_grows_with_him_and_battle_stays_in_the_middle(int level, params string[] shown)
    {
        using var game = new TestHost();
        game.OpenMenuAt(level);
        var bar = World.Find<KVR_MainMenuButtonsController>()!.Object.FindBelow("Tabs")!;
        Assert.Equal(
            shown,
            Tabs.Where(name => bar.Child(name)!.Get<CanvasGroup>() is not { Alpha: 0 } && level > 1)
        );
        if (level > 1)
            Assert.Equal(Screen.Width / 2f, bar.Child("Battle")!.Get<Rect>()!.Centre.X, 1f);
        else
            Assert.Throws<InvalidOperationException>(() => game.Tap("Inventory"));
    }

    [Fact]
    public void Keys_lead_to_every_page_and_escape_one_step_back()
    {
        using var game = new TestHost();
        game.OpenMenuAt(12);
        foreach (
            var (key, tab) in new[]
            {
                (Key.Digit1, "M_Shop"),
                (Key.Digit4, "M_Orders"),
                (Key.Digit3, "M_Battle"),
            }
        )
        {
            game.Type(key);
            Assert.Equal(tab, Open);
        }
        foreach (var (key, tab) in new[] { (Key.Digit2, "M_Inventory"), (Key.Digit5, "M_Notes") })
        {
            game.Type(key);
            Assert.Equal(tab, Open);
            game.Type(Key.Escape);
            Assert.Equal("M_Battle", Open);
        }
        game.Type(Key.Digit4);
        game.Type(Key.Escape);
        Assert.False(IsInSettings());
        game.Type(Key.Escape);
        Assert.True(IsInSettings());
        game.Type(Key.Escape);
        Assert.Equal((false, "M_Battle"), (IsInSettings(), Open));

        static bool IsInSettings() => World.Find<KVR_SettingsUI>().Alive();
    }

    [Fact]
    public void The_map_stands_at_his_level_after_a_restart()
    {
        using var game = new TestHost();
        game.OpenMenuAt(12);
        game.Run(5); // it shows how the level opens, once
        game.Restart();
        game.OpenMenu();
        Assert.Equal(8 * 152, World.Find<MainMenuController>()!.scrollRect!.Offset, 1f);
    }
}
