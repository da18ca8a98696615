using System.Diagnostics;
using System.Net;
using Duskline.Tests;

namespace Duskline.Framework.Tests;

/// <summary>Two machines and one account: newer progress is never replaced by older without the player's word.</summary>
public sealed class UnaskedSaveTests : IDisposable
{
    const string Document = "/Duskline/ada.json";

    readonly CloudServer server = new();

    /// <summary>Each has its own store and keys.</summary>
    readonly WatchedStore here = new(),
        there = new();

    public void Dispose() => server.Dispose();

    /// <summary>Starts the game on that machine.</summary>
    TestHost On(WatchedStore machine)
    {
        var game = new TestHost();
        Files.Use(machine);
        CloudTests.SignIn(server, oneFile: true, "ada");
        return game;
    }

    static string SaveUnasked(TestHost game) => CloudTests.Ask(game, PlayerPrefsKVR.SaveDataForCloudUnasked);

    int SavedGold()
    {
        using var game = On(new());
        Assert.Equal("start, done", CloudTests.Ask(game, PlayerPrefsKVR.LoadDataFromCloud));
        return PlayerPrefsKVR.GetInt("gold", 0);
    }

    [Fact]
    public void Progress_of_another_machine_stays_until_he_has_decided()
    {
        using (var game = On(here))
        {
            PlayerPrefsKVR.SetInt("gold", 10);
            Assert.Equal("start, done", SaveUnasked(game));
            PlayerPrefsKVR.SetInt("gold", 20);
            Assert.Equal("start, done", SaveUnasked(game));
        }
        using (var game = On(there))
        {
            PlayerPrefsKVR.SetInt("gold", 1);
            int asked = 0;
            OtherCopy.OnFound += () => asked++;
            Assert.Equal("start, " + OtherCopy.Reason, SaveUnasked(game));
            int requests = server.Requests;
            Assert.Equal("start, " + OtherCopy.Reason, SaveUnasked(game));
            Assert.Equal((1, requests), (asked, server.Requests));
            Assert.Equal(
                "start, done",
                CloudTests.Ask(game, (_, start, done, failed) => OtherCopy.Waiting!.Load(start, done, failed))
            );
            Assert.Null(OtherCopy.Waiting);
            game.Restart();
            CloudTests.SignIn(server, oneFile: true, "ada");
            Assert.Equal(20, PlayerPrefsKVR.GetInt("gold", 0));
            PlayerPrefsKVR.SetInt("gold", 30);
            Assert.Equal("start, done", SaveUnasked(game));
        }
        using (var game = On(here))
        {
            Assert.Equal("start, " + OtherCopy.Reason, SaveUnasked(game));
            Assert.Equal(
                "start, done",
                CloudTests.Ask(game, (_, start, done, failed) =>
                    OtherCopy.Waiting!.KeepMine(start, done, failed)
                )
            );
            Assert.Equal("start, done", SaveUnasked(game));
        }
        Assert.Equal(20, SavedGold());
    }

    [Fact]
    public void A_lost_answer_and_a_race_take_nothing_away()
    {
        using var game = On(here);
        PlayerPrefsKVR.SetInt("gold", 10);
        server.HearsTwice = true;
        Assert.Equal("start, done", SaveUnasked(game));
        server.HearsTwice = false;

        game.Log.Expect("save failed");
        server.LosesAnswers = true;
        PlayerPrefsKVR.SetInt("gold", 15);
        Assert.StartsWith("start, RealtimeDb", SaveUnasked(game));
        server.LosesAnswers = false;
        PlayerPrefsKVR.SetInt("gold", 20);
        Assert.Equal("start, done", SaveUnasked(game));

        // Another machine saves in between, in the same second.
        PlayerPrefsKVR.SetInt("gold", 30);
        var before = server.Documents[Document];
        var number = Json.Read<RealtimeDbJsonSaveData>(before).LastModified;
        var other = before.Replace("20", "77").Replace($"{number}", $"{number + 1}");
        server.BeforeNextSave = () => server.Documents[Document] = other;
        for (int save = 0; save < 2; save++)
            Assert.Equal("start, " + OtherCopy.Reason, SaveUnasked(game));
        Assert.NotNull(OtherCopy.Waiting);
        Assert.Equal(other, server.Documents[Document]);
    }

    [Fact]
    public void After_damage_the_good_copy_is_asked_about()
    {
        using var game = On(here);
        game.Log.Expect("Failed to load JSON store");
        PlayerPrefsKVR.SetInt("gold", 10);
        PlayerPrefsKVR.SetInt("level", 3);
        Assert.Equal("start, done", SaveUnasked(game));
        for (int start = 0; start < 2; start++)
        {
            game.Restart();
            if (start == 0)
                Files.Write(JsonStore.JsonFileName, Files.Read(JsonStore.JsonFileName)[..^60]);
            CloudTests.SignIn(server, oneFile: true, "ada");
            Assert.Equal("start, " + OtherCopy.Reason, SaveUnasked(game));
        }
    }

