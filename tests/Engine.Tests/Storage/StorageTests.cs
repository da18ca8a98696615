/*
 * Tests preferences, named files and protected keys against a real temporary folder, or against a
 * store in memory that refuses reads. Prefs and ProtectedKeys work on whichever store was last
 * given to Files.Use, which is state shared by the whole process. Calling Files.Use again also
 * makes Prefs forget what it has loaded, so the tests do that whenever they want to see what was
 * really stored. The last test starts KilledWriter as a second process on the same folder and
 * reads what it left behind.
 */
using System.Globalization;

namespace Duskline.Engine.Tests;

public class StorageTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("duskline-storage-").FullName;

    public StorageTests() => Files.Use(new DiskStore(folder));

    public void Dispose()
    {
        // The store is changed before the folder goes, so that later work with Files does not
        // reach into a deleted folder.
        Files.Use(new MemoryStore());
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Preferences_keep_type_and_every_digit()
    {
        // German writes 0,5 for 0.5, so a number formatted by the current culture would not
        // survive the trip through the file.
        using var german = new InCulture("de-DE");
        Prefs.SetFloat("volume", 0.123456789f);
        Prefs.SetInt("level", -7);
        Prefs.SetText("name", "Zoë \"x\"");
        Prefs.Save();
        Files.Use(new DiskStore(folder));
        Assert.Equal(
            (0.123456789f, -7, "Zoë \"x\""),
            (Prefs.GetFloat("volume"), Prefs.GetInt("level"), Prefs.GetText("name"))
        );
        // A value of another type counts as missing: "volume" is a float and "level" an int, so
        // both calls return their fallback.
        Assert.Equal((5, "none"), (Prefs.GetInt("volume", 5), Prefs.GetText("level", "none")));
        Prefs.Delete("level");
        Assert.False(Prefs.Has("level"));
    }

    [Fact]
    public void Of_damaged_preferences_all_is_left_that_can_be_read()
    {
        (string Name, string Text)[] texts = [("page", "Zoë, \"x\""), ("tab", "5"), ("name", "a\\b")];
        foreach (var (name, text) in texts)
            Prefs.SetText(name, text);
        Prefs.Save();
        var whole = Files.ReadBytes("prefs.json");
        // The first half of the rounds spoils one byte, the second half shortens the file. With 52
        // bytes, at = 50 overwrites byte 50 and at = 55 keeps the first 3 bytes.
        for (int at = 0; at < whole.Length * 2; at += 5)
        {
            // First with one character that no text may have, then cut.
            byte[] harmed = at < whole.Length ? [.. whole] : whole[..(at - whole.Length)];
            if (at < whole.Length)
                harmed[at] = 1;
            // The new store comes first, so that the next read by Prefs loads the harmed bytes and
            // not its memory of the good ones.
            Files.Use(new DiskStore(folder));
            Files.Write("prefs.json", harmed);
            int lost = texts.Count(one => Prefs.GetText(one.Name, "lost") == "lost");
            // A text comes back whole or not at all; half a text would be worse than a lost one.
            Assert.All(texts, one => Assert.Contains(Prefs.GetText(one.Name, "lost"), (string[])[one.Text, "lost"]));
            // One bad byte must leave at least one of the three texts. A cut has no such limit,
            // since it can take away nearly everything.
            if (at < whole.Length)
                Assert.InRange(lost, 0, 2);
            Assert.True(Prefs.Has(Prefs.DamageMark));
            // The harmed file is kept byte for byte under another name. Assert.Single needs
            // exactly one such copy, which is why each round deletes its own at the end.
            Assert.Equal(harmed, File.ReadAllBytes(Assert.Single(Directory.GetFiles(folder, "*.kept.json"))));
            Assert.True(Prefs.Save());
            Files.Use(new DiskStore(folder));
            // The same number is missing after saving and loading again, so the rescued texts were
            // written back and no more were lost.
            Assert.Equal(lost, texts.Count(one => !Prefs.Has(one.Name)));
            File.Delete(Directory.GetFiles(folder, "*.kept.json")[0]);
        }
    }

    [Fact]
    public void Settings_that_another_program_holds_are_waited_for_and_never_overwritten()
    {
        var files = new HeldStore();
        Files.Use(files);
        Prefs.SetInt("page", 3);
        Prefs.Save();
        Files.Use(files);
        files.ReadsToRefuse = 2;
        // Two reads fail and a later one succeeds, all within this one call.
        Assert.Equal(3, Prefs.GetInt("page"));

        Files.Use(files);
        files.ReadsToRefuse = int.MaxValue;
        // With every read refused, the caller gets the default 0, although 3 is still stored.
        Assert.Equal(0, Prefs.GetInt("page"));
        Prefs.SetInt("page", 1);
        files.ReadsToRefuse = 0;
        // Reading works again by now, but the stored settings were not loaded before the change.
        // Saving would replace them with page = 1 alone, so it must fail.
        Assert.False(Prefs.Save());
        Files.Use(files);
        Assert.Equal(3, Prefs.GetInt("page"));
    }

    sealed class HeldStore : IFileStore
    {
        readonly MemoryStore files = new();
        public int ReadsToRefuse;

        public string Folder => "";

        public bool Exists(string name) => files.Exists(name);

        /// <summary>
        /// Counts down with each read, so 2 refuses two reads and int.MaxValue practically all.
        /// Below zero it lets reads through.
        /// </summary>
        public byte[]? Read(string name) =>
            ReadsToRefuse-- > 0 ? throw new IOException("held") : files.Read(name);

        public void Write(string name, byte[] bytes) => files.Write(name, bytes);

        public void Move(string name, string newName) => files.Move(name, newName);

        public void Delete(string name) => files.Delete(name);
    }

    [Fact]
    public void After_a_full_disk_the_next_change_saves_all_of_them()
    {
        // Reads once while there is no file, so Prefs has loaded before the folder blocks the
        // name.
        Assert.Equal(0, Prefs.GetInt("a"));
        // A folder in the file's place refuses every write.
        string inTheWay = Path.Combine(folder, "prefs.json");
        Directory.CreateDirectory(inTheWay);
        Prefs.SetInt("a", 1);
        Assert.False(Prefs.Save());
        // A failed save must also clear away its temporary file.
        Assert.False(File.Exists(inTheWay + ".tmp"));
        Directory.Delete(inTheWay);
        // Save is not called here: the change itself must lead to a save, within ten seconds, and
        // that save must also carry "a" from the failed one.
        Prefs.SetInt("b", 2);
        Assert.True(SpinWait.SpinUntil(() => File.Exists(inTheWay), 10_000));
        Files.Use(new DiskStore(folder));
        Assert.Equal((1, 2), (Prefs.GetInt("a"), Prefs.GetInt("b")));
    }

    /// <summary>
    /// Assert.Throws wants exactly ArgumentException, not a type derived from it. "a/../../x" goes
    /// one folder down and two up, so looking at the start of a name is not enough.
    /// </summary>
    [Theory]
    [InlineData("../x")]
    [InlineData("/etc/x")]
    [InlineData("a/../../x")]
    [InlineData("")]
    public void Names_cannot_lead_out_of_the_data_folder(string name) =>
        Assert.Throws<ArgumentException>(() => Files.Write(name, "x"));

    [Fact]
    public void Keys_without_a_key_store_lie_in_a_file_of_the_user()
    {
        Assert.Equal(KeyState.Absent, ProtectedKeys.Read("Save").State);
        Assert.True(ProtectedKeys.Write("Save", "secret"));
        Files.Use(new DiskStore(folder));
        Assert.Equal(new KeyAnswer(KeyState.Found, "secret"), ProtectedKeys.Read("Save"));
        // Unix file modes do not exist on Windows. Elsewhere the owner may read and write and
        // nobody else has any right.
        if (!OperatingSystem.IsWindows())
            Assert.Equal(
                UnixFileMode.UserRead | UnixFileMode.UserWrite,
                File.GetUnixFileMode(Path.Combine(folder, "keys/Save"))
            );
        Assert.True(ProtectedKeys.Delete("Save"));
        Assert.Equal(KeyState.Absent, ProtectedKeys.Read("Save").State);
    }

    /// <summary>
    /// A second process writes as fast as it can and is killed in the middle of it, again and again.
    /// </summary>
    [Fact]
    public void Killed_writer_never_leaves_a_broken_file()
    {
        // A fixed seed repeats the same series of pauses in each run.
        var random = new Random(1);
        int last = 0;
        for (int round = 0; round < 25; round++)
        {
            // Counting goes on from the last stored number, so each round writes over the file
            // left by the killed one.
            using var writer = KilledWriter.Start(folder, last + 1);
            // The writer says what it has finished; from then on it must be on the disk.
            int said = int.Parse(writer.StandardOutput.ReadLine()!, CultureInfo.InvariantCulture);
            Thread.Sleep(random.Next(25));
            writer.Kill();
            writer.WaitForExit();
            // Reads the lines that were still in the pipe when the writer died, up to the end or
            // to one that is no number.
            while (writer.StandardOutput.ReadLine() is { } line && int.TryParse(line, out int more))
                said = more;

            Files.Use(new DiskStore(folder));
            int kept = Prefs.GetInt("count");
            // The writer saves first and prints afterwards. Killed between the two after printing
            // 7, it leaves 8 on the disk, so one more than said is right.
            Assert.InRange(kept, said, said + 1);
            // Letter and length of the text follow from the count, so a file mixed from two saves
            // would show here.
            Assert.Equal(KilledWriter.Text(kept), Prefs.GetText("text"));
            last = kept;
        }
    }
}
