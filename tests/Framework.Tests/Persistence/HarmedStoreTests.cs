/*
 * Harms the bytes or keys of a store in memory and checks what the next start can still read.
 * Begin fills the store with eight values, restarts and hands out the bytes of the whole file.
 * Tests that alter the file or a key pass their bytes to Start, which writes them, counts the
 * values, restarts and compares the complaints in the log. All restarts of a test share one
 * WatchedStore, so whatever a step leaves there meets the next one. A value may be missing, but a
 * wrong one fails in CountWhole.
 */
namespace Duskline.Framework.Tests;

/// <summary>Whatever happens to the files: what can still be read is there, and the player hears of the rest.</summary>
public sealed class HarmedStoreTests
{
    const string FileName = JsonStore.JsonFileName;
    const string Complaint = "Failed to load JSON store";
    static readonly string[] keys = ["KVR_Sec_Key", "KVR_Sec_IV", "KVR_Sec_HMAC_Key", "KVR_Sec_Check"];

    readonly WatchedStore files = new();

    /// <summary>Eight values of all kinds, one with a comma in its name.</summary>
    static void Fill()
    {
        for (int i = 0; i < 5; i++)
            PlayerPrefsKVR.SetInt("n" + i, 1200 + i);
        PlayerPrefsKVR.SetFloat("volume", 0.5f);
        PlayerPrefsKVR.SetString("name", "Ada");
        PlayerPrefsKVR.SetBool("News: chests, guns", true);
        PlayerPrefsKVR.Save();
    }

    /// <summary>How many are there with their value. Any other value fails.</summary>
    static int CountWhole()
    {
        int whole = 0;
        // Only the right value counts. The missing one passes without counting, and anything else
        // fails at once, so 5200 read for 1200 can't hide as a mere loss.
        void Check<T>(T read, T right, T missing)
        {
            Assert.Contains(read, (T[])[right, missing]);
            whole += Equals(read, right) ? 1 : 0;
        }
        // The fallback -1 is none of the stored values 1200 to 1204, so a lost entry can be told
        // from a read one.
        for (int i = 0; i < 5; i++)
            Check(PlayerPrefsKVR.GetInt("n" + i, -1), 1200 + i, -1);
        Check(PlayerPrefsKVR.GetFloat("volume", -1), 0.5f, -1);
        Check(PlayerPrefsKVR.GetString("name", "-"), "Ada", "-");
        // Stored with SetBool and read as a number: true comes back as 1.
        Check(PlayerPrefsKVR.GetInt("News: chests, guns", -1), 1, -1);
        return whole;
    }

    /// <param name="complaint">The error that the log will have.</param>
    TestHost Begin(out byte[] whole, string? complaint = Complaint)
    {
        var game = new TestHost();
        if (complaint is not null)
            game.Log.Expect(complaint);
        Files.Use(files);
        Fill();
        // The values must come from the file from here on. Begin reads none after this, so a test
        // can still swap the file or a key before the first read.
        Restart(game);
        whole = Files.ReadBytes(FileName);
        return game;
    }

    /// <summary>
    /// The store is handed over again after each restart, so that the new start finds the files
    /// which the last one left.
    /// </summary>
    void Restart(TestHost game)
    {
        game.Restart();
        Files.Use(files);
    }

    /// <summary>
    /// Starts the game with such a file: no value is wrong, one that is missing is told of and in a copy, and the
    /// next start is quiet, though he changed nothing.
    /// </summary>
    /// <returns>How many values are there.</returns>
    int Start(TestHost game, byte[] harmed, string how)
    {
        // The log runs on through all rounds of a test, so only the difference to this number
        // belongs to this call.
        int before = Complaints(game);
        Files.Write(FileName, harmed);
        // Counting comes before the question about damage, because reading the values is what
        // loads the harmed file.
        int found = CountWhole();
        bool isTold = PlayerPrefsKVR.WasProgressDamaged;
        // Damage may be reported with all eight values there, but never fewer than eight without a
        // report.
        Assert.True(found == 8 || isTold, $"{found} of 8 values without a word: {how}");
        Restart(game);
        Assert.Equal(isTold ? 1 : 0, Complaints(game) - before);
        if (!isTold)
            return found;

        // The copy must hold the harmed bytes unchanged, and there must be just one. That is why
        // it is deleted further down, before another round makes its own.
        Assert.Equal(harmed, Files.ReadBytes(Assert.Single(Kept())));
        // Asked after a restart: the flag has to outlast the start that found the damage, until
        // DamageWasTold clears it.
        Assert.True(PlayerPrefsKVR.WasProgressDamaged, "he may have closed the game before he was told");
        PlayerPrefsKVR.DamageWasTold();
        Assert.Equal(found, CountWhole());
        Assert.False(PlayerPrefsKVR.WasProgressDamaged);
        files.Delete(Kept()[0]);
        Restart(game);
        // Still one complaint, though the values were read again after the restart: what lies on
        // the disk by then loads quietly.
        Assert.Equal(1, Complaints(game) - before);
        return found;
    }

