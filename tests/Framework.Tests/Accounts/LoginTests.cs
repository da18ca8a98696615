namespace Duskline.Framework.Tests;

public sealed class LoginTests
{
    const string Guest = KVR_LoginConstants.PROVIDER_ANONYMOUS;

    [Fact]
    public void Every_way_in_and_out_ends_as_the_account_window_expects()
    {
        using var play = new SignedInGame();
        var log = play.Game.Log;
        log.Expect("No user signed in");
        log.Expect("Provider not found: Web");
        log.Expect("Sign in failed: no");
        log.Expect("Sign in exception: broken");

        // Nobody is signed in.
        Assert.Equal("1009", play.Ask(login => login.LinkProviderAsync(Guest)));
        Assert.Equal("1009", play.Ask(login => login.UnlinkProviderAsync(Guest)));
        Assert.Equal("1009", play.Ask(login => login.RefreshTokenAsync()));
        Assert.Equal("0", play.Ask(login => login.SignOutAsync()));
        Assert.Equal("1004", play.Ask(login => login.SignInAsync("Web")));
        play.Account.Answer = () => KVR_LoginResult.Failure("no", KVR_LoginError.InvalidCredentials);
        Assert.Equal("1002, 1002", play.Ask(login => login.SignInAsync("Account")));
        play.Account.Answer = () => throw new InvalidOperationException("broken");
        Assert.Equal("9999, 9999", play.Ask(login => login.SignInAsync("Account")));
        play.Account.Answer = null;

        // A guest. Whatever he links, he stays who he is.
        Assert.Equal("0, in", play.Ask(login => login.SignInAsync()));
        var guest = play.Login.CurrentUserId;
        Assert.Equal("0", play.Ask(login => login.SignInAsync(Guest)));
        Assert.Equal("0, refreshed Anonymous", play.Ask(login => login.SignInAsync("Account")));
        Assert.Equal(guest, KVR_SessionStorage.GetSavedUserId());
        Assert.Equal("1004", play.Ask(login => login.UnlinkProviderAsync("Account")));
        Assert.Equal("0, out", play.Ask(login => login.UnlinkProviderAsync(Guest)));
        Assert.False(KVR_SessionStorage.HasSavedSession());

        // An account with a guest beside it: the guest has to go first.
        Assert.Equal("0, in", play.Ask(login => login.SignInAsync("Account")));
        Assert.Equal("0, refreshed Account", play.Ask(login => login.SignInAsync(Guest)));
        Assert.True(play.Login.IsProviderLinked(Guest));
        Assert.Equal("1004", play.Ask(login => login.UnlinkProviderAsync("Account")));
        Assert.Equal("0, refreshed Account", play.Ask(login => login.UnlinkProviderAsync(Guest)));
        Assert.False(PlayerPrefsKVR.HasKey("kvr_anonymous_user_id"));
        Assert.Equal("ada", play.Login.CurrentUserId);
        Assert.Equal("0, out", play.Ask(login => login.UnlinkProviderAsync("Account")));

        // One whose time has run out counts for nothing.
        Assert.Equal("0, in", play.Ask(login => login.SignInAsync("Account")));
        play.Game.Pass(TimeSpan.FromHours(2));
        Assert.False(play.Login.IsSignedIn);
        Assert.Equal("1009", play.Ask(login => login.RefreshTokenAsync()));

        play.Login.ClearAllData();
        play.Game.Frames(5);
        Assert.Equal("1004", play.Ask(login => login.SignInAsync("Web")));
        Assert.DoesNotContain(log.Lines, line => line.Text.Contains("secret token"));
    }

    [Fact]
    public void A_guest_is_signed_in_from_the_first_start_and_keeps_his_name()
    {
        using var play = new SignedInGame(keepsSignedIn: true);
        var name = play.Login.CurrentUserId;
        Assert.Matches("^anon_[0-9a-z]+_[0-9]+_[0-9a-f]{8}$", name);
        Assert.Equal(60, MinutesLeft(), 1d);
        // He plays on for hours: his session is renewed before it ends.
        for (int i = 0; i < 20; i++)
        {
            play.Game.Pass(TimeSpan.FromMinutes(9));
            play.Game.Run(11);
            Assert.True(play.Login.IsSignedIn);
        }

        // His machine sleeps longer than that.
        play.Game.Pass(TimeSpan.FromHours(2));
        Assert.False(play.Login.IsSignedIn);
        play.Game.Run(11);
        Assert.Equal((true, name), (play.Login.IsSignedIn, play.Login.CurrentUserId));

        play.Restart(hours: 8);
        Assert.Equal(name, play.Login.CurrentUserId);
        Assert.Equal((72 - 13) * 60, MinutesLeft(), 30d);
        play.Restart(hours: 80);
        Assert.Equal(name, play.Login.CurrentUserId);
        Assert.Equal(60, MinutesLeft(), 1d);
        PlayerPrefsKVR.DeleteKey("kvr_anonymous_user_id_created");
        play.Restart(hours: 2);
        Assert.Equal(name, play.Login.CurrentUserId);

        double MinutesLeft() =>
            (play.Login.CurrentSession!.ExpiresAt - World.Clock.GetUtcNow().UtcDateTime).TotalMinutes;
    }

