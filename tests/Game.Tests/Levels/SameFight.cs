using System.Diagnostics;
using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text;

namespace Duskline.Game.Tests.Levels;

/// <summary>A fault seen once must come again with the same seed, on another day and in another program.</summary>
public class SameFight
{
    const string Argument = "--play-and-tell";
    const float Seconds = 45;

    [Fact]
    public void The_same_seed_plays_the_same_fight_in_another_process()
    {
        var program = System.Environment.ProcessPath!;
        string[] library =
            Path.GetFileNameWithoutExtension(program) == "dotnet" ? [typeof(SameFight).Assembly.Location] : [];
        using var other = Process.Start(
            new ProcessStartInfo(program, (string[])[.. library, Argument]) { RedirectStandardOutput = true }
        )!;
        var here = Play();
        var there = other.StandardOutput.ReadToEnd();
        other.WaitForExit();
        Assert.Equal(here.ReplaceLineEndings(), there.ReplaceLineEndings());
    }

    [ModuleInitializer]
    internal static void Run()
    {
        if (System.Environment.GetCommandLineArgs() is not [_, Argument])
            return;
        AgreedBefore.Agree(); // its turn would come later
        Console.Write(Play());
        System.Environment.Exit(0);
    }

    /// <summary>One line a second: the player, his bullets, and everybody's place and health.</summary>
    static string Play()
    {
        using var game = new TestHost(seed: 7);
        game.Load("Main");
        var player = new ScriptedPlayer(game);
        player.PressPlay();
        var story = new StringBuilder();
        for (double next = World.Clock.Now + 1, end = next + Seconds; next < end; next++)
        {
            player.Until(() => World.Clock.Now >= next, 5);
            Tell(story);
        }
        return story.ToString();
    }

    static void Tell(StringBuilder story)
    {
        var level = GameManager.Instance!;
        var soldier = level._playerManager!;
        story.Append(CultureInfo.InvariantCulture, $"{soldier.Object.Position:0.000} {soldier._health!.CurrentHealth:0.0} ");
        story.Append(CultureInfo.InvariantCulture, $"{soldier.CurrentGun.OrNull()?.currentBullets}");
        foreach (var enemy in level._enemyLevelManager!._allEnemyList)
            if (enemy.Alive())
                story.Append(CultureInfo.InvariantCulture, $" | {enemy.Object.Position:0.000} {enemy._isDead}");
        story.AppendLine();
    }
}
