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

    /// <summary>Reads one of them. Whose progress is out of reach is a new player in this, too.</summary>
    public static int GetTravelling(string name) =>
        IsProgressOutOfReach ? GetInt(name, 0) : Prefs.GetInt(name);

    public static void SetTravelling(string name, int value)
    {
        if (IsProgressOutOfReach)
            SetInt(name, value);
        else
            Prefs.SetInt(name, value);
    }

    /// <summary>They belong to the progress that goes aside.</summary>
    static void PutTravellingAside()
    {
        var names = travelling.SelectMany(Prefs.Names).ToList();
        if (names.Count == 0 || !Prefs.KeepCopy())
            return;
        foreach (var name in names)
            Prefs.Delete(name);
        Prefs.Save();
    }

    static bool Travels(string key) =>
        travelling.Exists(beginning => key.StartsWith(beginning, StringComparison.Ordinal));

    static void AddTravelling(Dictionary<string, string> values)
    {
        // Loaded from a copy and waiting for the next start: what lies among the settings is of the game before it.
        if (HasKey(ArrivedKey))
        {
            foreach (var (name, value) in Arrived())
                values["I_" + name] = NumberText.Of(value);
            return;
        }
        foreach (var name in travelling.SelectMany(Prefs.Names))
            values["I_" + name] = NumberText.Of(Prefs.GetInt(name));
    }

    static IEnumerable<(string Name, int Value)> Arrived()
    {
        foreach (var line in GetString(ArrivedKey, "").Split('\n'))
            if (line.Split(' ', 2) is [var text, var name] && NumberText.TryInt(text, out int value))
                yield return (name, value);
    }

    /// <summary>
    /// Takes them out of a copy and keeps them until the next start: the game that runs would write its own over
    /// them.
    /// </summary>
    /// <param name="values">The copy.</param>
    /// <param name="replaceAll">A copy without any means that there are none.</param>
    static void KeepTravelling(Dictionary<string, string> values, bool replaceAll)
    {
        var arrived = values.Keys.Where(typed => Travels(ExtractKey(typed))).ToList();
        if (arrived.Count > 0 || replaceAll)
            SetString(
                ArrivedKey,
                string.Join('\n', arrived.Select(typed => $"{values[typed]} {ExtractKey(typed)}"))
            );
        foreach (var typed in arrived)
            values.Remove(typed);
    }

    static void UseArrived()
    {
        if (!HasKey(ArrivedKey))
            return;
        foreach (var name in travelling.SelectMany(Prefs.Names).ToList())
            Prefs.Delete(name);
        foreach (var (name, value) in Arrived())
            Prefs.SetInt(name, value);
        // In this order: killed in between, the game does it again.
        if (Prefs.Save())
            DeleteKey(ArrivedKey);
    }
}
