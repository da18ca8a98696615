using System.Reflection;
using quillmoor.chestsytem.runtime;

namespace Duskline.Framework.Tests;

/// <summary>A file of content is cut in half for one start, as by a full disk or a broken download, and then mended.</summary>
public sealed class HalfContentTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("duskline-half-").FullName;
    readonly string whole = ContentFolder.Path!;

    public HalfContentTests()
    {
        foreach (var file in Directory.GetFiles(whole, "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(folder, Path.GetRelativePath(whole, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
    }

    public void Dispose()
    {
        ContentFolder.Path = null;
        Directory.Delete(folder, recursive: true);
    }

    [Theory]
    [InlineData("ItemDataBase/Levels/guns")]
    [InlineData("chests/kinds")]
    [InlineData("ui/chests/slot")]
    public void What_he_owns_is_there_again_with_the_whole_file(string file) => Check(file + ".yaml");

    /// <summary>Every file, one after the other. Takes a quarter of an hour.</summary>
    [Fact(Explicit = true)]
    public void No_file_can_take_anything_from_him() =>
        Check([
            .. Directory
                .GetFiles(folder, "*.yaml", SearchOption.AllDirectories)
                .Select(file => Path.GetRelativePath(folder, file)),
        ]);

    /// <summary>After the broken start and a whole one all is as after two whole ones.</summary>
    void Check(params string[] files)
    {
        var rich = Fill();
        var before = Owned(rich.Fork());
        var expected = Owned(Play(Play(rich.Fork())));
        // Such as the time that he has played.
        foreach (var (name, value) in before)
            if (expected.GetValueOrDefault(name) != value)
                expected.Remove(name);
        var lost = new List<string>();
        foreach (var name in files)
        {
            var file = Path.Combine(folder, name);
            var text = File.ReadAllText(file);
            File.WriteAllText(file, text[..(text.Length / 2)]);
            var disk = Play(rich.Fork());
            File.WriteAllText(file, text);
            var now = Owned(Play(disk));
            lost.AddRange(
                from one in expected
                where now.GetValueOrDefault(one.Key) != one.Value
                select $"{name}: {one.Key} is {now.GetValueOrDefault(one.Key, "gone")}, not {one.Value}"
            );
        }
        Assert.True(lost.Count == 0, string.Join('\n', lost));
    }

    /// <summary>Somebody who has played for a while.</summary>
    MemoryStore Fill()
    {
        var disk = new MemoryStore();
        using var game = Begin(disk);
        KVR_DataUsage.SetUserConsent(UserResponse.Yes);
        PlayerPrefsKVR.SetInt("KVR_GlobalLevelIndex", 14);
        game.Load("Main");
        game.Until(() => KVR_GameSettings.Instance!.IsAllPackagesInitialized, 60);
        game.Run(5);
        var owned = KVR_InventoryInstance.Instance!.DefaultInventory!;
        foreach (var item in owned.Config.itemDatabase.Values.ToList())
            owned.AddItem(item.Name, 3);
        foreach (var entry in owned.Items.Values.Where(entry => entry.statItem?.levelUpData is not null).ToList())
            owned.ChangeLevel_Forced(entry, 5, 0);
        var chests = KVR_ChestSystemSingleton.Instance!.ChestSystem;
        foreach (var kind in Assets.All<KVR_ChestData>("chests/kinds").Take(3))
            Assert.True(chests.CheckSlotsAndTryToAssign(kind, false));
        game.Run(10);
        return disk;
    }

    /// <summary>One start in which everything that he has is written again, as when he buys and upgrades.</summary>
    MemoryStore Play(MemoryStore disk)
    {
        using var game = Begin(disk);
        // As the program does.
        if (KVR_ConfigUtility.LoadConfig<KVR_SecurityConfig>() is null || InitializationProfile.GetDefault() is null)
            return disk;
        game.Load("Main");
        game.Run(8);
        KVR_InventoryInstance.Instance.OrNull()?.DefaultInventory?.SaveAll();
        return disk;
    }

    Dictionary<string, string> Owned(MemoryStore disk)
    {
        using var game = Begin(disk);
        var owned = PlayerPrefsKVR.ExportValues();
        Assert.Contains("I_I_Inventory_Ranger Rifle_currentLevel", owned);
        return owned;
    }

    TestHost Begin(MemoryStore disk)
    {
        ContentFolder.Path = folder;
        // Content is read once in a process as a rule.
        var known = typeof(ContentFolder).Assembly.GetType("Duskline.Engine.ContentText")!
            .GetField("known", BindingFlags.Static | BindingFlags.NonPublic)!.GetValue(null)!;
        known.GetType().GetMethod("Clear")!.Invoke(known, null);
        var game = new TestHost();
        Files.Use(disk);
        game.Log.Expect(""); // of a broken start there is much to say
        Log.Error("It begins.");
        return game;
    }
}
