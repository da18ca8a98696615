/*
 * Keeps one manager alive across scene loads and passes reads by name on to the economy config.
 * Start-up checks the parameter names, subscribes the config to remote values, and applies those
 * that have already arrived. The getters do not check whether start-up succeeded: they work as
 * soon as a config is found, with authored values until remote ones are applied. A missing config
 * or name is logged and yields zero, false or empty text.
 */
namespace Duskline.Framework;

/// <summary>Gives out tuning values by name.</summary>
public class KVR_EconomyManager : KVR_MonoInitializableBase
{
    static KVR_EconomyManager? _instance;

    [Authored]
    KVR_EconomyConfig? economyConfig;

    /// <summary>Made when the scene has none.</summary>
    public static KVR_EconomyManager Instance
    {
        get
        {
            // Tests for a live object and not just for null, so a destroyed manager is replaced by
            // one found in the scene or newly made.
            if (!_instance.Alive())
                _instance = World.Find<KVR_EconomyManager>()
                    ?? World.New("KVR_EconomyManager").Add<KVR_EconomyManager>();
            return _instance;
        }
    }

    /// <summary>
    /// Kept once found; while none is found, each read looks again.
    /// </summary>
    public KVR_EconomyConfig? EconomyConfig => economyConfig ??= KVR_EconomyConfig.Instance;

    public override string Id => "EconomyManager";
    public override IReadOnlyList<string> DependsOn => ["RemoteManager"];

    [OnReset]
    static void Forget() => _instance = null;

    protected override void OnAwake()
    {
        // The first manager to wake stays. A later one removes its whole object, not only this
        // component, and returns before it can take over the static reference.
        if (_instance.Alive() && _instance != this)
        {
            World.Destroy(Object);
            return;
        }
        _instance = this;
        Object.SurviveLoads();
    }

    protected override Task InitializeStart(CancellationToken cancellation)
    {
        Say("Starting Economy Manager initialization...");
        if (EconomyConfig is not { } config)
            return Fail("EconomyConfig not found");
        // Stops before the subscription, so with faulty names the completion event brings this
        // config no values.
        if (!config.ValidateParameters())
            return Fail("Economy parameter validation failed");
        Say("Registering economy parameters to remote config...");
        // Subscribing covers values still to come, and the check below covers those already there,
        // whose event has passed and would not reach a new subscriber. Both are needed, as either
        // may happen first.
        config.RegisterMarkedFieldsToRemoteConfig();
        Say($"Initialized with {config.GetAllParameters().Count} parameters");
        if (KVR_RemoteManager.Instance.OrNull() is { isRemoteConfigReady: true } remote)
        {
            Say("Remote config already ready, applying values immediately");
            config.OnEconomyRemoteConfigFetched(remote.remoteConfigValues);
        }
        Say("Economy Manager initialized successfully!");
        InitializeSuccess();
        return CompletedTask;
    }

    /// <summary>
    /// Reports through InitializeFailure and hands back a completed task, so the caller can return
    /// it directly and nothing is thrown.
    /// </summary>
    Task Fail(string problem)
    {
        DebugKVR.LogError($"{problem}!", KVR_EconomyConfig.Category);
        InitializeFailure(new InvalidOperationException(problem));
        return CompletedTask;
    }

    static void Say(string line) => DebugKVR.Log(line, KVR_EconomyConfig.Category);

    /// <summary>Gives the remote values also to parameters that were added during play.</summary>
    public void RefreshParameters()
    {
        // Safe to repeat, since it writes the current remote values over the earlier ones.
        if (KVR_RemoteManager.Instance.OrNull() is { isRemoteConfigReady: true } remote)
            EconomyConfig?.OnEconomyRemoteConfigFetched(remote.remoteConfigValues);
        else
            Say("Remote manager not ready, skipping remote value application");
    }

    /// <summary>
    /// The comparison turns the null of a missing config into false.
    /// </summary>
    public bool HasParameter(string name) => EconomyConfig?.HasParameter(name) == true;

    public List<string> GetAllParameterNames() => GetAllParameters().ConvertAll(p => p.parameterName);

    public List<KVR_EconomyParameter> GetAllParameters() => EconomyConfig?.GetAllParameters() ?? [];

    public KVR_EconomyCategory? GetCategory(string name) => EconomyConfig?.GetCategory(name);

    // A name that does not exist is told in the log and reads as nothing.

    public float GetFloat(string name) => Find(name)?.GetFloatValue() ?? 0;

    public int GetInt(string name) => Find(name)?.GetIntValue() ?? 0;

    public bool GetBool(string name) => Find(name)?.GetBoolValue() ?? false;

    public string GetString(string name) => Find(name)?.GetStringValue() ?? "";

    /// <summary>For float, int, bool and string.</summary>
    public T? Get<T>(string name)
    {
        // Held as object so that each branch boxes its own type: an int stays an int, and the type
        // test below can match it.
        object? value =
            typeof(T) == typeof(float) ? GetFloat(name)
            : typeof(T) == typeof(int) ? GetInt(name)
            : typeof(T) == typeof(bool) ? GetBool(name)
            : typeof(T) == typeof(string) ? GetString(name)
            : null;
        // A missing name still passes here, since its getter gives 0, false or empty text. Only an
        // unsupported T falls through to the error, and a nullable int is one.
        if (value is T found)
            return found;
        DebugKVR.LogError(
            $"Unsupported type: {typeof(T).Name}. Use float, int, bool, or string.",
            KVR_EconomyConfig.Category
        );
        return default;
    }

    KVR_EconomyParameter? Find(string name)
    {
        var parameter = EconomyConfig?.GetParameter(name);
        // A missing config is an error and is tested first, or it would be reported as an unknown
        // name, which is only a warning.
        if (EconomyConfig is null)
            DebugKVR.LogError("EconomyConfig not found! Cannot initialize.", KVR_EconomyConfig.Category);
        else if (parameter is null)
            DebugKVR.LogWarning($"Parameter not found: {name}", KVR_EconomyConfig.Category);
        return parameter;
    }
}
