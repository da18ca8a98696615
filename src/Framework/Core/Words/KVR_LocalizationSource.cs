namespace Duskline.Framework;

/// <summary>Ties labels to terms, so that they follow the player's language.</summary>
public sealed class KVR_LocalizationSource : Component
{
    /// <summary>The term that names the face for each language.</summary>
    public string SecondaryKey = "Fonts";

    /// <summary>The term's text as it stands in the word list; empty when it has none.</summary>
    /// <param name="values">Fill the places in {[brackets]}.</param>
    public string GetLocalizedValueAndAddLocalizeComponent(
        string key,
        Component text,
        IReadOnlyDictionary<string, string>? values = null
    )
    {
        GetLocalizedValueAndAddLocalize(key, text, values);
        var found = Words.Find(key);
        if (!string.IsNullOrEmpty(found))
            return found;
        DebugKVR.LogError($"No value found for key: {key}", "Localization");
        return "";
    }

    public void GetLocalizedValueAndAddLocalize(
        string key,
        Component text,
        IReadOnlyDictionary<string, string>? values = null
    )
    {
        // Values first: the label then never shows an open bracket.
        if (values is { Count: > 0 })
        {
            var parameters = text.Object.GetOrAdd<TextParameters>();
            foreach (var (name, value) in values)
                parameters.Set(name, value);
        }
        var binding = text.Object.GetOrAdd<TextBinding>();
        binding.Second = SecondaryKey;
        binding.Term = key;
    }
}
