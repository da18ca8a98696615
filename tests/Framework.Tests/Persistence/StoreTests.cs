using System.Diagnostics;
using System.Globalization;

namespace Duskline.Framework.Tests;

public sealed class StoreTests
{
    const string FileName = JsonStore.JsonFileName;

    static void Use(bool encrypted, bool oneFile)
    {
        var settings = KVR_ConfigUtility.LoadConfig<KVR_SecurityConfig>()!;
        settings.EnableEnc = encrypted;
        settings.SaveJson = oneFile;
    }

    [Theory, MemberData(nameof(Modes))]
    public void Values_come_back_in_every_mode_and_after_a_restart(bool encrypted, bool oneFile)
    {
        using var game = new TestHost();
        Use(encrypted, oneFile);
        Assert.Equal(7, PlayerPrefsKVR.GetInt("level", 7));
        PlayerPrefsKVR.SetInt("level", -3);
        PlayerPrefsKVR.SetFloat("volume", 0.25f);
        PlayerPrefsKVR.SetString("name", "Ada: 50%");
        PlayerPrefsKVR.SetString("empty", "before");
        PlayerPrefsKVR.SetString("empty", "");
        PlayerPrefsKVR.SetBool("seen", true);
        PlayerPrefsKVR.SetInt("gone", 1);
        PlayerPrefsKVR.SetString("gone", "x");
        PlayerPrefsKVR.DeleteKey("gone");

        game.Restart();
        Use(encrypted, oneFile);
        Assert.Equal(-3, PlayerPrefsKVR.GetInt("level", 0));
        Assert.Equal(0.25f, PlayerPrefsKVR.GetFloat("volume", 0));
        Assert.Equal(9, PlayerPrefsKVR.GetInt("volume", 9));
        Assert.Equal("Ada: 50%", PlayerPrefsKVR.GetString("name", ""));
        Assert.Equal("", PlayerPrefsKVR.GetString("empty", "default"));
        Assert.True(PlayerPrefsKVR.GetBool("seen", false));
        Assert.Equal(1, PlayerPrefsKVR.GetInt("seen", 0));
        Assert.Equal(encrypted || !oneFile, PlayerPrefsKVR.GetBool("name", true));
        Assert.False(PlayerPrefsKVR.HasKey("gone"));
        Assert.Equal(["I_level", "F_volume", "S_name", "S_empty", "I_seen"], PlayerPrefsKVR.GetAllKeys());
    }

    /// <summary>Players name things as they like, and names become parts of keys.</summary>
    [Fact]
    public void No_name_passes_for_damage()
    {
        using var game = new TestHost();
        string[] names = ["a,S_b", "a,I_", ",", ",,", ",F_c,d", "S_", "plain, with commas,"];
        foreach (var name in names)
            PlayerPrefsKVR.SetInt(name, 5);
        PlayerPrefsKVR.SetInt("last", 5);
        for (int start = 0; start < 2; start++)
        {
            game.Restart();
            Assert.All([.. names, "last"], name => Assert.Equal(5, PlayerPrefsKVR.GetInt(name, 0)));
            Assert.False(PlayerPrefsKVR.WasProgressDamaged);
        }
        Assert.Contains("I_plain, with commas,", PlayerPrefsKVR.GetAllKeys());

        game.Restart();
        Files.Write(FileName, """{"entries":[]}""");
        Assert.False(PlayerPrefsKVR.WasProgressDamaged);
    }

    /// <summary>The store would look elsewhere and find a new player.</summary>
    [Fact]
    public void Missing_settings_are_named()
    {
        using (new TestHost())
            KVR_ConfigUtility.Demand<KVR_SecurityConfig>();
        var empty = Directory.CreateTempSubdirectory("duskline-empty-").FullName;
        ContentFolder.Path = empty;
        using (new TestHost())
            Assert.Contains(
                "Config/SecurityConfig.yaml",
                Assert.Throws<ContentException>(KVR_ConfigUtility.Demand<KVR_SecurityConfig>).Message
            );
        ContentFolder.Path = null;
        Directory.Delete(empty);
    }

