/*
 * Checks which value KVR_RemoteManager ends up with when built-in parameters, a provider, a server
 * and the last good answer compete, and how config fields take it over. Manager builds one with
 * its built-in parameters, and the tests then run InitializeAsync on the clock of the TestHost.
 * SlowProvider and SlowServer stand for sources that answer late or not at all.
 */
using System.Net;
using Duskline.Tests;

namespace Duskline.Framework.Tests;

/// <summary>
/// The starting values are what must remain when a remote value is blank or can't be converted.
/// </summary>
public sealed class PaceConfig : KVR_Config
{
    [RemoteParameter]
    public int Speed = 1;

    [RemoteParameter]
    public float Height = 1;

    [RemoteParameter]
    public UnlockType Unlock = UnlockType.Gem;
}

public sealed class RemoteTests
{
    static KVR_RemoteManager Manager(params KVR_MyValues[] parameters)
    {
        var home = World.New("Remote");
        // Switched off until the parameters are in the list, so that the manager doesn't wake up
        // to an empty one.
        home.SetActive(false);
        var manager = home.Add<KVR_RemoteManager>();
        manager._RemoteParametersList.Add(new() { parameters = [.. parameters] });
        home.SetActive(true);
        return manager;
    }

    static KVR_MyValues Value(string name, string value, KVR_Enums.Types type) =>
        new()
        {
            Name = name,
            Value = value,
            Type = type,
        };

    [Fact]
    public void Late_values_are_handed_out_when_they_come()
    {
        using var game = new TestHost();
        var manager = Manager(
            Value("SPEED", "1", KVR_Enums.Types.Int),
            Value("Height", "0.5", KVR_Enums.Types.Float)
        );
        manager.RegisterProvider(new SlowProvider(8, Value("Speed", "3", 0), Value("speed", "4", 0)));
        // Null means that the event never came, so a call before the manager was ready can be told
        // from no call.
        bool? readyInside = null;
        KVR_RemoteManager.onRemoteConfigCompleteEvent += _ => readyInside = manager.isRemoteConfigReady;

        var step = manager.InitializeAsync(default);
        // The provider needs 8 seconds but start-up waits only about 5: unfinished at 4.9,
        // finished at 5.1. The values come later, within the 8.6 seconds run in all.
        game.Run(4.9f);
        Assert.False(step.IsCompleted);
        game.Run(0.2f);
        Assert.True(step.IsCompletedSuccessfully);
        Assert.Null(readyInside);
        game.Run(3.5f);

        // Fails on null too, so it also proves that the event came, and came before the manager
        // called itself ready.
        Assert.False(readyInside);
        Assert.True(manager.isRemoteConfigReady);
        // Names match whatever their case, and the later of two wins: "Speed" 3, then "speed" 4.
        // Height, which the provider didn't send, keeps its built-in text.
        Assert.Equal(4, manager.remoteConfigValues["SPEED"]);
        Assert.Equal("0.5", manager.remoteConfigValues["Height"]);
    }

    sealed class SlowProvider(float seconds, params KVR_MyValues[] values) : IRemoteConfigProvider
    {
        public string ProviderName => "Analytics";

        /// <summary>
        /// Waits on the game's clock, so the seconds pass with game.Run and not in real time.
        /// </summary>
        public Task Initialize() => Task.Delay(TimeSpan.FromSeconds(seconds), World.Clock);

        public Task<List<KVR_MyValues>> FetchRemoteConfigs(List<KVR_MyValues> keys) =>
            Task.FromResult<List<KVR_MyValues>>([.. values]);
    }

    [Fact]
    public void Settings_take_good_values_once_and_keep_their_own_for_bad_ones()
    {
        using var game = new TestHost();
        // German writes decimals with a comma, so "0.25" read by the rules of the language
        // wouldn't give a quarter.
        using var culture = new InCulture("de-DE");
        game.Log.Expect("[Pace] Failed to apply remote value for Speed. Value: fast.");
        var manager = Manager(
            Value("Speed", "fast", KVR_Enums.Types.String),
            Value("Height", "0.25", KVR_Enums.Types.String),
            Value("Unlock", " ", KVR_Enums.Types.String)
        );
        var pace = new PaceConfig();
        pace.RegisterMarkedFieldsToRemoteConfig();
        // Registering twice must not apply a value twice, which would show as a second complaint
        // about Speed.
        pace.RegisterMarkedFieldsToRemoteConfig();
        game.Play(manager.InitializeAsync(default));

        // The blank Unlock keeps Gem without a complaint; the only one allowed is about "fast".
        Assert.Equal((1, 0.25f, UnlockType.Gem), (pace.Speed, pace.Height, pace.Unlock));
        Assert.Single(game.Log.Lines, line => line.Text.Contains("Failed to apply"));
        // Halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4.
        Assert.Equal(2, RemoteFields.ConvertTo(typeof(int), 2.5f));
        Assert.Equal(4, RemoteFields.ConvertTo(typeof(int), 3.5f));
    }

    [Fact]
    public void Values_come_from_the_server_and_else_from_the_last_good_answer()
    {
        using var game = new TestHost();
        KVR_RemoteManagerConfig.Instance!.remoteValuesAddress = "https://values.example/map";
        game.Web.Answer("values.example", "{\"Speed\":7}");
        var manager = Manager(Value("Speed", "1", KVR_Enums.Types.Int));
        game.Play(manager.InitializeAsync(default));
        Assert.Equal(7, manager.remoteConfigValues["Speed"]);

        game.Restart();
        KVR_RemoteManagerConfig.Instance!.remoteValuesAddress = "https://values.example/map";
        // Without a connection the 7 of the last start must win over the built-in 1.
        game.Web.Answer("values.example", new WebAnswer(WebResult.NoConnection));
        manager = Manager(Value("Speed", "1", KVR_Enums.Types.Int));
        game.Play(manager.InitializeAsync(default));
        Assert.Equal(7, manager.remoteConfigValues["Speed"]);

        // Nor does one that answers too late bring the built-in value back.
        game.Restart();
        using var server = new SlowServer();
        // Takes the prepared answers away, so that the request really goes to the server on this
        // machine.
        World.Current.System<WebSystem>().Instead = null;
        KVR_RemoteManagerConfig.Instance!.remoteValuesAddress = server.Address + "/map";
        manager = Manager(Value("Speed", "1", KVR_Enums.Types.Int));
        game.Play(manager.InitializeAsync(default));
        Assert.Equal(7, manager.remoteConfigValues["Speed"]);
    }

    sealed class SlowServer : LoopbackServer
    {
        /// <summary>
        /// Writes no reply, so whoever asks has to give up by himself.
        /// </summary>
        protected override void Answer(HttpListenerContext call) { }
    }
}
