using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>
/// Where the texts of an element come from, and what to show where the word lists have none.
/// </summary>
public sealed class LocalizationData(
    string? key = null,
    KVR_LocalizationSource? localizationSource = null,
    string? defaultValue = null,
    List<string>? defaultValues = null,
    Dictionary<string, string>? valueDict = null,
    List<string>? keys = null
)
{
    public string? key = key;

    /// <summary>One for each label.</summary>
    public List<string> keys = keys ?? [];

    /// <summary>None: the game's present one.</summary>
    public KVR_LocalizationSource? localizationSource = localizationSource;
    public string? defaultValue = defaultValue;
    public List<string> defaultValues = defaultValues ?? [];

    /// <summary>For the places in {[brackets]}.</summary>
    public Dictionary<string, string>? valueDict = valueDict;
}
