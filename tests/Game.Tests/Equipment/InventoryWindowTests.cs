using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests.Equipment;

public class InventoryWindowTests
{
    static TestHost OpenMenu()
    {
        var game = new TestHost();
        game.Load("Main");
        game.Until(() => World.Find<KVR_MainMenuController>().Alive(), 30);
        game.Run(2);
        return game;
    }

    [Fact]
    public void A_hundred_openings_leave_nothing_behind()
    {
        using var game = OpenMenu();
        LookThroughAllPages(game, 5);
        var before = new Holdings();
        LookThroughAllPages(game, 100);
        var left = string.Join('\n', new Holdings().Since(before, more: 90));
        Assert.True(left == "", left);
        Assert.Equal(0, PictureSystem.Here.Covers);
    }

    static void LookThroughAllPages(TestHost game, int times)
    {
        for (int i = 0; i < times; i++)
        {
            game.Tap("Inventory");
            game.Run(0.3f);
            game.Tap("Character");
            game.Run(0.3f);
            game.Tap("Notes");
            game.Run(0.1f);
            game.Tap("Close");
            game.Until(() => !InventoryMenu.Instance.Alive(), 2);
            game.Run(0.2f);
        }
        game.Run(3);
    }
}
