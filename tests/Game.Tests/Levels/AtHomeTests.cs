using System.Text;
using Duskline.Framework;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests.Levels;

/// <summary>Whoever goes home finds the fight as he left it, however long he stays in the menu.</summary>
public class AtHomeTests(ITestOutputHelper output)
{
    static GameManager Level => GameManager.Instance!;
    static PlayerManager Soldier => Level._playerManager!;

    /// <summary>The stops at which something happens by itself, by their segment and how many of its stops he has reached.</summary>
    [Theory]
    [InlineData(2, 3)] // somebody waits to be saved
    [InlineData(4, 2)] // a sentry at knife point
    [InlineData(4, 4)] // a hostage, who is shot in the end
    [InlineData(4, 5)] // a rest
    [InlineData(5, 3)] // papers
    [InlineData(7, 2)] // a door, kicked in slow motion
    [InlineData(7, 3)] // a leader on his way out
    [InlineData(7, 4)] // a chest
    public void Nothing_of_a_fight_goes_on_behind_the_menu(int segment, int stopsReached) =>
        Stay(segment, stopsReached, seconds: 60);

    /// <summary>
    /// Four minutes for <c>dotnet tests/Game.Tests/bin/Release/net10.0/Duskline.Game.Tests.dll -explicit only -class
    /// "*AtHomeTests" -showLiveOutput</c>
    /// </summary>
    [Fact(Explicit = true)]
    public void Nor_does_it_in_five_minutes_at_any_stop_of_the_road()
    {
        int places = 0;
        for (int segment = 0; segment < 16; segment++)
            for (int stop = 0, last = 1; stop <= last; stop++, places++)
            {
                last = Stay(segment, stop, seconds: 300);
                output.WriteLine($"Segment {segment + 1}, {stop} of {last} stops reached");
            }
        output.WriteLine($"{places} places");
    }

    /// <returns>How many stops that segment has.</returns>
    static int Stay(int segment, int stopsReached, int seconds)
    {
        using var game = new TestHost();
        PlayerPrefsKVR.SetInt("ENV_SPAWN_INDEX_GLOBAL_SECURE", segment);
        PlayerPrefsKVR.SetInt(PlayerManager.LastStopKey, stopsReached);
        PlayerPrefsKVR.SetFloat("PlayerHunger", 60);
        game.Load("Main");
        var player = new ScriptedPlayer(game);
        player.PressPlay();
        game.Until(() => Soldier.CurrentPlayerTrigger.OrNull() is { IsPlayerEnter: true }, 20);
        int begun = StopsBegun(game);
        var left = Soldier.CurrentPlayerTrigger;
        game.Type(Key.Escape);
        game.Tap("Home");
        // The road has been built anew, and he stands on it again.
        game.Until(() => Soldier.isInTrigger && Soldier.CurrentPlayerTrigger != left, 20);
        game.Run(1);

        var stop = Soldier.CurrentPlayerTrigger!;
        string then = Everything(game);
        game.Run(seconds);
        Assert.Equal((Stage.Home, stop), (Level.Stage, Soldier.CurrentPlayerTrigger));
        Assert.Equal(then, Everything(game));
        Assert.Equal(begun, StopsBegun(game));

        int stops = Soldier._enemyLevelManager!._playerTrigger.Count;
        player.PressPlay();
        player.Until(() => stop.IsPlayerExit || Level.IsLevelFailed, 120);
        Assert.False(Level.IsLevelFailed);
        return stops;
    }

    /// <summary>As the reports about players count them.</summary>
    static int StopsBegun(TestHost game) =>
        game.Log.Lines.Count(line => line.Text.Contains("Trigger enter tracked"));

    /// <summary>What he has, how he and all others fare, and what lies on the screen.</summary>
    static string Everything(TestHost game)
    {
        var all = new StringBuilder();
        foreach (var (name, owned) in KVR_InventoryInstance.Instance!.DefaultInventory!.Items)
            all.AppendLine($"{owned.quantity} {name}");
        all.AppendLine($"Health {Soldier._health!.CurrentHealth}, hunger {Soldier.hunger}, thirst {Soldier.thirst}");
        all.AppendLine($"Slow {Soldier.IsSlowMotionActive}, checkpoint {Level._checkPointManager!.LevelCheckPointIndex}");
        foreach (var one in Level._enemyLevelManager!._allEnemyList.Concat(Level._enemyLevelManager._allFriendlyList))
            all.AppendLine($"{one} {one._health!.CurrentHealth}");
        foreach (var hostage in Level._enemyLevelManager._allHostagesList)
            all.AppendLine($"{hostage} {hostage._health!.CurrentHealth} {hostage.Rescued}");
        foreach (var window in KVR_UIManager.Instance!.defaultPopupParent!.Children)
            all.AppendLine($"{window}");
        return all.ToString();
    }
}
