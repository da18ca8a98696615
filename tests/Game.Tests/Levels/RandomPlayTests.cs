using System.Globalization;
using Duskline.Framework;

namespace Duskline.Game.Tests.Levels;

public class RandomPlayTests(ITestOutputHelper output)
{
    [Fact]
    public void Whatever_he_presses_there_is_a_way_on() => Play(seed: 1, minutes: 4);

    /// <summary>
    /// An hour takes a minute. <c>SEED=7 MINUTES=60 dotnet
    /// tests/Game.Tests/bin/Release/net10.0/Duskline.Game.Tests.dll -explicit only -class "*RandomPlayTests"
    /// -showLiveOutput</c>
    /// </summary>
    [Fact(Explicit = true)]
    public void For_an_hour()
    {
        int seed = Setting("SEED", 1);
        Play(seed, Setting("MINUTES", 60));
    }

    /// <summary>The same for <c>PLACE=4</c>, the fifth of the road, and those after it.</summary>
    [Fact(Explicit = true)]
    public void Whatever_comes_between_there_is_a_way_on()
    {
        int seed = Setting("SEED", 1);
        using var game = new TestHost(seed);
        PlayerPrefsKVR.SetInt("ENV_SPAWN_INDEX_GLOBAL_SECURE", Setting("PLACE", 0));
        game.Load("Main");
        var player = new InterruptedPlayer(game, seed);
        try
        {
            player.Begin();
            while (World.Clock.UnscaledNow < Setting("MINUTES", 60) * 60)
                player.Play();
        }
        finally
        {
            output.WriteLine("Last steps:\n" + string.Join('\n', player.Steps.TakeLast(12)));
        }
    }

    static int Setting(string name, int other) =>
        int.TryParse(System.Environment.GetEnvironmentVariable(name), CultureInfo.InvariantCulture, out int set)
            ? set
            : other;

    void Play(int seed, int minutes)
    {
        using var game = new TestHost(seed);
        game.Load("Main");
        var player = new RestlessPlayer(game, seed);
        try
        {
            while (player.Seconds < minutes * 60)
            {
                player.Play();
                if (game.Log.Unexpected() is not "" and var errors)
                    Assert.Fail(errors);
            }
        }
        finally
        {
            output.WriteLine($"{player.Seconds:0} s, {player.Fights} fights, {player.Restarts} restarts");
            output.WriteLine("Last steps: " + string.Join(" | ", player.Steps.TakeLast(60)));
        }
    }
}
