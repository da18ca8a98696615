namespace Duskline.Framework;

/// <summary>The languages of the game, and the way by which every package translates its texts.</summary>
public sealed partial class KVR_LocalizationManager : KVR_MonoInitializableBase, IPrefabVariantCreator
{
    /// <summary>Null until its start-up step has run.</summary>
    public static KVR_LocalizationManager? Instance;

    public KVR_LocalizationSource? LocalizationSource;

    [OnReset]
    static void Forget() => Instance = null;

    public override string Id => "LocalizationManager";
    public override IReadOnlyList<string> DependsOn => [];
    public override bool IsCritical => true;

    protected override Task InitializeStart(CancellationToken token)
    {
        // The same one starts again when the start-up runs a second time.
        if (this.IsSpare(Instance))
        {
            InitializeFailure(new InvalidOperationException("Duplicate LocalizationManager instance"));
            return Task.CompletedTask;
        }
        Instance = this;
        InitializeSuccess();
        return Task.CompletedTask;
    }

    public List<string> GetAllLanguages() => [.. Words.Languages];

    /// <summary>As their speakers write them, for a language picker.</summary>
    public List<string> GetAllLanguagesNative() => [.. Words.Languages.Select(Native)];

    public string GetCurrentlanguage() => Words.Language;

    public string GetCurrentlanguageNative() => Native(Words.Language);

    /// <summary>Every bound label changes at once. Unknown names change nothing.</summary>
    public void SetLanguage(string newLanguageName) => Words.Set(newLanguageName);

    static string Native(string language) => nativeLanguageNames.GetValueOrDefault(language, language);

    /// <summary>Ties a label to a term and returns its text; empty when there is none.</summary>
    public string GetLocalizedValueAndAddLocalizeComponent(
        string key,
        Component text,
        IReadOnlyDictionary<string, string>? values
    ) => LocalizationSource.OrNull()?.GetLocalizedValueAndAddLocalizeComponent(key, text, values) ?? "";

    static readonly Dictionary<string, string> nativeLanguageNames = new(StringComparer.Ordinal)
    {
        ["English"] = "English",
        ["Spanish"] = "Español",
        ["French"] = "Français",
        ["German"] = "Deutsch",
        ["Italian"] = "Italiano",
        ["Portuguese"] = "Português",
        ["Russian"] = "Русский",
        ["Chinese (Simplified)"] = "简体中文",
        ["Chinese (Traditional)"] = "繁體中文",
        ["Japanese"] = "日本語",
        ["Korean"] = "한국어",
        ["Bengali"] = "বাংলা",
        ["Punjabi"] = "ਪੰਜਾਬੀ",
        ["Javanese"] = "Basa Jawa",
        ["Turkish"] = "Türkçe",
        ["Vietnamese"] = "Tiếng Việt",
        ["Polish"] = "Polski",
        ["Dutch"] = "Nederlands",
        ["Swedish"] = "Svenska",
        ["Norwegian"] = "Norsk",
        ["Danish"] = "Dansk",
        ["Arabic"] = "العربية",
        ["Finnish"] = "Suomi",
        ["Greek"] = "Ελληνικά",
        ["Czech"] = "Čeština",
        ["Hungarian"] = "Magyar",
        ["Romanian"] = "Română",
        ["Slovak"] = "Slovenčina",
        ["Bulgarian"] = "Български",
        ["Croatian"] = "Hrvatski",
        ["Serbian"] = "Српски",
        ["Ukrainian"] = "Українська",
        ["Hindi"] = "हिन्दी",
    };
}