    public static TheoryData<bool, bool> Modes =>
        new()
        {
            { true, true },
            { true, false },
            { false, true },
            { false, false },
        };

    [Theory]
    [InlineData("de-DE", "en-US")]
    [InlineData("en-US", "de-DE")]
    [InlineData("sv-SE", "de-DE")]
    public void Numbers_mean_the_same_in_every_language(string writing, string reading)
    {
        using var game = new TestHost();
        using var culture = new InCulture(writing);
        PlayerPrefsKVR.SetFloat("half", -0.5f);
        PlayerPrefsKVR.SetInt("debt", -5);
        CultureInfo.CurrentCulture = new(reading);
        Assert.Equal(-0.5f, PlayerPrefsKVR.GetFloat("half", 0));
        Assert.Equal(-5, PlayerPrefsKVR.GetInt("debt", 0));

        Assert.Equal(1.5f, KVR_Utility.ConvertStringToType("1,5", KVR_Enums.Types.Float));
        Assert.Equal(0.25f, RemoteFields.ConvertTo(typeof(float), "0.25"));
    }

    [Fact]
    public void The_cipher_is_the_standard_one()
    {
        byte[] key = [.. Enumerable.Range(0, 16).Select(i => (byte)i)];
        byte[] iv = [.. Enumerable.Range(16, 16).Select(i => (byte)i)];
        // The same as: printf 0123456789abcdef | openssl enc -aes-128-cbc -K 0001..0f -iv 1011..1f
        var bytes = KVR_AESEncryption.EncryptStringToBytes_AES("0123456789abcdef", key, iv);
        Assert.Equal(
            "EB9E5BA41B902DB8252982AA1A23F4BE50C761EE882C090360EB92688653635F",
            Convert.ToHexString(bytes)
        );
        Assert.Equal(
            1.5f,
            KVR_AESEncryption.DecryptFloatFromBytes_AES(
                KVR_AESEncryption.EncryptFloatToBytes_AES(1.5f, key, iv),
                key,
                iv
            )
        );
    }

    [Fact]
    public void Keys_of_older_versions_move_to_the_key_storage_and_still_open_everything()
    {
        using var game = new TestHost();
        PlayerPrefsKVR.SetInt("gold", 12);
        PlayerPrefsKVR.Save();
        foreach (var name in (string[])["KVR_Sec_Key", "KVR_Sec_IV", "KVR_Sec_HMAC_Key"])
        {
            Prefs.SetText(name, ProtectedKeys.Read(name).Text!);
            ProtectedKeys.Delete(name);
        }
        game.Restart();
        Assert.Equal(12, PlayerPrefsKVR.GetInt("gold", 0));
        Assert.False(Prefs.Has("KVR_Sec_Key"));
        Assert.Equal(KeyState.Found, ProtectedKeys.Read("KVR_Sec_Key").State);
    }

