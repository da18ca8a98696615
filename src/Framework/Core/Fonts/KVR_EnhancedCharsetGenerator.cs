namespace Duskline.Framework;

/// <summary>Every character that a face must have to write a language.</summary>
public static class KVR_EnhancedCharsetGenerator
{
    public const string BasicNumbers = "0123456789";
    public const string SuperscriptNumbers = "¹²³⁴⁵⁶⁷⁸⁹⁰";
    public const string SubscriptNumbers = "₁₂₃₄₅₆₇₈₉₀";
    public const string Fractions = "½";
    public const string MathematicalSymbols = "±×÷≈≠≤≥∞∑∏√∫∮∂∇∆∝∠∟⊥∥∦∧∨∩∪∈∉⊂⊃⊆⊇⊕⊗";
    const string Signs = " \n\t\r!\"#$%&'()*+,-./:;<=>?@[\\]^_`{|}~…©®™°•";
    const string Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";

    public static IReadOnlyDictionary<string, string> LanguageSpecificChars => LanguageCharacters.All;

    /// <summary>Sorted by code, none twice. An unknown language has the common characters only.</summary>
    public static string GetEnhancedCharset(string? languageName)
    {
        var characters = new SortedSet<char>(
            BasicNumbers
                + SuperscriptNumbers
                + SubscriptNumbers
                + Fractions
                + MathematicalSymbols
                + Signs
                + Letters
        );
        characters.UnionWith(LanguageCharacters.All.GetValueOrDefault(languageName ?? "", ""));
        return string.Concat(characters);
    }

    public static List<string> GetSupportedLanguages() =>
        [.. LanguageCharacters.All.Keys.Order(StringComparer.Ordinal)];

    public static bool IsLanguageSupported(string? languageName) =>
        !string.IsNullOrEmpty(languageName) && LanguageCharacters.All.ContainsKey(languageName);
}
