namespace Duskline.Engine;

/// <summary>Texts in the player's language.</summary>
public static class Words
{
    static WordsSystem System => World.Current.System<WordsSystem>();

    /// <summary>Those we can draw, in fixed order.</summary>
    public static IReadOnlyList<string> Languages => System.Languages;

    public static string Language => System.Language;

    /// <summary>
    /// Translates every bound label at once and remembers the choice. Unknown names change nothing.
    /// </summary>
    public static void Set(string language) => System.Set(language);

    /// <summary>He has chosen another language: for what was written without a term, such as numbers.</summary>
    public static event Action? Changed
    {
        add => System.Changed += value;
        remove => System.Changed -= value;
    }

    /// <summary>
    /// The term's text in the current language, else in English, with its <c>{[names]}</c> as they stand, or null.
    /// </summary>
    public static string? Find(string term) => System.Find(term);

    /// <summary>A text with values in the places of their <c>{[names]}</c>.</summary>
    public static string Fill(string text, params ReadOnlySpan<(string Name, string Value)> values)
    {
        foreach (var (name, value) in values)
            text = text.Replace("{[" + name + "]}", value, StringComparison.Ordinal);
        return text;
    }
}
