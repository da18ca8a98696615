using Duskline.Framework;
using quillmoor.bridge;

namespace Duskline.Game.Tests.Levels;

public class PlayThrough
{
    [Fact]
    public void One_finger_gets_the_soldier_through_three_streets()
    {
        using var game = new TestHost();
        game.Load("Main");
        var player = new ScriptedPlayer(game);
        var level = GameManager.Instance!;
        var hub = KVR_GameSettings.Instance!;
        KVR_GameSettings.FailStartArgs? defeat = null;
        hub.OnFailStartedWithArgs += args => defeat = args;
        player.Until(() => level.IsLevelStarted && level.IsInputActive, 20);

        // He dares too much, and begins the street anew.
        player.IsReckless = true;
        player.Until(() => defeat is not null, 120);
        player.IsReckless = false;
        defeat!.Retry!();
        player.Until(() => defeat.WaitRetryUntilCondition!() && !level.IsLevelFailed, 10);
        player.Until(() => player.ChestsOpened == 1, 120);
        player.Until(() => hub.globalLevelIndex == 2, 10);

        // The second time somebody gets him up again where he fell.
        defeat = null;
        player.IsReckless = true;
        player.Until(() => defeat is not null, 120);
        player.IsReckless = false;
        hub.Revive();
        player.Until(() => player.ChestsOpened == 2, 120);
        player.Until(() => player.ChestsOpened == 3, 120);
        player.Until(() => hub.globalLevelIndex == 4, 10);
    }
}
