using System.Text;

namespace Duskline.Engine;

/// <summary>What came of looking for a key.</summary>
public enum KeyState
{
    Found,
    Absent,

    /// <summary>
    /// The key store does not answer. The key may exist: making a new one would lose every save.
    /// </summary>
    Unavailable,

    /// <summary>
    /// It was made by another account or on another machine: here it can never be opened.
    /// </summary>
    Foreign,
}

/// <summary>What the key store says about one name; the text is null unless found.</summary>
public readonly record struct KeyAnswer(KeyState State, string? Text = null);

/// <summary>
/// Short secrets of this player, in the system's key store; where there is none, in a file that only the user
/// can read. Any thread; the first read of a name may take a moment.
/// </summary>
public static class ProtectedKeys
{
    static readonly Lock gate = new();
    static readonly Dictionary<string, string> known = [];

    /// <summary>Null where secrets can only lie in files.</summary>
    static readonly IKeyStore? system = SystemStore();

    static IKeyStore? Store => Instead ?? (Files.ArePlayersOwn ? system : null);

    /// <summary>A test's own key store.</summary>
    internal static IKeyStore? Instead { get; set; }

    public static KeyAnswer Read(string name)
    {
        lock (gate)
        {
            if (known.TryGetValue(name, out var text))
                return new(KeyState.Found, text);
            var answer = ReadStored(name);
            if (answer.Text is { } found)
                known[name] = found;
            return answer;
        }
    }

    /// <summary>
    /// Whether the data folder still has the key, or the mark that the system's store holds it. Without either, the
    /// next start would not look for it.
    /// </summary>
    public static bool IsKept(string name) => Files.Exists(FileOf(name)) || Files.Exists(MarkOf(name));

    /// <summary>False if it could not be kept.</summary>
    public static bool Write(string name, string text)
    {
        lock (gate)
        {
            if (!WriteStored(name, text))
                return false;
            known[name] = text;
            return true;
        }
    }

    /// <summary>False if the key store did not answer, or the disk can't be written to.</summary>
    public static bool Delete(string name)
    {
        lock (gate)
            try
            {
                if (Files.Exists(MarkOf(name)) && Store?.Delete(name) == false)
                    return false;
                Files.Delete(MarkOf(name));
                Files.Delete(FileOf(name));
                known.Remove(name);
                return true;
            }
            catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
            {
                Log.Warning($"A key could not be deleted: {failure.Message}");
                return false;
            }
    }

    /// <summary>
    /// Puts a key aside, even one that can't be opened. False if it is still in its place; harmless if there is
    /// none.
    /// </summary>
    public static bool Rename(string name, string newName)
    {
        lock (gate)
            try
            {
                known.Remove(name);
                if (Files.Exists(FileOf(name)))
                    Files.Move(FileOf(name), FileOf(newName));
                bool isMarked = Files.Exists(MarkOf(name));
                // Without the mark a store that does not answer has nothing to rename.
                if (Store?.Rename(name, newName) == false)
                    return !isMarked;
                if (isMarked)
                    Files.Move(MarkOf(name), MarkOf(newName));
                return true;
            }
            catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
            {
                Log.Error($"A key could not be put aside: {failure.Message}");
                return false;
            }
    }

    internal static void Forget()
    {
        lock (gate)
            known.Clear();
    }

    static KeyAnswer ReadStored(string name)
    {
        try
        {
            if (Files.ReadPatiently(FileOf(name)) is { } text)
                return new(KeyState.Found, Encoding.UTF8.GetString(text));
            var answer = Store?.Read(name) ?? new(KeyState.Absent);
            return (answer.State, Files.Exists(MarkOf(name))) switch
            {
                // A store that never took this key cannot hide it: some machines have the tool but no store behind
                // it.
                (KeyState.Unavailable, false) => new(KeyState.Absent),
                // The folder has come here without the store that holds its keys.
                (KeyState.Absent, true) => new(KeyState.Foreign),
                _ => answer,
            };
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Error($"A key could not be read: {failure.Message}");
            return new(KeyState.Unavailable);
        }
    }

    static bool WriteStored(string name, string text)
    {
        try
        {
            if (Store?.Write(name, text) == true)
            {
                Files.Write(MarkOf(name), "");
                Files.Delete(FileOf(name));
                return true;
            }
            // The old key is still in there: a second one beside it would hide it.
            if (Files.Exists(MarkOf(name)))
                return false;
            if (Files.ArePlayersOwn)
                Log.Info("This system has no key store; keys lie in a file that only this user can read");
            Files.Write(FileOf(name), text);
            return true;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Error($"A key could not be kept: {failure.Message}");
            return false;
        }
    }

    static string FileOf(string name) => "keys/" + name;

    /// <summary>Says that the system's store holds this key.</summary>
    static string MarkOf(string name) => $"keys/{name}.stored";

    static IKeyStore? SystemStore() =>
        OperatingSystem.IsWindows() ? new WindowsKeys()
        : OperatingSystem.IsMacOS() ? new MacKeys()
        : SystemTool.Has("secret-tool") ? new LinuxKeys()
        : null;
}

/// <summary>A system's own place for secrets.</summary>
interface IKeyStore
{
    KeyAnswer Read(string name);
    bool Write(string name, string text);
    bool Delete(string name);

    /// <summary>Also a key that can't be opened. True as well if there is none.</summary>
    bool Rename(string name, string newName);
}
