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
        var foreign = new string('A', 43) + "=:" + Convert.ToBase64String(new byte[16]);
        var store = JsonStore.Serialize([new("PlayerPrefsKVRKeyList", "I_gold"), new("gold", foreign)]);
        server.Documents["/Duskline/ada.json"] = Json.Write(new RealtimeDbJsonSaveData { SaveData = store });
        Assert.Contains("cannot be read", Ask(game, PlayerPrefsKVR.LoadDataFromCloud));
        Assert.Equal(1, PlayerPrefsKVR.GetInt("gold", 0));
    }
}