    /// <summary>
    /// Whatever happened to the file: no crash, a clear message, and the original stays beside the new one.
    /// </summary>
    [Theory]
    [InlineData("cut")]
    [InlineData("altered")]
    [InlineData("foreign")]
    [InlineData("future")]
    public void A_damaged_or_foreign_store_is_never_silently_overwritten(string harm)
    {
        var files = new WatchedStore();
        using var game = new TestHost();
        Files.Use(files);
        game.Log.Expect("Failed to load JSON store");
        PlayerPrefsKVR.SetInt("gold", 12);
        PlayerPrefsKVR.SetInt("level", 3);
        PlayerPrefsKVR.Save();
        var text = Files.Read(FileName);
        var harmed = harm switch
        {
            "cut" => text[..^40],
            // The list of names comes first, then the gold.
            "altered" => text.Replace(text.Substring(text.IndexOf("\"v\":\"", text.IndexOf('}')) + 5, 4), "AAAA"),
            "future" => text.Replace("{\"entries\"", "{\"format\":2,\"entries\""),
            _ => text,
        };
        game.Restart();
        Files.Write(FileName, harmed);
        if (harm == "foreign")
            foreach (var name in (string[])["KVR_Sec_Key", "KVR_Sec_IV", "KVR_Sec_HMAC_Key"])
                ProtectedKeys.Delete(name);

        int gold = PlayerPrefsKVR.GetInt("gold", -1);
        Assert.Equal(harm is "cut" or "future" ? 12 : -1, gold);
        Assert.True(PlayerPrefsKVR.WasProgressDamaged);
        PlayerPrefsKVR.SetInt("gold", 1);
        PlayerPrefsKVR.Save();
        var kept = Assert.Single(files.Names, name => name.EndsWith(".kept.json"));
        Assert.Equal(harmed, Files.Read(kept));
        Assert.Equal(1, PlayerPrefsKVR.GetInt("gold", 0));
    }

    [Fact]
    public void A_locked_file_is_waited_for_and_a_failed_write_leaves_the_old_one()
    {
        var files = new WatchedStore();
        using var game = new TestHost();
        Files.Use(files);
        PlayerPrefsKVR.SetInt("gold", 12);
        PlayerPrefsKVR.Save();
        game.Restart();
        files.FailingReads = 3;
        Assert.Equal(12, PlayerPrefsKVR.GetInt("gold", 0));

        var before = Files.Read(FileName);
        files.FailingWrites = int.MaxValue;
        PlayerPrefsKVR.SetInt("gold", 13);
        PlayerPrefsKVR.Save();
        Assert.True(game.Log.Has("Failed to write JSON store after 4 attempts"));
        Assert.Equal(before, Files.Read(FileName));
        files.FailingWrites = 0;
        PlayerPrefsKVR.Save();
        Assert.NotEqual(before, Files.Read(FileName));
    }

    /// <summary>
    /// What the game makes up while it cannot open the player's progress must not take its place.
    /// </summary>
    [Theory]
    [InlineData("keys/KVR_Sec_Key", "A key could not be read")]
    [InlineData(FileName, "Failed to load JSON store")]
    public void Progress_that_cannot_be_opened_is_left_alone_and_back_the_next_time(
        string locked,
        string says
    )
    {
        var files = new WatchedStore();
        using var game = new TestHost();
        Files.Use(files);
        game.Log.Expect(says);
        game.Log.Expect("The game begins anew and saves nothing");
        PlayerPrefsKVR.SetInt("gold", 12);
        PlayerPrefsKVR.SetInt("level", 3);
        PlayerPrefsKVR.SetTravelling("Notebook_a", 1);
        game.Restart();
        Files.Use(files);
        Assert.False(PlayerPrefsKVR.IsProgressOutOfReach);

        game.Restart();
        Files.Use(files);
        files.Unreadable = locked;
        Assert.Equal(0, PlayerPrefsKVR.GetInt("gold", 0));
        PlayerPrefsKVR.DeleteKey("gold");
        PlayerPrefsKVR.SetInt("level", 1);
        Assert.Equal(1, PlayerPrefsKVR.GetInt("level", 0));
        Assert.True(PlayerPrefsKVR.IsProgressOutOfReach);
        Assert.Empty(PlayerPrefsKVR.ExportValues());
        Assert.Equal(0, PlayerPrefsKVR.GetTravelling("Notebook_a"));
        PlayerPrefsKVR.SetTravelling("Notebook_b", 1);
        Assert.Equal(1, PlayerPrefsKVR.GetTravelling("Notebook_b"));
        files.Unreadable = null;
        PlayerPrefsKVR.Save();
        Assert.Equal(1, PlayerPrefsKVR.GetInt("level", 0));

        game.Restart();
        Assert.Equal(12, PlayerPrefsKVR.GetInt("gold", 0));
        Assert.Equal(3, PlayerPrefsKVR.GetInt("level", 0));
        Assert.Equal(["Notebook_a"], Prefs.Names("Notebook_"));
    }

