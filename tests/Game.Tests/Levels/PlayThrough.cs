using Duskline.Framework;
using quillmoor.bridge;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests.Levels;

public class PlayThrough
{
    [Fact]
    public void Mouse_that_only_moves_and_fires_clears_two_streets()
    {
        using var game = new TestHost();
        game.Load("Main");
        var player = new ScriptedPlayer(game) { UsesMouse = true };
        player.PressPlay();
        player.Until(() => player.ChestsOpened == 2, 300);
        // Hardly a volley goes where nobody is, however quick his rifle is.
        var soldier = GameManager.Instance!._playerManager!;
        Assert.InRange(soldier._TotalMiss, 0, soldier._TotalShot * 2 / 3);
    }

    /// <summary>From one place he sees those who only wait in the next: a guard's friend on a chair, a sentry who looks away.</summary>
    [Theory, InlineData(0, "Sitter"), InlineData(3, "Sentry")]
    public void Who_shoots_everybody_as_early_as_he_can_gets_on(int place, string early)
    {
        using var game = new TestHost();
        PlayerPrefsKVR.SetInt("ENV_SPAWN_INDEX_GLOBAL_SECURE", place);
        game.Load("Main");
        var road = EnvironmentManager.Instance!;
        var player = new ScriptedPlayer(game) { IsEager = true };
        player.PressPlay();
        player.Until(() => road.currentLevel == place + 1, 240);
        Assert.Null(road.GetCurrentEnvironment()!.Object.FindBelow(early)); // his body is gone, too
        player.Until(() => road.currentLevel == place + 2, 240);
    }

    [Fact]
    public void One_finger_gets_the_soldier_through_three_streets()
    {
        using var game = new TestHost();
        game.Load("Main");
        var player = new ScriptedPlayer(game);
        var level = GameManager.Instance!;
        var hub = KVR_GameSettings.Instance!;
        var screens = KVR_GameScreenManager.Instance!;
        player.PressPlay();

        // He dares too much, and begins the street anew.
        Fall("Retry");
        player.Until(() => player.ChestsOpened == 1, 120);
        player.Until(() => hub.globalLevelIndex == 2, 10);

        // The second time he gets up again where he fell.
        Fall("Revive");
        player.Until(() => player.ChestsOpened == 2, 120);

        // The third time he has enough, for a moment.
        Fall("Home");
        player.PressPlay();
        player.Until(() => player.ChestsOpened == 3, 120);
        player.Until(() => hub.globalLevelIndex == 4, 10);

        void Fall(string way)
        {
            player.IsReckless = true;
            player.Until(() => screens.currentFailScreen.Alive(), 120);
            player.IsReckless = false;
            player.Rest();
            game.Run(0.5f);
            game.Tap(way);
            game.Until(() => !screens.currentFailScreen.Alive() && !level.IsLevelFailed, 10);
        }
    }
}
