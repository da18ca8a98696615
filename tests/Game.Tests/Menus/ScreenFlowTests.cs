using Duskline.Engine;
using Duskline.Framework;
using quillmoor.bridge;
using quillmoor.gametools.runtime;
using quillmoor.uimanager.runtime;

namespace Duskline.Game.Tests;

/// <summary>Into the fight, down, and on by each of the ways that a defeat leaves.</summary>
public class ScreenFlowTests
{
    static GameManager Level => GameManager.Instance!;
    static KVR_GameScreenManager Screens => KVR_GameScreenManager.Instance!;

    [Fact]
    public void Ten_defeats_leave_no_screen_behind_and_no_button_dead()
    {
        using var game = new TestHost();
        PlayerPrefsKVR.SetInt(FirstShotHint.Key, 1); // he knows how to fight
        game.Load("Main");
        var seen = new List<string>();
        for (int round = 0; round < 10; round++)
        {
            game.Until(() => Screens.currentMainMenu.OrNull() is { Object.Active: true }, 20);
            game.Until(() => !Screens.currentStartScreen.Alive() && !Screens.isLoadingScreenActive, 20);
            game.Run(0.5f);
            seen.Add(Visible());
            game.Tap("Play");
            Fight(game);
            string fight = Visible();
            Fall(game, "Revive");
            Fight(game);
            Assert.Equal(fight, Visible());
            Fall(game, "Retry");
            Fight(game);
            Assert.Equal(fight, Visible());
            Fall(game, "Home");
        }
        // The first fight brings what later ones use again.
        Assert.Single(seen.Skip(1).Distinct());
        Assert.DoesNotContain("Defeat", seen[^1]);
        game.Run(3);
        Assert.Equal(0, World.Find<MainMenuController>()!.scrollRect!.Offset, 1f);
    }

    [Fact]
    public void Listener_that_throws_stops_neither_the_fight_nor_an_upgrade_nor_the_way_home()
    {
        using var game = new TestHost();
        PlayerPrefsKVR.SetInt(FirstShotHint.Key, 1);
        game.OpenMenu();
        game.Log.Expect("at the start");
        game.Log.Expect("at home");
        game.Log.Expect("at the bench");
        KVR_GameSettings.Instance!.OnLevelStarted += () => throw new InvalidOperationException("at the start");
        KVR_GameSettings.Instance!.OnMainMenuStarted += () => throw new InvalidOperationException("at home");
        game.Tap("Play");
        Fight(game);
        var bag = KVR_InventoryInstance.Instance!.Inventories["Inventory"];
        bag.OnItemUpgraded += (_, _) => throw new InvalidOperationException("at the bench");
        bag.AddItem("Money", 1000);
        var rifle = bag.GetItemEntry("Ranger Rifle")!;
        int level = rifle.currentLevel;
        bag.levelUpService.SetupUpgrade(rifle).upgradeButtonClickedAction(null);
        Assert.Equal(level + 1, rifle.currentLevel);
        Fall(game, "Home");
        game.Until(() => Screens.currentMainMenu.OrNull() is { Object.Active: true }, 20);
        Assert.Equal(3, game.Log.Lines.Count(line => line.Level == LogLevel.Error));
    }

    [Fact]
    public void A_new_player_is_shown_how_to_fight_until_he_does_it()
    {
        using var game = new TestHost();
        game.OpenMenu();
        game.Tap("Play");
        game.Until(IsShown, 20);
        game.Run(5);
        Assert.True(IsShown());

        // Whoever leaves or falls while it is up has learnt nothing.
        GoHome(game);
        game.Until(() => Level.Stage == Stage.Home && !Screens.isLoadingScreenActive, 20);
        game.Run(1);
        Assert.False(IsShown());
        game.Tap("Play");
        game.Until(IsShown, 20);
        Fall(game, "Revive");
        game.Until(IsShown, 5);

        var finger = game.Press(960, 540);
        game.Until(() => !IsShown(), 5);
        finger.Lift();
        Assert.Equal(1, PlayerPrefsKVR.GetInt(FirstShotHint.Key, 0));
    }

    static bool IsShown() => Visible().Contains("Drag");

    [Fact]
    public void Who_fires_by_himself_is_not_told_how()
    {
        using var game = new TestHost();
        game.OpenMenu();
        game.Tap("Play");
        var soldier = Level._playerManager!;
        game.Until(() => Level.IsInputActive && soldier.isInTrigger, 20);
        var finger = game.Press(960, 540);
        game.Until(() => soldier._TotalShot > 0, 5);
        finger.Lift();
        for (int i = 0; i < 10; i++)
        {
            game.Run(0.5f);
            Assert.False(IsShown());
        }
    }

