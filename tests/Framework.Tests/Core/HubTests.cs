namespace Duskline.Framework.Tests;

public sealed class HubTests
{
    [Fact]
    public void A_won_level_is_told_in_order_and_the_next_one_is_remembered()
    {
        using var game = new TestHost();
        var hub = World.New("Hub").Add<KVR_GameSettings>();
        var heard = new List<string>();
        hub.OnLevelCompletedEvent.Add(() => heard.Add("scene: completed"));
        hub.OnLevelCompleted += () => heard.Add("completed");
        hub.OnGameStateChanged += state => heard.Add(state.ToString());
        hub.OnGameStateChangedEvent.Add(state => heard.Add("scene: " + state));
        hub.OnWinStartedEvent.Add(() => heard.Add("scene: win"));
        hub.OnWinStarted += () => heard.Add("win");
        hub.ChangedLevelIndex += index => heard.Add("level " + index);
        hub.OnChangedGlobalLevelIndex += index => heard.Add("global " + index);
        hub.SetDefaultMaxLevels(10);
        hub.GlobalLevelIndex = hub.DefaultLevelIndex = 10;

        hub.LevelCompleted();
        hub.IncreaseLevelIndex();

        string[] expected =
        [
            "scene: completed",
            "completed",
            "InWinMenu",
            "scene: InWinMenu",
            "scene: win",
            "win",
            "level 1",
            "global 11",
        ];
        Assert.Equal(expected, heard);
        game.Restart();
        hub = World.New("Hub").Add<KVR_GameSettings>();
        Assert.Equal((11, 1), (hub.globalLevelIndex, hub.defaultLevelIndex));
    }

    [Fact]
    public void Announcements_wait_for_remote_values_if_they_must()
    {
        using var game = new TestHost();
        KVR_ConfigUtility.LoadConfig<KVR_GameSettingsManager>()!.IsRequiredForRemoteConfig = true;
        var hub = World.New("Hub").Add<KVR_GameSettings>();
        var heard = new List<string>();
        hub.OnStatusChanged += heard.Add;
        Assert.Equal(["RemoteManager"], hub.DependsOn);
        Assert.True(game.Play(hub.InitializeAsync(default)).IsCompletedSuccessfully);
        game.Run(1);
        Assert.Empty(heard);
        hub.SetIsRemoteConfigInitialized(true);
        game.Frames(2);
        Assert.Equal(["Awake", "Start", "FirstSession"], heard);
    }

    [Fact]
    public void One_cover_hides_the_game_while_the_required_internet_is_away()
    {
        using var game = new TestHost();
        var settings = KVR_ConfigUtility.LoadConfig<KVR_GameSettingsManager>()!;
        settings.IsInternetRequired = true;
        settings.internetCheckInterval = 1;
        settings.AR_NoInternetPrefab = new("ui/kit/panel");
        var hub = World.New("Hub").Add<KVR_GameSettings>();
        game.Web.Answer("example.com", new WebAnswer(WebResult.HttpError, 500));
        game.Play(hub.InitializeAsync(default));
        game.Run(3);
        Assert.Equal(1, Covers());
        game.Web.Answer("example.com", "");
        game.Run(2);
        Assert.Equal(0, Covers());

        static int Covers() =>
            World.Current.Roots.Count(root => root.Alive() && root.Name.StartsWith("Panel"));
    }
}
