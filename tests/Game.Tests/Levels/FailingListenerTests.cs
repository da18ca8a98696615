using System.Linq.Expressions;
using System.Reflection;
using Duskline.Framework;
using quillmoor.bridge;

namespace Duskline.Game.Tests.Levels;

/// <summary>Whoever is called back may fail. It costs a line in the log, never the way on.</summary>
public class FailingListenerTests
{
    static GameManager Level => GameManager.Instance!;
    static KVR_GameScreenManager Screens => KVR_GameScreenManager.Instance!;

    [Theory]
    [InlineData("start", "OnLevelStarted OnLevelStart OnEnteredTriggerAction ReachedDestinationAction")]
    [InlineData("end", "OnChangedGlobalLevelIndex OnLevelComplete EnvSpawnAction EnvAreaExitAction")]
    [InlineData("defeat", "OnFailStarted OnFailClosed OnLoadScreenShown OnLoadBegin OnLevelReset FirstEnvSpawnedAction")]
    [InlineData("way home", "OnLoadStarted OnLoadBegin OnLevelReset OnLoadComplete OnScreenHidden OnMainMenuStarted")]
    public void The_game_goes_on_after(string moment, string failing)
    {
        using var game = new TestHost();
        PlayerPrefsKVR.SetInt("ENV_SPAWN_INDEX_GLOBAL_SECURE", 0);
        PlayerPrefsKVR.SetInt(PlayerManager.LastStopKey, 3);
        game.OpenMenu();
        LetAllFail();
        game.Log.Expect("fails: ");

        var player = new ScriptedPlayer(game);
        player.PressPlay();
        player.Until(() => Level._playerManager!.isInTrigger, 20);
        switch (moment)
        {
            case "end":
                player.Until(() => KVR_GameSettings.Instance!.globalLevelIndex == 3, 120);
                break;
            case "defeat":
                Level._playerManager!._health!.Kill();
                game.Until(() => Screens.currentFailScreen.Alive(), 5);
                game.Run(0.5f);
                game.Tap("Retry");
                game.Run(2);
                break;
            case "way home":
                Level.LeaveForMenu();
                game.Run(2);
                player.PressPlay();
                break;
        }
        player.Until(() => Level._playerManager!.isInTrigger, 20);
        var stop = Level._playerManager!.CurrentPlayerTrigger;
        player.Until(() => Level._playerManager!.CurrentPlayerTrigger != stop, 60);
        Assert.All(failing.Split(' '), name => Assert.True(game.Log.Has("fails: " + name), name));
    }

    [Fact]
    public void The_loading_screen_lifts_whatever_fails_behind_it()
    {
        using var game = new TestHost();
        game.OpenMenu();
        game.Log.Expect("ready");
        Screens.StartLoadingScreen(Fail("shown"), Fail("begin"), Fail("complete"), Fail("hidden"), () => throw new("ready"));
        game.Until(() => !Screens.isLoadingScreenActive, 20);

        Action Fail(string when)
        {
            game.Log.Expect(when);
            return () => throw new(when);
        }
    }

    /// <summary>In front of all who listen already: they must hear of it all the same.</summary>
    static void LetAllFail()
    {
        Component[] tellers =
        [
            KVR_GameSettings.Instance!, Screens, Level, EnvironmentManager.Instance!, Level._playerManager!,
        ];
        const BindingFlags All =
            BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static;
        foreach (var teller in tellers)
            foreach (var field in teller.GetType().GetFields(All))
                if (
                    field.FieldType.IsAssignableTo(typeof(Delegate))
                    && field.FieldType.GetMethod("Invoke") is { } call
                    && call.ReturnType == typeof(void)
                )
                {
                    var error = new InvalidOperationException("fails: " + field.Name);
                    var failing = Expression.Lambda(
                        field.FieldType,
                        Expression.Throw(Expression.Constant(error)),
                        call.GetParameters().Select(one => Expression.Parameter(one.ParameterType))
                    );
                    field.SetValue(teller, Delegate.Combine(failing.Compile(), (Delegate?)field.GetValue(teller)));
                }
    }
}
