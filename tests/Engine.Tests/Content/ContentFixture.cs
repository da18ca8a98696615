using System.Runtime.CompilerServices;

namespace Duskline.Engine.Tests.Content;

/// <summary>A content folder of its own, and a fresh game that reads it.</summary>
sealed class ContentFixture : IDisposable
{
    public readonly string Folder = Directory.CreateTempSubdirectory("duskline-content-").FullName;

    static string Here([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;

    /// <summary>The example files, with the game's own models.</summary>
    public static ContentFixture Examples()
    {
        var fixture = new ContentFixture();
        Copy(Path.Combine(Here(), "Examples"), fixture.Folder);
        Copy(Path.Combine(Here(), "../../../content/models"), Path.Combine(fixture.Folder, "models"));
        FileAssets.Register(".noise", _ => new Noise());
        fixture.Write("sounds/soldier_death_1.noise", "").Write("sounds/soldier_death_2.noise", "");
        return fixture;
    }

    public ContentFixture Write(string path, string text)
    {
        var full = Path.Combine(Folder, path);
        Directory.CreateDirectory(Path.GetDirectoryName(full)!);
        File.WriteAllText(full, text);
        return this;
    }

    public ContentFixture Replace(string path, string old, string by)
    {
        var text = File.ReadAllText(Path.Combine(Folder, path));
        Assert.Contains(old, text);
        return Write(path, text.Replace(old, by));
    }

    /// <summary>The next game reads these files. They are read once: write before.</summary>
    public ContentFixture Use()
    {
        ContentFolder.Path = Folder;
        return this;
    }

    public ContentFixture Begin()
    {
        Use();
        _ = new World();
        return this;
    }

    /// <summary>Everything that is wrong, each with its place.</summary>
    public string[] Mistakes() => [.. Begin().Check()];

    public IEnumerable<string> Check() => Assets.Check().Select(mistake => mistake.ToString());

    public void Dispose()
    {
        ContentFolder.Path = null;
        Directory.Delete(Folder, recursive: true);
    }

    static void Copy(string from, string to)
    {
        foreach (var file in Directory.GetFiles(from, "*", SearchOption.AllDirectories))
        {
            var target = Path.Combine(to, Path.GetRelativePath(from, file));
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.Copy(file, target);
        }
    }
}