    [Fact]
    public void What_is_restored_stays_until_the_next_start()
    {
        using (var game = On(here))
        {
            PlayerPrefsKVR.LetTravel("Notebook_");
            PlayerPrefsKVR.SetInt("Money", 5000);
            PlayerPrefsKVR.SetString("KVR_Analytics_PlayerId", "this machine");
            PlayerPrefsKVR.SetInt("KVR_Settings_Quality", 3);
            Prefs.SetInt("Notebook_Read_a", 1);
            Prefs.SetInt("Picture", 3);
            Assert.Equal("start, done", CloudTests.Ask(game, PlayerPrefsKVR.SaveDataForCloud));
        }
        Assert.DoesNotContain("this machine", server.Documents[Document]);
        using var other = On(there);
        PlayerPrefsKVR.LetTravel("Notebook_");
        PlayerPrefsKVR.SetInt("Money", 1000);
        PlayerPrefsKVR.SetString("kvr_auth_token", "x");
        Prefs.SetInt("Notebook_Read_b", 1);
        Prefs.SetInt("Picture", 1);
        Assert.Equal("start, done", CloudTests.Ask(other, PlayerPrefsKVR.LoadDataFromCloud));

        // A manager that still holds the old amount, and a note that he reads.
        PlayerPrefsKVR.SetInt("Money", 1001);
        PlayerPrefsKVR.SetInt("Orders", 1);
        PlayerPrefsKVR.DeleteKey("Money");
        PlayerPrefsKVR.DeleteKey("kvr_auth_token");
        Prefs.SetInt("Notebook_Read_c", 1);
        PlayerPrefsKVR.SetInt("KVR_Settings_Quality", 1);
        // He turns away before he starts it anew.
        Assert.Equal("start, done", SaveUnasked(other));
        other.Restart();
        Files.Use(there);
        PlayerPrefsKVR.LetTravel("Notebook_");
        Hooks.Run(When.BeforeFirstScene);
        Assert.Equal(5000, PlayerPrefsKVR.GetInt("Money", 0));
        Assert.False(PlayerPrefsKVR.HasKey("Orders"));
        Assert.False(PlayerPrefsKVR.HasKey("kvr_auth_token"));
        Assert.Equal(["Notebook_Read_a"], Prefs.Names("Notebook_"));
        Assert.Equal((1, 1), (Prefs.GetInt("Picture"), PlayerPrefsKVR.GetInt("KVR_Settings_Quality", 0)));
    }

    /// <summary>Each has found a page of its own, and none is ever taken for the other's.</summary>
    [Fact]
    public void Two_notebooks_stay_apart()
    {
        PlayOn(here, "a", Save);
        PlayOn(there, "b", game =>
        {
            Assert.Equal("start, done", CloudTests.Ask(game, PlayerPrefsKVR.LoadDataFromCloud));
            Save(game);
        });
        Assert.Equal(["Notebook_a"], PagesOf(here));
        Assert.Equal(["Notebook_a"], PagesOf(there));

        // One who has found none yet.
        PlayOn(new(), page: null, Save);
        PlayOn(there, "c", game => CloudTests.Ask(game, PlayerPrefsKVR.LoadDataFromCloud));
        Assert.Empty(PagesOf(there));

        static void Save(TestHost game) =>
            Assert.Equal("start, done", CloudTests.Ask(game, PlayerPrefsKVR.SaveDataForCloud));
    }

    void PlayOn(WatchedStore machine, string? page, Action<TestHost> play)
    {
        using var game = On(machine);
        PlayerPrefsKVR.LetTravel("Notebook_");
        Hooks.Run(When.BeforeFirstScene);
        PlayerPrefsKVR.SetInt("Money", 1);
        if (page is not null)
            Prefs.SetInt("Notebook_" + page, 1);
        play(game);
    }

    List<string> PagesOf(WatchedStore machine)
    {
        List<string> pages = [];
        PlayOn(machine, page: null, _ => pages = [.. Prefs.Names("Notebook_").Order()]);
        return pages;
    }

    /// <summary>As the window closes: the save asks the service twice, and the process ends right after.</summary>
    [Fact]
    public void The_last_save_arrives_and_a_silent_server_holds_nobody_long()
    {
        using (On(here))
        {
            PlayerPrefsKVR.SetInt("gold", 10);
            World.New("Manager").Add<SavesAtTheEnd>();
        }
        Assert.Equal(1, server.Saves);

        var clock = Stopwatch.StartNew();
        using (var silent = new SilentServer())
        using (On(here))
        {
            KVR_ConfigUtility.LoadConfig<KVR_SecurityConfig>()!.RealtimeDbDatabaseUrl = silent.Address;
            World.New("Manager").Add<SavesAtTheEnd>();
            clock.Restart();
        }
        Assert.InRange(clock.Elapsed.TotalSeconds, 2.9, 8);
    }

    sealed class SavesAtTheEnd : Component
    {
        protected internal override void OnFocus(bool focused)
        {
            if (!focused)
                PlayerPrefsKVR.SaveDataForCloudUnasked("ada", null, null, null);
        }
    }

    sealed class SilentServer : LoopbackServer
    {
        protected override void Answer(HttpListenerContext call) { }
    }
}