    List<string> Kept() => [.. files.Names.Where(name => name.EndsWith(".kept.json"))];

    static int Complaints(TestHost game) => game.Log.Lines.Count(line => line.Text.Contains(Complaint));

    /// <summary>
    /// 1 and 64 flip one bit of each byte in turn, so 'A' (65) becomes 64 or 1. The quote replaces
    /// the byte instead, which can end a text early. Where a quote stood already the file stays
    /// whole, and all 8 values are found.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(64)]
    [InlineData('"')]
    public void One_changed_byte_costs_at_most_one_value(int change)
    {
        using var game = Begin(out var whole);
        for (int at = 0; at < whole.Length; at++)
        {
            byte[] harmed = [.. whole];
            harmed[at] = change == '"' ? (byte)change : (byte)(harmed[at] ^ change);
            Assert.InRange(Start(game, harmed, $"changed at {at}"), 7, 8);
        }
    }

    /// <summary>
    /// Goes from the empty file to the whole one. The last count is the least that the next, longer
    /// piece may give, so one more byte never costs a value.
    /// </summary>
    [Fact]
    public void Of_a_cut_file_all_is_left_that_stands_before_the_cut()
    {
        using var game = Begin(out var whole);
        int most = 0;
        for (int length = 0; length <= whole.Length; length++)
        {
            int found = Start(game, whole[..length], $"cut to {length}");
            Assert.InRange(found, most, 8);
            most = found;
        }
    }

    /// <summary>With the wrong ones gold 1200 would read as 5200.</summary>
    [Theory]
    [InlineData("KVR_Sec_Key", 0)]
    [InlineData("KVR_Sec_IV", 0)]
    [InlineData("KVR_Sec_HMAC_Key", 0)]
    [InlineData("KVR_Sec_Check", 8)]
    public void A_lost_cut_or_altered_key_never_opens_values_to_nonsense(string name, int left)
    {
        using var game = Begin(out var whole, left == 8 ? null : Complaint);
        var text = Files.Read("keys/" + name);
        // Four harms: the key is gone, empty, four characters short, or has another first letter.
        // 'A' turns into 'B' and any other letter into 'A', so the text surely differs.
        foreach (var harm in (string?[])[null, "", text[..^4], (text[0] == 'A' ? 'B' : 'A') + text[1..]])
        {
            Restart(game);
            Files.Delete("keys/" + name);
            if (harm is not null)
                Files.Write("keys/" + name, harm);
            // The file itself is whole here. Without one of the three keys nothing may be read,
            // while the loss of KVR_Sec_Check costs no value and brings no complaint.
            Assert.Equal(left, Start(game, whole, $"{name} is '{harm}'"));
            if (left == 8)
                continue;
            // A deleted key leaves no text to keep, but a harmed one must be found again as it
            // was.
            if (harm is not null)
                Assert.Contains(files.Names, key => key.EndsWith(".kept") && Files.Read(key) == harm);

            // Whoever has both copies can still put them back.
            var kept = files.Names.Where(key => key.EndsWith(".kept")).ToList();
            Assert.All(keys, key =>
                Assert.True(key == name || kept.Exists(old => old.StartsWith($"keys/{key}.")))
            );
            // Cuts the name at its first dot, so "keys/KVR_Sec_IV.….kept" becomes
            // "keys/KVR_Sec_IV". This also brings back the harmed text of the key under test, so
            // the good text is written after it.
            foreach (var old in kept)
                Files.Move(old, old[..old.IndexOf('.')]);
            Files.Write("keys/" + name, text);
        }
    }

    [Fact]
    public void After_damage_a_full_disk_takes_nothing_more()
    {
        using var game = Begin(out var whole);
        game.Log.Expect("Settings could not be saved");
        byte[] harmed = [.. whole];
        harmed[whole.Length / 2] ^= 1;
        // Has to be written before the writes begin to fail, or the harm would never reach the
        // store.
        Files.Write(FileName, harmed);
        files.FailingWrites = int.MaxValue;
        int found = CountWhole();
        PlayerPrefsKVR.SetInt("n0", 1);
        Assert.False(PlayerPrefsKVR.Save());
        Assert.True(PlayerPrefsKVR.IsSavingRefused);
        Restart(game);
        files.FailingWrites = 0;
        // The file must still be the harmed one and give the same count. Had the new n0 got
        // through, CountWhole would meet 1, which is neither 1200 nor -1, and fail.
        Assert.Equal(found, Start(game, Files.ReadBytes(FileName), "disk was full"));
    }

