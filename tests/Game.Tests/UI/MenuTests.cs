using Duskline.Engine;
using Duskline.Framework;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests;

public class MenuTests
{
    [Fact]
    public void Inventory_opens_from_the_menu_and_leads_back_to_the_battle()
    {
        using var game = new TestHost();
        game.Load("Main");
        game.Until(() => World.Find<KVR_MainMenuController>().Alive(), 30);
        game.Run(1);
        game.Tap("Inventory");
        game.Run(1);
        Assert.True(InventoryMenu.Instance.Alive());
        game.Tap("Close");
        game.Run(1);
        Assert.False(InventoryMenu.Instance.Alive());
        game.Tap("Play");
        game.Until(() => GameManager.Instance!.IsInputActive, 30);
    }
}
