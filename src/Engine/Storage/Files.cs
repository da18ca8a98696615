using System.Text;

namespace Duskline.Engine;

/// <summary>
/// Small files in the player's data folder. A write is complete or has not happened, even if the game is
/// killed in the middle of it. Any thread.
/// </summary>
public static class Files
{
    static IFileStore store = new DiskStore();

    /// <summary>False in tests: these must not touch the keys of whoever runs them.</summary>
    internal static bool ArePlayersOwn => store is DiskStore { IsPlayersOwn: true };

    /// <summary>Where the files lie; ask for it on the main thread.</summary>
    public static string Folder => store.Folder;

    public static bool Exists(string name) => store.Exists(Checked(name));

    /// <summary>Throws <see cref="FileNotFoundException"/> if there is no such file.</summary>
    public static string Read(string name) => Encoding.UTF8.GetString(ReadBytes(name));

    /// <inheritdoc cref="Read"/>
    public static byte[] ReadBytes(string name) =>
        store.Read(Checked(name)) ?? throw new FileNotFoundException($"No file '{name}'");

    /// <summary>
    /// Waits up to three seconds for another program that holds the file, then throws what stands in the way.
    /// Null if there is no such file.
    /// </summary>
    public static byte[]? ReadPatiently(string name)
    {
        for (int wait = 25; ; wait *= 2)
            try
            {
                return store.Read(Checked(name));
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException && wait < 2000)
            {
                Thread.Sleep(wait);
            }
    }

    public static void Write(string name, string text) => Write(name, Encoding.UTF8.GetBytes(text));

    public static void Write(string name, byte[] bytes) => store.Write(Checked(name), bytes);

    /// <summary>Replaces what has the new name already.</summary>
    public static void Move(string name, string newName) => store.Move(Checked(name), Checked(newName));

    /// <summary>Harmless if there is none.</summary>
    public static void Delete(string name) => store.Delete(Checked(name));

    /// <summary>Tests begin with an empty store in memory; the disk is the default.</summary>
    public static void Use(IFileStore other)
    {
        Prefs.ChangeStore(() => store = other);
        ProtectedKeys.Forget();
    }

    /// <summary>Names may hold folders, but never lead out of the data folder.</summary>
    static string Checked(string name)
    {
        if (name is "" || Path.IsPathRooted(name) || name.Split('/', '\\').Contains(".."))
            throw new ArgumentException($"'{name}' is no name of a file in the data folder");
        return name.Replace('\\', '/');
    }
}

/// <summary>Where files are kept.</summary>
public interface IFileStore
{
    string Folder { get; }
    bool Exists(string name);

    /// <summary>Null if there is no such file.</summary>
    byte[]? Read(string name);
    void Write(string name, byte[] bytes);
    void Move(string name, string newName);
    void Delete(string name);
}
