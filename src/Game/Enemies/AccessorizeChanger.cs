namespace Duskline.Game;

/// <summary>One of several things that an object can wear or carry.</summary>
public sealed class AccessoryObjectEntry
{
    public string objectName = "";
    public SceneObject? target;
}

/// <summary>Things of which one is shown.</summary>
public sealed class AccessoryCategory
{
    public string categoryName = "";
    public bool randomSelect;
    public List<AccessoryObjectEntry?> objects = [];
    public int selectedIndex;
}

/// <summary>Shows one object of each category: by number, by name or by chance.</summary>
public sealed class AccessorizeChanger : Component
{
    public List<AccessoryCategory> categories = [];

    protected override void OnEnable() => SelectAllCategories();

    protected override void Awake()
    {
        foreach (var category in categories)
            foreach (var entry in category.objects)
                if (IsValid(entry) && entry!.objectName == "")
                    entry.objectName = entry.target!.Name;
    }

    AccessoryCategory? Named(string name) =>
        categories.Find(category => category.categoryName.Equals(name, StringComparison.OrdinalIgnoreCase));

    public void SelectAllCategories()
    {
        foreach (var category in categories)
            Apply(category, Decide(category));
    }

    public void TestApplySelections() => SelectAllCategories();

    public void SelectByCategoryAndIndex(string category, int index)
    {
        var found = Named(category);
        if (found is null)
            Log.Warning($"AccessorizeChanger: Category not found: {category}", this);
        else if (ValidIndex(found, index) >= 0)
            Apply(found, index);
    }

    public void SelectByCategoryAndObjectName(string category, string objectName)
    {
        var found = Named(category);
        if (found is null)
        {
            Log.Warning($"AccessorizeChanger: Category not found: {category}", this);
            return;
        }
        if (string.IsNullOrWhiteSpace(objectName))
        {
            Log.Warning($"AccessorizeChanger: Invalid objectName for category: {category}", this);
            return;
        }
        int index = found.objects.FindIndex(entry => IsValid(entry) && entry!.objectName == objectName);
        if (index < 0)
            Log.Warning(
                $"AccessorizeChanger: Object '{objectName}' not found in category '{category}'.",
                this
            );
        else
            Apply(found, index);
    }

    public void SelectRandomInCategory(string category)
    {
        var found = Named(category);
        if (found is null)
            Log.Warning($"AccessorizeChanger: Category not found: {category}", this);
        else if (HasAnyValidEntry(found))
            Apply(found, RandomIndex(found));
    }

    public bool HasAnyValidEntry(AccessoryCategory category) => category.objects.Exists(IsValid);

    static bool IsValid(AccessoryObjectEntry? entry) => entry is not null && entry.target.Alive();

    int Decide(AccessoryCategory category)
    {
        if (!HasAnyValidEntry(category))
            return -1;
        if (category.randomSelect)
            return RandomIndex(category);
        // What its template shows counts more than the stored number, if it is clear.
        int shown = category.objects.FindIndex(IsShown);
        return shown >= 0 && shown == category.objects.FindLastIndex(IsShown)
            ? shown
            : category.selectedIndex;
    }

    static bool IsShown(AccessoryObjectEntry? entry) => IsValid(entry) && entry!.target!.ActiveSelf;

    static int RandomIndex(AccessoryCategory category)
    {
        int left = World.Random.Range(0, category.objects.FindAll(IsValid).Count);
        return category.objects.FindIndex(entry => IsValid(entry) && left-- == 0);
    }

    static int ValidIndex(AccessoryCategory category, int index) =>
        index >= 0 && index < category.objects.Count && IsValid(category.objects[index])
            ? index
            : category.objects.FindIndex(IsValid);

    static void Apply(AccessoryCategory category, int index)
    {
        index = ValidIndex(category, index);
        category.selectedIndex = index;
        for (int i = 0; i < category.objects.Count; i++)
            if (IsValid(category.objects[i]) && category.objects[i]!.target!.ActiveSelf != (i == index))
                category.objects[i]!.target!.SetActive(i == index);
    }
}