    /// <summary>Not even the keys that his progress needs have room.</summary>
    [Fact]
    public void A_new_player_on_a_full_disk_is_saved_as_soon_as_there_is_room()
    {
        using var game = new TestHost();
        game.Log.Expect("A key could not be kept");
        Files.Use(files);
        files.FailingWrites = int.MaxValue;
        PlayerPrefsKVR.SetInt("n0", 5);
        Assert.False(PlayerPrefsKVR.Save());
        Assert.True(PlayerPrefsKVR.IsSavingRefused);
        Assert.False(PlayerPrefsKVR.IsProgressOutOfReach);
        // Nothing is set or saved again after this, so the 5 has to reach the disk from memory by
        // the time the restart is done.
        files.FailingWrites = 0;
        Restart(game);
        Assert.Equal(5, PlayerPrefsKVR.GetInt("n0", 0));
        Assert.False(PlayerPrefsKVR.WasProgressDamaged);
    }

    [Fact]
    public void A_refused_write_is_made_up_for_without_another_change()
    {
        using var game = Begin(out _, complaint: null);
        files.Refusal = new UnauthorizedAccessException("another program holds it");
        // As many refusals as the log line below names attempts, so one whole save fails.
        files.FailingWrites = 4;
        files.Writes = 0;
        PlayerPrefsKVR.SetInt("n0", 1);
        // No Save is called here: the write must come by itself, within 15 seconds.
        Assert.True(SpinWait.SpinUntil(() => files.Writes > 0, 15_000));
        Assert.True(game.Log.Has("Failed to write JSON store after 4 attempts"));
    }

    /// <summary>Somebody tidies up. What he owns is written again, and with it the keys that open it.</summary>
    [Fact]
    public void A_data_folder_emptied_during_play_is_filled_again()
    {
        using var game = Begin(out _, complaint: null);
        // Also loads the values and keys into memory, the only place that has them once the files
        // are deleted.
        Assert.Equal(8, CountWhole());
        foreach (var name in files.Names.ToList())
            files.Delete(name);
        PlayerPrefsKVR.SetInt("more", 1);
        Restart(game);
        Assert.Equal(8, CountWhole());
        Assert.False(PlayerPrefsKVR.WasProgressDamaged);
    }

    /// <summary>The folder came along, the system's key store didn't, or it can't open what came.</summary>
    [Theory]
    [InlineData(KeyState.Absent)]
    [InlineData(KeyState.Foreign)]
    public void Progress_of_another_machine_waits_for_his_word(KeyState answer)
    {
        using var game = Begin(out var whole, "belongs to another account or machine");
        ProtectedKeys.Instead = new ForeignKeys(answer);
        try
        {
            // No key is left under its own name, and ForeignKeys won't give out its text.
            foreach (var name in keys)
                files.Move("keys/" + name, $"keys/{name}.stored");
            PlayerPrefsKVR.SetInt("n0", 1);
            Assert.True(PlayerPrefsKVR.IsProgressForeign);
            Prefs.SetInt("Notebook_a", 1);
            Restart(game);
            // The n0 set above must not have touched progress that couldn't be opened.
            Assert.Equal(whole, Files.ReadBytes(FileName));

            PlayerPrefsKVR.LetTravel("Notebook_");
            Assert.True(PlayerPrefsKVR.StartAnew());
            Assert.Empty(Prefs.Names("Notebook_"));
            var notes = Assert.Single(Kept(), name => name.StartsWith("prefs"));
            Assert.Contains("Notebook_a", Files.Read(notes));
            // Removed so that the last check finds a single copy, that of the old progress.
            files.Delete(notes);
            Restart(game);
            Assert.False(PlayerPrefsKVR.IsProgressForeign);
            Assert.False(PlayerPrefsKVR.WasProgressDamaged);
            PlayerPrefsKVR.SetInt("n0", 1);
            Restart(game);
            Assert.Equal(1, PlayerPrefsKVR.GetInt("n0", 0));
            Assert.Equal(whole, Files.ReadBytes(Assert.Single(Kept())));
        }
        finally
        {
            // The replacement is static and would otherwise reach into later tests.
            ProtectedKeys.Instead = null;
        }
    }

    /// <summary>A store that was moved here with everything in it.</summary>
    sealed class ForeignKeys(KeyState answer) : IKeyStore
    {
        /// <summary>
        /// Null stands for a text that is there but can't be had: Read then gives the answer under
        /// test. A name that isn't listed is absent, and one written anew is found.
        /// </summary>
        readonly Dictionary<string, string?> texts = keys.ToDictionary(name => name, _ => (string?)null);

        public KeyAnswer Read(string name) =>
            !texts.TryGetValue(name, out var text) ? new(KeyState.Absent)
            : text is null ? new(answer)
            : new(KeyState.Found, text);

        public bool Write(string name, string text)
        {
            texts[name] = text;
            return true;
        }

        public bool Delete(string name) => texts.Remove(name);

        public bool Rename(string name, string newName)
        {
            // Moves a null along too, so an entry that can't be opened stays so under its new
            // name.
            if (texts.Remove(name, out var text))
                texts[newName] = text;
            return true;
        }
    }
}
