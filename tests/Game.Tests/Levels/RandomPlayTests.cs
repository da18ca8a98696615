using Duskline.Framework;
using Duskline.Tests;
using quillmoor.loginmanager.runtime;

namespace Duskline.Game.Tests.Levels;

public class RandomPlayTests(ITestOutputHelper output)
{
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Whatever_he_presses_there_is_a_way_on(int seed) => Play(seed, minutes: 2);

    /// <summary>
    /// An hour takes a minute. <c>SEED=7 MINUTES=60 dotnet
    /// tests/Game.Tests/bin/Release/net10.0/Duskline.Game.Tests.dll -explicit only -class "*RandomPlayTests"
    /// -showLiveOutput</c> With <c>ACCOUNTS=1</c> he can sign in, at servers in this process; then no two runs are equal.
    /// With <c>SLOW=2</c> each asset takes up to two seconds.
    /// </summary>
    [Fact(Explicit = true)]
    public void For_an_hour()
    {
        using var servers = Wish.For("ACCOUNTS", 0) == 1 ? new Servers() : null;
        Play(Wish.For("SEED", 1), Wish.For("MINUTES", 60), servers);
    }

    /// <summary>Accounts, and copies of his progress.</summary>
    sealed class Servers : IDisposable
    {
        readonly HttpClient browser = new();
        readonly IDisposable[] all;

        public Servers()
        {
            var home = $"http://127.0.0.1:{LoopbackServer.FreePort()}/";
            var social = new AccountServer(home + LocalServices.Social);
            var accounts = new AccountServer(home, social);
            var copies = new CloudServer(accounts, home + LocalServices.Copies);
            all = [social, accounts, copies, new ObjectServer(accounts, home + LocalServices.Store), browser];
            LocalServices.Use(home);
        }

        /// <summary>For the game that is about to start.</summary>
        public void Connect()
        {
            World.Current.System<WebSystem>().Instead = null;
            Device.Browser = address =>
            {
                _ = browser.GetAsync(address);
                return true;
            };
        }

        public void Dispose() => Array.ForEach(all, static one => one.Dispose());
    }

    /// <summary>The same for <c>PLACE=4</c>, the fifth of the road, and those after it.</summary>
    [Fact(Explicit = true)]
    public void Whatever_comes_between_there_is_a_way_on()
    {
        int seed = Wish.For("SEED", 1);
        using var game = new TestHost(seed) { Slowness = Wish.Slowness(seed) };
        PlayerPrefsKVR.SetInt("ENV_SPAWN_INDEX_GLOBAL_SECURE", Wish.For("PLACE", 0));
        game.Load("Main");
        var player = new InterruptedPlayer(game, seed);
        try
        {
            player.Begin();
            while (player.Seconds < Wish.For("MINUTES", 60) * 60)
                player.Play();
        }
        finally
        {
            output.WriteLine("Last steps:\n" + string.Join('\n', player.Steps.TakeLast(12)));
        }
    }

    void Play(int seed, int minutes, Servers? servers = null)
    {
        using var game = new TestHost(seed) { Slowness = Wish.Slowness(seed) };
        // He has thought better of buying or signing in, there is no copy yet, he slept over the store's question, or the
        // disk takes nothing. The servers answer in real time, of which ten seconds of play have little.
        foreach (
            var told in (string[])
                [
                    "UserCancelled",
                    "[Authentication",
                    "not signed in",
                    "No JSON data",
                    "The store has not answered",
                    "Settings could not be saved",
                    "its goods could not be saved",
                    "A key could not be kept",
                    "The disk refuses the copy",
                    "Step timeout: AuthenticationManager",
                ]
        )
            game.Log.Allow(told);
        PlayerSteps.HaveReached(seed % 5 == 0 ? 1 : seed * 7 % 40 + 1);
        PlayerPrefsKVR.SetInt("ENV_SPAWN_INDEX_GLOBAL_SECURE", seed % 5 == 0 ? 0 : seed * 7 % 16);
        var player = new RestlessPlayer(game, seed, Begin) { HasCopies = servers is not null };
        Begin();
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
            output.WriteLine("Last steps: " + string.Join(" | ", player.Steps.TakeLast(Wish.For("STEPS", 60))));
        }

        // Each copy of the game has its own services: the first one none, as shipped, the second one all.
        void Begin()
        {
            if (seed % 3 != 1)
                PracticeStore.Open();
            servers?.Connect();
            KVR_AdsConfig.Instance!.adsEnabled = KVR_AdsConfig.Instance.rvEnabled = seed % 2 == 0;
            game.Load("Main");
        }
    }
}
