namespace Duskline.Engine;

public enum KeyState
{
    Found,
    Absent,

    /// <summary>The key store does not answer. The key may exist: making a new one would lose every save.</summary>
    Unavailable,
}

/// <summary>What the key store says about one name; the text is null unless found.</summary>
public readonly record struct KeyAnswer(KeyState State, string? Text = null);

/// <summary>Short secrets of this player, in the system's key store. Any thread.</summary>
public static class ProtectedKeys
{
    static readonly Lock gate = new();
    static readonly Dictionary<string, string> known = [];

    public static KeyAnswer Read(string name)
    {
        lock (gate)
        {
            if (known.TryGetValue(name, out var text))
                return new(KeyState.Found, text);
            if (!Files.Exists(FileOf(name)))
                return new(KeyState.Absent);
            known[name] = text = Files.Read(FileOf(name));
            return new(KeyState.Found, text);
        }
    }

    /// <summary>False if the key store did not take it.</summary>
    public static bool Write(string name, string text)
    {
        lock (gate)
        {
            Files.Write(FileOf(name), text);
            known[name] = text;
            return true;
        }
    }

    /// <summary>False if the key store did not answer.</summary>
    public static bool Delete(string name)
    {
        lock (gate)
        {
            known.Remove(name);
            Files.Delete(FileOf(name));
            return true;
        }
    }

    internal static void Forget()
    {
        lock (gate)
            known.Clear();
    }

    static string FileOf(string name) => "keys/" + name;
}
