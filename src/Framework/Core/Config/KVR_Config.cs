using System.Reflection;

namespace Duskline.Framework;

/// <summary>
/// Base of every package's settings asset: handed out by class, and able to take values from the remote
/// configuration into the fields marked with <see cref="RemoteParameterAttribute"/>.
/// </summary>
public abstract class KVR_Config : Asset
{
    static readonly List<KVR_Config> instances = [];
    [State] public string? categoryName;

    /// <summary>The one settings asset of this class; null while no such asset exists.</summary>
    public static T? Instance<T>(Action<T>? onCreated = null)
        where T : KVR_Config
    {
        foreach (var known in instances)
            if (known is T found)
                return found;
        var loaded = KVR_ConfigUtility.LoadConfig<T>();
        if (loaded is null)
            return null;
        instances.Add(loaded);
        onCreated.Raise(loaded);
        return loaded;
    }

    [OnReset]
    static void Forget() => instances.Clear();

    /// <summary>
    /// Called once by the remote manager when it wakes. Packages add their own parameters here.
    /// </summary>
    public virtual void RegisterMarkedFieldsToRemoteConfig() => AutoRegisterRemoteParameters();

    protected void AutoRegisterRemoteParameters()
    {
        if (GetRemoteFields().Count == 0 || !KVR_RemoteManager.Instance.Alive())
            return;
        // Removed first: however often a configuration registers, its values arrive once.
        KVR_RemoteManager.onRemoteConfigCompleteEvent -= OnRemoteConfigFetched;
        KVR_RemoteManager.onRemoteConfigCompleteEvent += OnRemoteConfigFetched;
    }

    /// <summary>
    /// Adds the marked fields to the remote parameters of this package, each once. Nothing without a list.
    /// </summary>
    protected void ListRemoteParameters(KVR_MyParameters? list)
    {
        if (list is null)
            return;
        foreach (var value in GetRemoteValues())
            if (!list.parameters.Exists(known => known.Name == value.Name))
                list.parameters.Add(
                    new()
                    {
                        Name = value.Name,
                        Value = value.CurrentValue,
                        Type = KVR_Utility.ConvertTypeToString(value.FieldInfo.FieldType.FullName),
                    }
                );
    }

    /// <summary>
    /// Takes the delivered values into the marked fields; one bad value leaves the others untouched.
    /// </summary>
    protected void OnRemoteConfigFetched(IReadOnlyDictionary<string, object?> remoteValues)
    {
        foreach (var field in GetRemoteFields())
        {
            if (!remoteValues.TryGetValue(field.Name, out var value))
                continue;
            if (field.FieldType.IsEnum && string.IsNullOrWhiteSpace(value?.ToString()))
                continue;
            try
            {
                field.SetValue(this, RemoteFields.ConvertTo(field.FieldType, value));
            }
            catch (Exception e)
            {
                Log.Error(
                    $"[{GetCategoryName()}] Failed to apply remote value for {field.Name}. "
                        + $"Value: {value}. Error: {e.Message}"
                );
            }
        }
    }

    public IReadOnlyList<FieldInfo> GetRemoteFields() => RemoteFields.Of(GetType());

    public RemoteParameterAttribute? GetRemoteAttribute(FieldInfo field) =>
        field.GetCustomAttribute<RemoteParameterAttribute>();

    public List<RemoteParameterAttribute> GetRemoteAttributes() =>
        [.. GetRemoteFields().Select(field => GetRemoteAttribute(field)!)];

    public List<RemoteValue> GetRemoteValues() =>
        [
            .. GetRemoteFields()
                .Select(field => new RemoteValue
                {
                    Name = field.Name,
                    CurrentValue = NumberText.Of(field.GetValue(this)),
                    FieldInfo = field,
                    RemoteParameterAttribute = GetRemoteAttribute(field),
                }),
        ];

    /// <summary>The name under which this package logs: its class name without "KVR_" and "Config".</summary>
    public string GetCategoryName()
    {
        var name = KVR_ConfigUtility.ShortName(GetType());
        return categoryName = name.EndsWith("Config", StringComparison.Ordinal)
            ? name[..^"Config".Length]
            : name;
    }
}
