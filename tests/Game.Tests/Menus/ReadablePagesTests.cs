using Duskline.Engine;
using Duskline.Framework;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests;

public class ReadablePagesTests
{
    /// <summary>Units; smaller letters can't be read in a small window.</summary>
    const float Smallest = 17;

    static readonly (int Width, int Height)[] windows =
    [
        (1024, 768),
        (1080, 1920),
        (900, 1500),
        (900, 1000),
        (1920, 1080),
    ];

    [Fact]
    public void No_text_is_cut_off_or_covers_another_in_any_window_or_language()
    {
        using var game = new TestHost();
        game.OpenMenuAt(12);
        OwnEverything(game);
        var found = new SortedSet<string>();
        Look("M_Battle");
        game.Type(Key.Digit1);
        Look("M_Shop");
        game.Type(Key.Digit4);
        Look("M_Orders");
        game.Type(Key.Digit2);
        for (var page = Key.Digit1; page <= Key.Digit3; page++)
        {
            game.Type(page);
            Read(World.Find<InventoryMenu>()!.Object);
        }
        game.Type(Key.Escape);
        game.Type(Key.Escape);
        Read(World.Find<KVR_SettingsUI>()!.Object);
        Assert.True(found.Count == 0, string.Join('\n', found));

        void Look(string tab) =>
            Read(KVR_MainMenuButtonsController.Instance!.Buttons[tab].GetSpawnedWindow()!.Object);

        void Read(SceneObject window)
        {
            foreach (var (width, height) in windows)
            foreach (var language in (string[])["German", "Russian", "English"])
            {
                Screen.SetPixels(width, height);
                Words.Set(language);
                game.Frames();
                var where = $"{width} x {height}";
                var texts = WrittenText.In(window);
                Assert.NotEmpty(texts);
                foreach (var text in texts)
                {
                    if (text.Height < Smallest - 0.1f)
                        found.Add($"{where}: {text.Height:0.0} units: {text}");
                    if (text.Beyond > 2)
                        found.Add($"{where}: too long by {text.Beyond:0}: {text}");
                    if (text.LeavesWindow)
                        found.Add($"{where}: beyond the window's edge: {text}");
                    if (texts.Find(text.LiesOver) is { } other)
                        found.Add($"{where}: {text} lies over {other}");
                }
            }
        }
    }

    /// <summary>The fullest pages: some of everything, and two guns in his hands.</summary>
    static void OwnEverything(TestHost game)
    {
        foreach (var item in (string[])["Money", "Food", "Water", "First Aid"])
            KVR_InventoryInstance.Instance!.DefaultInventory!.AddItem(item, 500, notify: false);
        game.BuyAndEquip("Patrol Pistol");
    }
}
