namespace Duskline.Framework;

/// <summary>One line of the start-up profile: which class, after whom, how important, for how long.</summary>
public sealed class KVR_StepEntry
{
    [Authored] string? _id = "";
    [Authored] string? _scriptTypeName;
    [Authored] List<string>? _dependsOn = [];
    [Authored] bool _isCritical;
    [Authored] int _timeoutSeconds;
    [Authored] bool _runInEditor = true;
    [Authored] KVR_ParameterBag? _parameters = new();
    [Authored] bool _shouldCreateInstance;

    public string Id
    {
        get => _id ?? "";
        set => _id = value;
    }
    public string? ScriptTypeName
    {
        get => _scriptTypeName;
        set => _scriptTypeName = value;
    }
    public List<string> DependsOn
    {
        get => _dependsOn ??= [];
        set => _dependsOn = value;
    }
    public bool IsCritical
    {
        get => _isCritical;
        set => _isCritical = value;
    }
    public int TimeoutSeconds
    {
        get => _timeoutSeconds;
        set => _timeoutSeconds = Math.Max(0, value);
    }
    public bool RunInEditor
    {
        get => _runInEditor;
        set => _runInEditor = value;
    }
    public KVR_ParameterBag Parameters
    {
        get => _parameters ??= new();
        set => _parameters = value;
    }
    public bool ShouldCreateInstance
    {
        get => _shouldCreateInstance;
        set => _shouldCreateInstance = value;
    }

    static readonly Lazy<Dictionary<string, Type>> steps = new(FindSteps);

    /// <summary>
    /// By the class's name, with or without its namespace; null when there is no such step.
    /// </summary>
    public Type? GetStepType() =>
        string.IsNullOrEmpty(_scriptTypeName) ? null : steps.Value.GetValueOrDefault(_scriptTypeName);

    static Dictionary<string, Type> FindSteps()
    {
        var found = new Dictionary<string, Type>(StringComparer.Ordinal);
        foreach (var assembly in Types.Assemblies)
        foreach (var type in assembly.GetTypes())
            if (!type.IsAbstract && typeof(KVR_IInitializable).IsAssignableFrom(type))
                found[type.Name] = found[type.FullName!] = type;
        return found;
    }

    /// <summary>The step to run; null when the scene has none and none has to be made.</summary>
    public KVR_IInitializable? CreateInstance()
    {
        var type = GetStepType();
        if (type is null)
            return ShouldCreateInstance
                ? throw new InvalidOperationException($"Step '{Id}' has invalid or missing script reference")
                : null;
        try
        {
            return typeof(Component).IsAssignableFrom(type)
                ? FromScene(type)
                : (KVR_IInitializable)Activator.CreateInstance(type)!;
        }
        catch (Exception e)
        {
            return ShouldCreateInstance
                ? throw new InvalidOperationException($"Failed to create instance for step '{Id}'", e)
                : null;
        }
    }

    KVR_IInitializable? FromScene(Type type)
    {
        var all = new List<Component>();
        World.FindAll(all);
        var steps = new List<KVR_IInitializable>();
        foreach (var component in all)
            if (type.IsInstanceOfType(component))
                steps.Add(Fresh(component));
        if (steps.Count > 1)
            return new KVR_CompositeInitializable(Id == "" ? type.Name : Id, steps);
        if (steps.Count == 1)
            return steps[0];
        if (!ShouldCreateInstance)
            return null;

        var home = World.New("InitStep_" + (Id == "" ? type.Name : Id));
        var made = home.Add(type);
        home.SurviveLoads();
        Log.Info(
            $"Made '{home.Name}' with {type.Name}: the scene had none and ShouldCreateInstance is true",
            home
        );
        return Fresh(made);
    }

    static KVR_IInitializable Fresh(Component component)
    {
        (component as KVR_MonoInitializableBase).OrNull()?.PrepareForInitializationRun();
        return (KVR_IInitializable)component;
    }
}
