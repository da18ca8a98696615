using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests;

/// <summary>What a player does in many tests.</summary>
static class PlayerSteps
{
    /// <summary>Starts the game and waits until its menu stands still.</summary>
    public static void OpenMenu(this TestHost game)
    {
        game.Load("Main");
        game.Until(() => World.Find<KVR_MainMenuController>().Alive(), 30);
        game.Run(2);
    }

    /// <summary>Taps its middle, whatever lies there.</summary>
    public static void TapOn(this TestHost game, Component what)
    {
        var middle = what.Get<Rect>()!.Centre;
        game.Press(middle.X, middle.Y).Lift();
    }
}
