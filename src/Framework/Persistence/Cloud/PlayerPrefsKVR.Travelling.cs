namespace Duskline.Framework;

/// <summary>
/// Progress that lies among the settings of a machine. Copies for other installs take it along, as whole numbers.
/// </summary>
public static partial class PlayerPrefsKVR
{
    /// <summary>One line for each: the number, a space, the name.</summary>
    const string ArrivedKey = "kvr_arrived_settings";
    static readonly List<string> travelling = [];

    /// <summary>Settings whose names begin so belong to the player, not to his machine.</summary>
    public static void LetTravel(string beginning) => travelling.Add(beginning);

    static bool Travels(string key) =>
        travelling.Exists(beginning => key.StartsWith(beginning, StringComparison.Ordinal));

    static void AddTravelling(Dictionary<string, string> values)
    {
        foreach (var name in travelling.SelectMany(Prefs.Names))
            values["I_" + name] = NumberText.Of(Prefs.GetInt(name));
    }

    /// <summary>
    /// Takes them out of a copy and keeps them until the next start: the game that runs would write its own over
    /// them.
    /// </summary>
    static void KeepTravelling(Dictionary<string, string> values)
    {
        var arrived = values.Keys.Where(typed => Travels(ExtractKey(typed))).ToList();
        if (arrived.Count > 0)
            SetString(
                ArrivedKey,
                string.Join('\n', arrived.Select(typed => $"{values[typed]} {ExtractKey(typed)}"))
            );
        foreach (var typed in arrived)
            values.Remove(typed);
    }

    static void UseArrived()
    {
        var lines = GetString(ArrivedKey, "");
        if (lines == "")
            return;
        foreach (var name in travelling.SelectMany(Prefs.Names).ToList())
            Prefs.Delete(name);
        foreach (var line in lines.Split('\n'))
            if (line.Split(' ', 2) is [var text, var name] && NumberText.TryInt(text, out int value))
                Prefs.SetInt(name, value);
        // In this order: killed in between, the game does it again.
        if (Prefs.Save())
            DeleteKey(ArrivedKey);
    }
}