    [Fact]
    public void Many_changes_are_few_writes_but_none_waits_for_a_pause()
    {
        var files = new WatchedStore();
        using var game = new TestHost();
        Files.Use(files);
        PlayerPrefsKVR.SetInt("warm", 1);
        PlayerPrefsKVR.Save();
        files.Writes = 0;
        for (int i = 0; i < 50; i++)
            PlayerPrefsKVR.SetInt("n" + i, i);
        Assert.True(SpinWait.SpinUntil(() => files.Writes > 0, 15_000));
        Thread.Sleep(200);
        Assert.InRange(files.Writes, 1, 5); // one, unless a busy machine stops in the midst of them

        int before = files.Writes;
        var clock = Stopwatch.StartNew();
        for (int i = 0; files.Writes == before; i++)
        {
            Assert.True(clock.Elapsed.TotalSeconds < 15, "Not written while changes go on");
            PlayerPrefsKVR.SetInt("busy", i);
            Thread.Sleep(10);
        }
    }

    [Fact]
    public void A_copy_goes_back_whole_or_not_at_all_and_never_carries_the_session()
    {
        using var game = new TestHost();
        PlayerPrefsKVR.SetInt("gold", 12);
        PlayerPrefsKVR.SetFloat("volume", 0.5f);
        PlayerPrefsKVR.SetString("kvr_auth_token", "secret");
        var copy = PlayerPrefsKVR.ExportAllPlayerPrefs();
        Assert.Equal(["I_gold", "F_volume"], copy.Keys);

        PlayerPrefsKVR.SetInt("gold", 1);
        PlayerPrefsKVR.DeleteKey("volume");
        var broken = new Dictionary<string, object>(copy) { ["I_level"] = "not signed here" };
        Assert.Throws<FormatException>(() => PlayerPrefsKVR.ImportAllPlayerPrefs(broken));
        Assert.Equal(1, PlayerPrefsKVR.GetInt("gold", 0));
        PlayerPrefsKVR.ImportAllPlayerPrefs(copy);
        Assert.Equal(12, PlayerPrefsKVR.GetInt("gold", 0));
        Assert.Equal(0.5f, PlayerPrefsKVR.GetFloat("volume", 0));

        PlayerPrefsKVR.SetInt("late", 1);
        PlayerPrefsKVR.ClearAllData();
        Thread.Sleep(250);
        Assert.False(Files.Exists(FileName));
        Assert.Empty(PlayerPrefsKVR.GetAllKeys());
    }

    /// <summary>The long form runs when it is asked for, with <c>-explicit only</c>.</summary>
    [Fact(Explicit = true)]
    public void Killed_four_hundred_times_it_always_finds_a_whole_store() => KillWhileItSaves(kills: 50);

    [Fact]
    public void Killed_while_it_saves_it_always_finds_a_whole_store() => KillWhileItSaves(kills: 5);

    static void KillWhileItSaves(int kills)
    {
        const int Players = 8;
        var folder = Directory.CreateTempSubdirectory("duskline-kills-");
        try
        {
            Parallel.For(0, Players, new() { MaxDegreeOfParallelism = Players }, player =>
            {
                var home = folder.CreateSubdirectory(player.ToString()).FullName;
                var chance = new Random(player);
                int saved = 0;
                for (int i = 0; i < kills; i++)
                {
                    var said = KilledWriter.RunAndKill(home, chance.Next(1, 5), chance.Next(3000));
                    Assert.StartsWith("found ", said[0]);
                    Assert.InRange(KilledWriter.NumberIn(said[0]), saved, saved + 1);
                    saved = KilledWriter.NumberIn(said[^1]);
                }
            });
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }
}