    [Fact]
    public void Play_pressed_while_he_arrives_behind_the_menu_brings_the_fight()
    {
        using var game = new TestHost();
        PlayerPrefsKVR.SetInt("ENV_SPAWN_INDEX_GLOBAL_SECURE", 1);
        game.Load("Main");
        KVR_GameSettings.Instance!.GlobalLevelIndex = 2;
        var soldier = Level._playerManager!;
        game.Until(() => Screens.currentMainMenu.Alive() && !Screens.currentStartScreen.Alive(), 20);
        game.Until(() => soldier.isInTrigger, 20);
        game.Run(0.5f);
        game.Tap("Take"); // the second level has opened a tab
        game.Run(0.5f);
        soldier.SetIsInTrigger(false); // the view is still on its way to him
        Level.Play();
        game.Run(0.2f);
        soldier.SetIsInTrigger(true);
        Fight(game);
        Assert.True(Level.currentInGame!.Object.Active && Level.IsInputActive);
        game.Press(960, 540);
        game.Until(() => soldier.IsZoomedIn, 1);
    }

    [Fact]
    public void Home_in_the_midst_of_a_fight_and_back_to_the_same_enemies()
    {
        using var game = new TestHost();
        game.Load("Main");
        var soldier = Level._playerManager!;
        for (int visit = 0; visit < 3; visit++)
        {
            game.Until(() => Screens.currentMainMenu.OrNull() is { Object.Active: true }, 20);
            game.Until(() => !Screens.currentStartScreen.Alive() && !Screens.isLoadingScreenActive, 20);
            game.Run(0.5f);
            Assert.False(Level.currentInGame.OrNull() is { Object.Active: true });
            game.Tap("Play");
            game.Until(() => Level.IsLevelStarted, 20);
            if (visit == 0) // he has changed his mind before the soldier is there
            {
                GoHome(game);
                game.Run(5);
                continue;
            }
            Fight(game);
            game.Until(() => soldier.isInTrigger, 20);
            Assert.Equal(1, soldier._playerTriggerIndex);
            var finger = game.Press(960, 540);
            game.Until(() => soldier.IsZoomedIn, 1);
            GoHome(game);
            finger.Lift();
        }
    }

    [Fact]
    public void Defeat_lasts_until_the_soldier_is_well_again_wherever_the_player_goes()
    {
        using var game = new TestHost();
        game.OpenMenu();
        Assert.Equal(Stage.Home, Level.Stage);
        game.Tap("Play");
        Assert.Equal(Stage.Entering, Level.Stage);
        Fight(game);
        Assert.Equal(Stage.Fighting, Level.Stage);
        Level.LevelFailed("");
        Assert.Equal(Stage.Fallen, Level.Stage);
        Assert.True(Level.IsLevelFailed && !Level.IsLevelStarted);
        Fall(game, "Home");
        Assert.Equal(Stage.Leaving, Level.Stage);
        game.Until(() => !Level.IsLevelFailed, 10);
        game.Until(() => Level.Stage == Stage.Home, 10);
        Assert.False(Level.IsLevelStarted);
    }

    [Fact]
    public void Home_pressed_while_the_shutter_still_slides_away_leads_home()
    {
        using var game = new TestHost();
        game.OpenMenu();
        game.Tap("Play");
        Fight(game);
        Fall(game, "Retry");
        game.Until(() => Screens.isLoadingScreenActive && Screens.IsSceneCovered, 5);
        game.Until(() => !Screens.IsSceneCovered, 5);
        GoHome(game);
        game.Until(() => Screens.currentMainMenu!.Object.Active && !Screens.isLoadingScreenActive, 20);
        game.Run(1);
        game.Tap("Play");
        Fight(game);
    }

    static void GoHome(TestHost game)
    {
        KVR_UIManager.Instance!.OpenSettingsMenu();
        game.Run(0.5f);
        game.Tap("Home");
    }

    [Fact]
    public void Victory_leads_home_or_into_the_same_level_again()
    {
        using var game = new TestHost();
        PlayerPrefsKVR.SetBool("KVRU_M_Notes_Unlocked", true); // no window comes in between
        game.Load("Main");
        game.Until(() => Screens.currentMainMenu.Alive() && !Screens.currentStartScreen.Alive(), 20);
        game.Run(0.5f);
        game.Tap("Play");
        Fight(game);
        Screens.Success();
        game.Run(1);
        game.Tap("Replay");
        game.Run(1);
        Fight(game);
        Screens.Success();
        game.Run(1);
        game.Tap("Continue");
        game.Until(() => Screens.currentMainMenu!.Object.Active && !Screens.isLoadingScreenActive, 20);
        game.Run(1);
        Assert.False(Level.currentInGame.OrNull()?.Object.Active);
        Assert.Equal("street_2", EnvironmentManager.Instance!.GetCurrentEnvironment()!.ID);
        game.Tap("Play");
        Fight(game);
        Assert.Equal("Level 2", Level.currentInGame!.texts[0].Text);
    }

