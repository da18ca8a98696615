/*
 * Holds the authored parameters in named categories and lays remote values over them.
 * RegisterMarkedFieldsToRemoteConfig subscribes to the remote manager's completion event, whose
 * handler stores each value in the parameter of the same name. The typed getters then look the
 * parameter up and convert its runtime value, or its authored one where none came. Lookups walk
 * the lists on each call, so a parameter added later is found at once, but has no remote value
 * until the handler runs again.
 */
namespace Duskline.Framework;

/// <summary>A named group of parameters.</summary>
public class KVR_EconomyCategory
{
    public string categoryName = "";
    public List<KVR_EconomyParameter> parameters = [];

    public string CategoryName => categoryName;
    /// <summary>
    /// The list itself and not a copy, so adding to it changes the category.
    /// </summary>
    public List<KVR_EconomyParameter> Parameters => parameters;
}

/// <summary>All tuning values of the game. Each can be overridden by a remote value of its name.</summary>
public class KVR_EconomyConfig : KVR_Config
{
    internal const string Category = "Economy";

    [Authored]
    List<KVR_EconomyCategory> categories = [];

    public static KVR_EconomyConfig? Instance => Instance<KVR_EconomyConfig>();

    public List<KVR_EconomyCategory> Categories
    {
        get => categories;
        set => categories = value;
    }

    public override void RegisterMarkedFieldsToRemoteConfig()
    {
        base.RegisterMarkedFieldsToRemoteConfig();
        // Removing first keeps the handler subscribed once when registration runs again; removing
        // one that is not there does nothing.
        KVR_RemoteManager.onRemoteConfigCompleteEvent -= OnEconomyRemoteConfigFetched;
        KVR_RemoteManager.onRemoteConfigCompleteEvent += OnEconomyRemoteConfigFetched;
    }

    /// <summary>Overrides the parameters that a value came for.</summary>
    public void OnEconomyRemoteConfigFetched(IReadOnlyDictionary<string, object?> values)
    {
        if (values.Count == 0)
        {
            DebugKVR.Log("No remote config values to apply to economy parameters", Category);
            return;
        }
        var applied = 0;
        // Parameters without an entry keep what they had, including a value from an earlier fetch.
        foreach (var parameter in GetAllParameters())
            if (values.TryGetValue(parameter.parameterName, out var value))
            {
                // Stored unconverted; the typed getters convert on reading. A null entry clears
                // the override, so the authored value shows again, yet it still counts as applied.
                parameter.RuntimeValue = value;
                applied++;
                DebugKVR.Log(
                    $"Applied remote value to economy parameter: {parameter.parameterName} = {value}",
                    Category
                );
            }
        DebugKVR.Log($"Applied {applied} remote values to economy parameters", Category);
    }

    /// <summary>One parameter of each name; of two the first counts.</summary>
    public List<KVR_EconomyParameter> GetAllParameters() =>
        [.. categories.SelectMany(c => c.parameters).DistinctBy(p => p.parameterName)];

    public KVR_EconomyParameter? GetParameter(string name)
    {
        // The first match in category order wins, the same one that GetAllParameters keeps, so
        // reads reach the parameter that received the remote value.
        foreach (var category in categories)
        foreach (var parameter in category.parameters)
            if (parameter.parameterName == name)
                return parameter;
        return null;
    }

    public bool HasParameter(string name) => GetParameter(name) is not null;

    // A name that does not exist reads as nothing.

    public float GetFloat(string name) => GetParameter(name)?.GetFloatValue() ?? 0;

    /// <summary>
    /// A float rounds half to even, so 2.5 gives 2 and 3.5 gives 4. Text that is no whole number
    /// gives the authored value for an Int parameter and 0 for other types.
    /// </summary>
    public int GetInt(string name) => GetParameter(name)?.GetIntValue() ?? 0;

    /// <summary>
    /// A number counts as true unless it is zero; text must read true or false, in any letter case.
    /// </summary>
    public bool GetBool(string name) => GetParameter(name)?.GetBoolValue() ?? false;

    public string GetString(string name) => GetParameter(name)?.GetStringValue() ?? "";

    public KVR_EconomyCategory? GetCategory(string name) => categories.Find(c => c.categoryName == name);

    /// <summary>A second category of the same name is ignored.</summary>
    public void AddCategory(KVR_EconomyCategory? category)
    {
        if (category is not null && GetCategory(category.categoryName) is null)
            categories.Add(category);
    }

    public void RemoveCategory(string name)
    {
        if (GetCategory(name) is { } category)
            categories.Remove(category);
    }

    /// <summary>Names each mistake in the log: names that occur twice or are too long.</summary>
    public bool ValidateParameters()
    {
        var valid = true;
        // Grouping runs across all categories, so the same name in two of them is also a
        // duplicate. The loop goes on after a mistake, so one run logs them all.
        foreach (var name in categories.SelectMany(c => c.parameters).GroupBy(p => p.parameterName))
        {
            if (name.Count() > 1)
                Complain($"Duplicate parameter name found: {name.Key}");
            // 16 characters pass, 17 do not.
            if (name.Key.Length > KVR_EconomyParameter.LongestName)
                Complain($"Parameter name exceeds {KVR_EconomyParameter.LongestName} characters: {name.Key}");
        }
        return valid;

        void Complain(string mistake)
        {
            DebugKVR.LogError(mistake, Category);
            valid = false;
        }
    }
}
