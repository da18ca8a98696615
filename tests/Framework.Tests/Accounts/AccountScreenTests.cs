namespace Duskline.Framework.Tests;

/// <summary>The makers' scene: the account screen, copies in an object store, and the look at the login.</summary>
public sealed class AccountScreenTests
{
    static string Line(int index) =>
        World.Find<KVR_AccountManager>()!.CacheLoginElements[index].texts[0].Text;

    static void SignIn(AccountGame play)
    {
        play.Game.Tap("Account line(Clone)");
        play.Until(() => play.Game.Links.Count > 0);
        play.Browse();
        play.Until(() => Line(0) == "Ada Logout");
    }

    [Fact]
    public void Progress_comes_to_another_machine_by_an_object_store()
    {
        using var play = new AccountGame("accounts");
        PlayerPrefsKVR.SetInt("gold", 12);
        SignIn(play);
        var store = World.Find<ObjectStoreDataManager>()!;
        bool isSaved = false;
        store.OnSaveSuccessEvent.Add(() => isSaved = true);
        play.Game.Tap("Save copy(Clone)");
        play.Until(() => isSaved);
        Assert.Equal("practice/Duskline/ada/PlayerPrefData.json", play.Objects.Objects.Keys.Single());

        // More than one text beside it, a key that is no longer good, and somebody else's folder.
        play.Objects.Key = "a newer key";
        Save("ada", "one", "two", "three");
        Assert.Equal(4, play.Objects.Objects.Count);
        int requests = play.Objects.Requests;
        play.Game.Log.Expect("not signed in");
        Save("ben");
        Assert.Equal(requests, play.Objects.Requests);

        play.ChangeMachine();
        PlayerPrefsKVR.SetInt("gold", 1);
        SignIn(play);
        var copy = play.Objects.Objects["practice/Duskline/ada/PlayerPrefData.json"];
        play.Objects.Objects["practice/Duskline/ada/PlayerPrefData.json"] =
            """{"Keys":["I_gold"],"Values":[]}""";
        play.Game.Log.Expect("count mismatch");
        play.Game.Tap("Load copy(Clone)");
        play.Until(() => play.Game.Log.Has("count mismatch"));
        Assert.Equal(1, PlayerPrefsKVR.GetInt("gold", 0));

        play.Objects.Objects["practice/Duskline/ada/PlayerPrefData.json"] = copy;
        List<string> texts = [];
        World.Find<ObjectStoreDataManager>()!.OnLoadSuccessEvent.Add(loaded => texts = loaded.Data);
        play.Game.Tap("Load copy(Clone)");
        play.Until(() => texts.Count > 0);
        Assert.Equal(["one", "two", "three"], texts);
        PlayerPrefsKVR.SetInt("gold", 2); // by some manager that still holds the old amount
        Assert.Equal(12, PlayerPrefsKVR.GetInt("gold", 0));
        Assert.DoesNotContain(play.Game.Log.Lines, line => line.Text.Contains("newer key"));

        void Save(string user, params List<string> data)
        {
            bool ended = false;
            store.OnSaveSuccessEvent.Add(() => ended = true);
            store.OnSaveFailedEvent.Add(() => ended = true);
            store.SavePlayerPrefsToCloud(user, data);
            play.Until(() => ended);
        }
    }

    [Fact]
    public void Its_lines_remember_who_is_signed_in_and_developers_see_the_login()
    {
        using var play = new AccountGame("accounts");
        play.Game.Log.Expect("Provider not");
        play.Game.Log.Expect("ProviderNotSupported");
        var screen = World.Find<KVR_AccountManager>()!;
        var panel = World.Find<KVR_AndroidGamesAuthTest>()!;
        play.Until(() => panel.userInfoText!.Text.Contains("Provider: Anonymous"));
        Assert.False(panel.signOutButton!.Object.Active);

        screen.CacheLoginElements[1].buttons[0].OnClick.Raise();
        play.Until(() => play.Game.Log.Has("Provider not"));
        Assert.Equal("Link with AndroidGames", Line(1));
        SignIn(play);
        Assert.Contains("Player Name: Ada", panel.userInfoText!.Text);

        screen.Object.SetActive(false);
        screen.Object.SetActive(true);
        Assert.Equal("Ada Logout", Line(0));
        screen.LogOut(0);
        Assert.False(PlayerPrefsKVR.HasKey("KVR_LoginStatus_Social"));
        Assert.False(PlayerPrefsKVR.HasKey("KVR_LoginName_Social"));
        play.Until(() => play.Login.CurrentProvider == KVR_LoginConstants.PROVIDER_ANONYMOUS);

        panel.statusText!.Text = "";
        KVR_LoginEvents.TriggerAuthenticationError(KVR_LoginError.ProviderNotSupported);
        Assert.Equal("Error: ProviderNotSupported", panel.statusText.Text);
        KVR_LoginEvents.TriggerSignedIn(play.Login.CurrentSession);
        Assert.EndsWith("] Signed in via Anonymous", panel.statusText.Text);
        panel.TestConfiguration();
        Assert.True(play.Game.Log.Has("Account enabled: True"));
    }
}