    [Fact]
    public void Who_cannot_wait_and_presses_before_the_fight_begins_need_not_press_again()
    {
        using var game = new TestHost();
        game.OpenMenu();
        game.Tap("Play");
        game.Frames(20);
        Assert.False(Level.IsInputActive);
        game.Press(960, 540);
        game.Run(4);
        Assert.True(Level._playerManager!._TotalShot > 0);
    }

    [Fact]
    public void The_fight_has_its_own_music_whichever_way_he_comes_back_into_it()
    {
        using var game = new TestHost();
        game.OpenMenu();
        game.Tap("Play");
        foreach (string way in (string[])["Revive", "Retry", "Home"])
        {
            Fight(game);
            Fall(game, way);
            game.Run(5);
            Assert.Equal([way == "Home" ? "music_menu" : "music_battle"], Tunes());
        }
        game.Tap("Play");
        Fight(game);
        game.Run(1);
        Assert.Contains("jingle_start", Tunes());
        GameManager.Instance!.LeaveForMenu();
        game.Run(3);
        Assert.Equal(["music_menu"], Tunes());

        IEnumerable<string> Tunes() =>
            from sound in game.Heard
            where sound.IsPlaying && sound.Volume > 0
            let name = sound.Clip!.Name
            where name.StartsWith("music") || name.StartsWith("jingle")
            select name;
    }

    [Theory]
    [InlineData("Retry")]
    [InlineData("Continue")]
    [InlineData("Replay")]
    public void First_advert_is_explained_where_he_can_answer_it(string way)
    {
        using var game = new TestHost();
        var rules = KVR_AdsConfig.Instance!;
        (rules.adsEnabled, rules.fsAdDelay) = (true, 0);
        game.OpenMenu();
        game.Tap("Play");
        Fight(game);
        if (way == "Retry")
            Level._playerManager!._health!.Kill();
        else
            Screens.Success();
        game.Until(() => Screens.currentFailScreen.Alive() || Screens.currentWinScreen.Alive(), 5);
        game.Run(0.5f);
        game.Tap(way);
        game.Run(1);
        Assert.True(World.Clock.IsHeld);
        game.Tap("Ok");
        if (way == "Continue")
            game.Until(() => Level.Stage == Stage.Home && !Screens.isLoadingScreenActive, 20);
        else
            Fight(game);
        Assert.False(World.Clock.IsHeld);
    }

    static void Fight(TestHost game)
    {
        game.Until(() => Level.IsLevelStarted && Level.IsInputActive && !Screens.isLoadingScreenActive, 20);
        game.Run(1.5f);
    }

    [Fact]
    public void Defeat_says_why_he_fell()
    {
        using var game = new TestHost();
        PlayerPrefsKVR.SetInt(FirstShotHint.Key, 1);
        game.OpenMenu();
        game.Tap("Play");
        Fight(game);
        var soldier = Level._playerManager!;
        var shooter = World.New("Raider");
        Assert.Equal("A soldier hit you in the open.", Told(() => Hit(shooter)));
        Assert.Equal("You fell from thirst. Drink in time.", Told(Starve));
        Assert.Equal("One of ours has fallen.", Told(() => Level.LevelFailed("Ally Died")));

        void Hit(SceneObject from)
        {
            soldier._canShootable = true;
            soldier.GetDamageFromEnemy(from, 10000);
        }

        void Starve()
        {
            soldier.thirst = 0;
            soldier._health!.Kill();
        }

        string Told(Action end)
        {
            end();
            game.Until(() => Screens.currentFailScreen.Alive(), 5);
            game.Run(0.5f);
            var words = Screens.currentFailScreen!.TextAt(1)!.Text;
            game.Tap("Revive");
            game.Until(() => !Screens.currentFailScreen.Alive(), 5);
            game.Run(1);
            return words;
        }
    }

    static void Fall(TestHost game, string way)
    {
        Level._playerManager!._health!.Kill();
        game.Until(() => Screens.currentFailScreen.Alive(), 5);
        game.Run(0.5f);
        game.Tap(way);
        game.Until(() => !Screens.currentFailScreen.Alive(), 5);
    }

    /// <summary>
    /// Every screen and window that stands, hidden ones too: what is left over costs memory and taps.
    /// </summary>
    static string Visible() =>
        string.Join(
            '\n',
            Screens
                .Object.Children.Concat(KVR_UIManager.Instance!.defaultPopupParent!.Children)
                .Select(one => $"{one.Name}{(one.Active ? "" : " (hidden)")}")
                .Order()
        );
}
