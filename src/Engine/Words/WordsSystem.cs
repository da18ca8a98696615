using System.Globalization;

namespace Duskline.Engine;

/// <summary>The languages of one game and the labels that follow them.</summary>
sealed class WordsSystem : IWorldSystem
{
    const string ChoiceKey = "Words.Language";

    /// <summary>The language that all others are translated from.</summary>
    public const string Source = "English";

    readonly List<TextBinding> bindings = [];
    Dictionary<string, Dictionary<string, Node>> words = [];
    string[]? languages;
    string language = Source;

    /// <summary>What the system speaks; tests may name another.</summary>
    public static string SystemLanguage { get; set; } =
        NumberStyle.NameOfLanguage(CultureInfo.CurrentUICulture);

    public event Action? Changed;

    public void Attach(World world) => world.On(Phase.Layout, FillIn);

    public IReadOnlyList<string> Languages
    {
        get
        {
            Open();
            return languages!;
        }
    }

    public string Language
    {
        get
        {
            Open();
            return language;
        }
    }

    public void Set(string choice)
    {
        if (choice == Language || !Languages.Contains(choice))
            return;
        language = choice;
        Prefs.SetText(ChoiceKey, choice);
        NumberStyle.Follow(choice);
        foreach (var binding in bindings.ToArray())
            binding.Refresh();
        Changed.Raise();
    }

    public string? Find(string term)
    {
        Open();
        if (TextIn(language, term) is not { } text)
            return null;
        return text.IsEmpty ? term : text.Text;
    }

    /// <summary>A translation that isn't finished shows English for the rest.</summary>
    Node? TextIn(string language, string term) =>
        words.GetValueOrDefault(language)?.GetValueOrDefault(term)
        ?? words.GetValueOrDefault(Source)?.GetValueOrDefault(term);

    public void Add(TextBinding binding) => bindings.Add(binding);

    public void Remove(TextBinding binding) => bindings.Remove(binding);

    void Open()
    {
        if (languages is not null)
            return;
        words = World.Current.System<AssetSystem>().Library.Languages;
        languages = [.. words.Keys.OrderBy(name => name != Source)];
        var wanted = Prefs.GetText(ChoiceKey, SystemLanguage);
        language =
            languages.Contains(wanted) ? wanted
            : languages.Length > 0 ? languages[0]
            : Source;
        NumberStyle.Follow(language);
    }

    /// <summary>Callers write raw texts back into bound labels; nobody shall see their brackets.</summary>
    void FillIn()
    {
        foreach (var binding in bindings)
            binding.FillIn();
    }
}
