namespace Duskline.Framework;

/// <summary>Switches of the category logger and its list of categories.</summary>
public sealed class KVR_LoggerConfig : KVR_Config
{
    public bool GlobalDebugEnabled = true;
    public bool DisableLogsInRelease = true;
    public bool ShowTimestamp;
    public bool ShowCategory = true;
    public bool ColorizeOutput = true;

    [Authored] bool saveToFile;
    [Authored] string logFilePath = "Logs/debug.log";
    [Authored] List<KVR_DebugCategory> categories = [];
    readonly Dictionary<string, KVR_DebugCategory> categoryDict = new(StringComparer.Ordinal);

    public static KVR_LoggerConfig? Instance => Instance<KVR_LoggerConfig>(config => config.Initialize());

    public IReadOnlyList<KVR_DebugCategory> Categories => categories;

    public IReadOnlyList<KVR_DebugCategory> GetCategories() => categories;

    /// <summary>Indexes the authored categories; of two with one name the first counts.</summary>
    public void Initialize()
    {
        categoryDict.Clear();
        foreach (var category in categories)
            categoryDict.TryAdd(category.Name, category);
    }

    /// <summary>The category of this name, made on first use.</summary>
    public KVR_DebugCategory GetCategory(string categoryName)
    {
        if (!categoryDict.TryGetValue(categoryName, out var category))
        {
            category = new KVR_DebugCategory { Name = categoryName };
            categories.Add(category);
            categoryDict.Add(categoryName, category);
        }
        return category;
    }

    /// <summary>Announces a category. One that is known already keeps its settings.</summary>
    public void AddCategory(
        string categoryName,
        bool enabled = true,
        LogType minLevel = LogType.Error,
        Color? color = null
    )
    {
        if (categoryDict.ContainsKey(categoryName))
            return;
        var category = GetCategory(categoryName);
        category.Enabled = enabled;
        category.MinLogLevel = minLevel;
        category.Color = color ?? category.Color;
    }

    public void SetCategoryEnabled(string categoryName, bool enabled) =>
        GetCategory(categoryName).SetEnabled(enabled);

    public void SetGlobalDebugEnabled(bool enabled) => GlobalDebugEnabled = enabled;
}