    [Fact]
    public void An_account_leaves_the_guest_behind_and_is_there_again_at_the_next_start()
    {
        using var play = new SignedInGame(keepsSignedIn: true);
        play.Login.Adopt(play.Account.Session(hours: 12));
        KVR_LoginEvents.TriggerSignedIn(play.Login.CurrentSession);
        play.Game.Frames(3);
        Assert.False(play.Login.IsProviderLinked(Guest));
        play.Restart(hours: 1);
        Assert.Equal("ada", play.Login.CurrentUserId);
        Assert.Equal("0, out", play.Ask(login => login.UnlinkProviderAsync("Account")));
    }

    [Fact]
    public void A_stored_session_comes_back_only_while_it_is_good()
    {
        using var game = new TestHost();
        var session = new ScriptedProvider().Session();
        session.UserData["playerName"] = "Ada";
        KVR_SessionStorage.SaveSession(session);
        Assert.Equal(
            """{"userId":"ada","provider":"Account","accessToken":"secret token","expiresAtString":"2026-01-05T13:00:00.0000000Z"}""",
            PlayerPrefsKVR.GetString("kvr_auth_session", "")
        );
        var loaded = KVR_SessionStorage.LoadSession()!;
        Assert.Equal((session.ExpiresAt, 0), (loaded.ExpiresAt, loaded.UserData.Count));
        Assert.DoesNotContain("secret", $"{KVR_LoginResult.Success(loaded)}");

        game.Pass(TimeSpan.FromHours(1));
        Assert.Null(KVR_SessionStorage.LoadSession());
        foreach (var key in (string[])["session", "token", "provider", "expires"])
            Assert.False(PlayerPrefsKVR.HasKey($"kvr_auth_{key}"));
        Assert.Equal("", KVR_SessionStorage.GetSavedUserId());

        game.Log.Expect("Failed to load session");
        PlayerPrefsKVR.SetString("kvr_auth_session", """{"userId":"ada","accessT""");
        Assert.Null(KVR_SessionStorage.LoadSession());
        Assert.True(KVR_SessionStorage.HasSavedSession());
    }

    [Fact]
    public void Copies_leave_by_themselves_when_the_player_turns_away_but_not_all_the_time()
    {
        using var play = new SignedInGame();
        play.Game.Log.Expect("Auto-save failed: Cloud Save is not enabled");
        KVR_ConfigUtility.LoadConfig<KVR_SecurityConfig>()!.CloudSave = false;
        var settings = play.Login.Config!;
        settings.autoCloudSave = true;
        Assert.Equal("Cannot auto-save: User not signed in", TurnAway());
        play.Ask(login => login.SignInAsync());
        play.Game.Run(40);
        Assert.Equal("", TurnAway()); // guests have no copy

        play.Login.Adopt(play.Account.Session());
        Assert.Contains("failed", TurnAway());
        play.Game.Run(10);
        Assert.Equal("Auto-save skipped: Only 10.0s since last save (minimum: 30s)", TurnAway());
        play.Game.Run(21);
        settings.SaveWhenApplicationFocusLost = false;
        Assert.Equal("", TurnAway());
        settings.SaveWhenApplicationFocusLost = true;
        Assert.Contains("failed", TurnAway());

        string TurnAway()
        {
            int before = play.Game.Log.Lines.Count;
            App.SetFocus(false);
            var said = play.Game.Log.Lines.Skip(before).LastOrDefault(line => line.Text.Contains("uto-save"));
            App.SetFocus(true);
            return (said.Text ?? "").Replace("[Authentication] ", "");
        }
    }

    [Fact]
    public void New_settings_switch_everything_on_and_absent_services_refuse()
    {
        using var game = new TestHost();
        game.Log.Expect("needs the platform's SDK");
        game.Log.Expect("only supported on iOS");
        game.Log.Expect("only supported on Android");
        var fresh = new KVR_LoginConfig();
        Assert.All(
            typeof(KVR_LoginConfig).GetFields().Where(field => field.FieldType == typeof(bool)),
            field => Assert.Equal(true, field.GetValue(fresh))
        );
        foreach (
            var absent in (IKVR_LoginProvider[])
                [new KVR_IosGamesAuthProvider(), new KVR_VrPlatformAuthProvider(), new KVR_AndroidGamesAuthProvider()]
        )
            Assert.Equal(KVR_LoginError.ProviderNotSupported, absent.SignInAsync().Result.Error);
    }
}
