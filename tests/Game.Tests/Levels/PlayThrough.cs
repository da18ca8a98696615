using Duskline.Framework;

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
        player.Until(() => level.IsLevelStarted && level.IsInputActive, 20);

        player.Until(() => player.ChestsOpened == 1, 240);
    }
}
