using Duskline.Tests;

namespace Duskline.Framework.Tests;

public sealed class CloudTests
{
    internal delegate void Operation(string? userId, Action? onStart, Action? onComplete, Action<string>? onFailed);

    static TestHost Play(CloudServer server, bool oneFile, string user = "ada")
    {
        var game = new TestHost();
        SignIn(server, oneFile, user);
        return game;
    }

    internal static void SignIn(CloudServer server, bool oneFile, string user)
    {
        World.Current.System<WebSystem>().Instead = null;
        var settings = KVR_ConfigUtility.LoadConfig<KVR_SecurityConfig>()!;
        settings.SaveJson = oneFile;
        settings.CloudSave = true;
        settings.RealtimeDbDatabaseUrl = server.Address + "/";
        CloudSession.Current = new SignedIn(user);
    }

    /// <summary>"start, done" or "start, " and the reason.</summary>
    internal static string Ask(TestHost game, Operation operation, string user = "ada")
    {
        var heard = new List<string>();
        operation(user, () => heard.Add("start"), () => heard.Add("done"), heard.Add);
        var limit = DateTime.UtcNow.AddSeconds(20);
        while (heard.Count < 2 && DateTime.UtcNow < limit)
        {
            game.Frames(1);
            Thread.Sleep(1);
        }
        game.Frames(3);
        return string.Join(", ", heard);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Progress_moves_to_another_install_and_the_session_stays(bool oneFile)
    {
        using var server = new CloudServer();
        using (var first = Play(server, oneFile))
        {
            PlayerPrefsKVR.SetInt("gold", 12);
            PlayerPrefsKVR.SetFloat("volume", 0.25f);
            PlayerPrefsKVR.SetString("kvr_auth_token", "secret");
            Assert.Equal("start, done", Ask(first, PlayerPrefsKVR.SaveDataForCloud));
            Assert.DoesNotContain("secret", Assert.Single(server.Documents).Value);
            Assert.EndsWith("/Duskline/ada.json", server.Documents.Keys.Single());
        }
        // New keys, new store: another machine.
        using var second = Play(server, oneFile);
        PlayerPrefsKVR.SetInt("gold", 1);
        Assert.False(PlayerPrefsKVR.HasSyncedWithCloud("ada"));
        Assert.Equal("start, done", Ask(second, PlayerPrefsKVR.LoadDataFromCloud));
        Assert.Equal(12, PlayerPrefsKVR.GetInt("gold", 0));
        Assert.Equal(0.25f, PlayerPrefsKVR.GetFloat("volume", 0));
        Assert.True(PlayerPrefsKVR.HasSyncedWithCloud("ada"));
        Assert.Equal("start, done", Ask(second, PlayerPrefsKVR.DeleteDataFromCloud));
        Assert.Empty(server.Documents);
    }

    [Fact]
    public void Nothing_is_lost_or_shown_to_others_when_it_goes_wrong()
    {
        using var server = new CloudServer();
        using var game = Play(server, oneFile: true);
        game.Log.Expect("not signed in");
        game.Log.Expect("RealtimeDb JSON save failed");
        game.Log.Expect("User ID cannot be null");

        Assert.Contains("No data to save", Ask(game, PlayerPrefsKVR.SaveDataForCloud));
        Assert.Equal(
            "start, User ID cannot be null or empty.",
            Ask(game, PlayerPrefsKVR.SaveDataForCloud, " ")
        );
        PlayerPrefsKVR.SetInt("gold", 1);
        Assert.Contains("not signed in", Ask(game, PlayerPrefsKVR.SaveDataForCloud, "a/../b"));
        Assert.Equal(0, server.Requests);

        Assert.Contains("No JSON data found", Ask(game, PlayerPrefsKVR.LoadDataFromCloud));
        server.Refusal = 503;
        Assert.Contains("503", Ask(game, PlayerPrefsKVR.SaveDataForCloud));
        server.Refusal = 0;
        using (var stranger = new CloudServer())
        {
            server.MovedTo = stranger.Address;
            Assert.Contains("302", Ask(game, PlayerPrefsKVR.SaveDataForCloud));
            server.MovedTo = null;
            Assert.Equal(0, stranger.Requests);
        }
        var foreign = new string('A', 43) + "=:" + Convert.ToBase64String(new byte[16]);
        var store = JsonStore.Serialize([new("PlayerPrefsKVRKeyList", "I_gold"), new("gold", foreign)]);
        Assert.Contains("cannot be read", Load(store));
        // Half a copy would take the other half away here, and an empty one everything.
        Assert.Contains("cannot be read", Load(JsonStore.Serialize([new("PlayerPrefsKVRKeyList", "I_gold")])));
        PlayerPrefsKVR.SetInt("gold", 2);
        foreach (var empty in (string[])["""{"entries":[]}""", JsonStore.Serialize([new("PlayerPrefsKVRKeyList", "")])])
        {
            Assert.Equal("start, done", Load(empty));
            Assert.Equal(2, PlayerPrefsKVR.GetInt("gold", 0));
        }

        string Load(string copy)
        {
            server.Documents["/Duskline/ada.json"] = Json.Write(new RealtimeDbJsonSaveData { SaveData = copy });
            return Ask(game, PlayerPrefsKVR.LoadDataFromCloud);
        }
    }

    [Fact]
    public void A_copy_that_the_disk_refuses_is_not_loaded()
    {
        var disk = new WatchedStore();
        using var server = new CloudServer();
        using var game = Play(server, oneFile: true);
        game.Log.Expect("The disk refuses the copy");
        Files.Use(disk);
        PlayerPrefsKVR.SetInt("gold", 12);
        Assert.Equal("start, done", Ask(game, PlayerPrefsKVR.SaveDataForCloud));
        PlayerPrefsKVR.SetInt("gold", 1);
        PlayerPrefsKVR.SetInt("level", 3);
        PlayerPrefsKVR.Save();

        disk.FailingWrites = int.MaxValue;
        Assert.Equal("start, The disk refuses the copy.", Ask(game, PlayerPrefsKVR.LoadDataFromCloud));
        PlayerPrefsKVR.SetInt("gold", PlayerPrefsKVR.GetInt("gold", 0) + 1);
        disk.FailingWrites = 0;
        game.Restart();
        Files.Use(disk);
        Assert.Equal((2, 3), (PlayerPrefsKVR.GetInt("gold", 0), PlayerPrefsKVR.GetInt("level", 0)));
    }
}
