using Duskline.Framework;
using Duskline.Tests.UI;

namespace Duskline.Tests.Screens;

public class ScreenManagerTests
{
    readonly List<string> told = [];

    /// <summary>
    /// A scene with the screens of the level flow, and a level that only writes down what it is asked.
    /// </summary>
    KVR_GameScreenManager Begin(bool withLoading)
    {
        var holder = World.New("Screens");
        holder.SetActive(false);
        var screens = holder.Add<KVR_GameScreenManager>();
        screens.enableStartScreen = false;
        screens.failScreenPrefab = new("ui/screens/fail");
        screens.loadingScreenPrefab = new("ui/screens/loading");
        screens.ReplayFailLoadingTransition = withLoading;
        screens.loadingDurationBar = 1;
        holder.SetActive(true);
        var hub = KVR_GameSettings.Instance!;
        hub.OnFailClosed += () => told.Add("fail closed");
        hub.OnRetry += () => told.Add("retry pressed");
        hub.OnRevived += () => told.Add("revived");
        KVR_GameScreenManager.OnRequestInterstitialAd += told.Add;
        return screens;
    }

    void Fall(TestHost game, KVR_GameScreenManager screens)
    {
        KVR_GameSettings.Instance!.FailStarted(() => told.Add("level begins"), null, null, null);
        game.Until(() => screens.currentFailScreen.Alive(), 2);
        game.Run(0.5f);
        told.Clear();
    }

    [Theory]
    [InlineData(false, "fail_retry, level begins, fail closed, retry pressed")]
    [InlineData(true, "fail_retry, level begins, retry pressed, fail closed")]
    public void Retry_tells_everybody_in_turn_and_ends_in_the_level(bool withLoading, string expected)
    {
        using var screen = new GameScreen();
        var screens = Begin(withLoading);
        screen.Game.Frames(2);
        Fall(screen.Game, screens);
        var home = screens.currentFailScreen!.buttons[1];
        screen.Game.Tap("Retry");
        home.Click(); // another finger, lifted a moment later
        // The video was asked for before he gave up on it: nobody may get up in a level that is built anew.
        screens.RequesteddRvSuccessful("fail_revive");
        screen.Game.Run(4);
        Assert.Equal(expected, string.Join(", ", told));
        Assert.Equal(GameState.InLevel, KVR_GameSettings.Instance!.CurrentGameState);
        Assert.False(screens.currentFailScreen.Alive() || screens.isLoadingScreenActive);
    }

    [Fact]
    public void Only_the_reward_that_was_asked_for_brings_him_back()
    {
        using var screen = new GameScreen();
        var screens = Begin(false);
        screen.Game.Frames(2);
        Fall(screen.Game, screens);
        screens.RequesteddRvSuccessful("FAIL_REVIVE");
        Assert.Empty(told);
        screens.RequesteddRvSuccessful("fail_revive");
        screens.RequesteddRvSuccessful("fail_revive");
        screen.Game.Run(1);
        Assert.Equal(["revived"], told);
        Assert.False(screens.currentFailScreen.Alive());
    }

    [Fact]
    public void Loading_waits_for_the_level_and_takes_one_at_a_time()
    {
        using var screen = new GameScreen();
        var screens = Begin(false);
        screen.Game.Frames(2);
        bool isReady = false;
        Load("");
        Load("second ");
        screen.Game.Run(4);
        Assert.Equal(["shown", "begins"], told);
        isReady = true;
        screen.Game.Run(3);
        Assert.Equal(["shown", "begins", "complete", "hidden"], told);
        Assert.False(screens.currentLoadingScreen.Alive());

        void Load(string who) =>
            screens.StartLoadingScreen(
                () => told.Add(who + "shown"),
                () => told.Add(who + "begins"),
                () => told.Add(who + "complete"),
                () => told.Add(who + "hidden"),
                () => isReady
            );
    }

    [Fact]
    public void Start_screen_waits_for_the_players_answer_and_for_whatever_still_loads()
    {
        using var screen = new GameScreen();
        int finished = 0;
        KVR_GameScreenManager.OnStartScreenFinished += () => finished++;
        var screens = World.New("Screens").Add<KVR_GameScreenManager>();
        screen.Game.Run(5);
        var shown = screens.currentStartScreen!;
        Assert.Equal(("0%", false), (shown.texts[1].Text, shown.sliders[0].Object.Active));

        screens.AcceptPolicy();
        screen.Game.Run(screens.startScreenDelayLoad + screens.startScreenLoadingDuration / 2);
        Assert.InRange(shown.sliders[0].Value, 0.4f, 0.6f);
        KVR_GameSettings.Instance!.IsAllPackagesInitialized = false;
        screen.Game.Run(5);
        Assert.Equal(("100%", 0), (shown.texts[1].Text, finished));

        // Something never answers: the game goes on without it.
        screen.Game.Log.Expect("Timed out waiting for Packages Initialization! Proceeding anyway...");
        screen.Game.Run(30);
        Assert.Equal((false, 1), (shown.Alive(), finished));
    }
}
