using Duskline.Framework;

namespace quillmoor.chestsytem.runtime;

/// <summary>Texts of the chests: their terms share one head.</summary>
static class ChestWords
{
    const string Head = "KVR_CS_";
    const float NoticeSeconds = 3.5f;

    [LiveOrNull]
    public static KVR_LocalizationSource? Source =>
        KVR_LocalizationManager.Instance.OrNull()?.LocalizationSource.OrNull();

    /// <summary>Ties the label to the term. Without a translation the default comes out.</summary>
    public static string Localize(
        KVR_LocalizationSource? source,
        string key,
        Text? text,
        string defaultValue,
        string value
    )
    {
        // Asked first: a source takes a missing term for a mistake.
        if (!source.Alive() || !text.Alive() || string.IsNullOrEmpty(Words.Find(Head + key)))
            return defaultValue;
        var found = source.GetLocalizedValueAndAddLocalizeComponent(Head + key, text, Values(value));
        return found == "" ? defaultValue : found;
    }

    /// <summary>Tells the player what became of things that he can't see.</summary>
    public static void Tell(string key, IEnumerable<(string Name, int Amount)> things)
    {
        var each = things.Select(one => $"{one.Amount} {Words.Find("ID_" + one.Name) ?? one.Name}");
        var list = string.Join(", ", each);
        if (IsHidden)
            World.Host.Run(TellWhenSeen(key, list));
        else
            Show(key, list);
    }

    /// <summary>The start screen, or one that loads, lies over everything.</summary>
    static bool IsHidden => KVR_GameScreenManager.Instance.OrNull() is { IsBetweenScreens: true };

    static IEnumerator<Wait> TellWhenSeen(string key, string list)
    {
        yield return Wait.Until(static () => !IsHidden);
        Show(key, list);
    }

    static void Show(string key, string list)
    {
        var data = new LocalizationData(defaultValue: list, valueDict: Values(list));
        Here.Screens?.SpawnDefaultTextbox(Head + key, NoticeSeconds, null, data);
    }

    static Dictionary<string, string> Values(string value) => new() { ["value"] = value };
}
