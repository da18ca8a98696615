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
    public LocalizationData(string key, string defaultValue)
        : this(key, null, defaultValue) { }

    public LocalizationData(
        string key,
        KVR_LocalizationSource? localizationSource,
        string? defaultValue,
        Dictionary<string, string>? valueDict
    )
        : this(key, localizationSource, defaultValue, null, valueDict) { }

    public LocalizationData(KVR_LocalizationSource? localizationSource, string? defaultValue)
        : this(null, localizationSource, defaultValue) { }

    public LocalizationData(
        KVR_LocalizationSource? localizationSource,
        List<string> defaultValues,
        Dictionary<string, string>? valueDict = null
    )
        : this(null, localizationSource, null, defaultValues, valueDict) { }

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
