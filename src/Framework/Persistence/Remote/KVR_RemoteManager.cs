using Duskline.Framework;

namespace quillmoor.remotemanager.runtime;

/// <summary>
/// Fetches remote values once per start and hands them to settings, components and assets. The start-up never
/// waits longer than its time-out; late values are handed out when they come.
/// </summary>
[Order(-100)]
public sealed partial class KVR_RemoteManager : KVR_MonoInitializableBase, IPrefabVariantCreator
{
    // The start of most lines; reports and searches rely on it.
    const string Who = "KVR_RemoteManagerConfig";

    static KVR_RemoteManagerConfig spareConfig = new();

    /// <summary>Ignore what was fetched: everything keeps its local value.</summary>
    public bool disableRemoteConfig;
    [State] public bool isRemoteConfigReady;
    public List<KVR_MyParameters> _RemoteParametersList = [];
    [State] public List<KVR_MyValues> remoteConfigs = [];
    [State] public List<IRemoteConfigProvider> providers = [];

    /// <summary>The values in force by name: of their declared type, or local text.</summary>
    [State] public Dictionary<string, object?> remoteConfigValues = new(StringComparer.Ordinal);
    public SceneEvent<IReadOnlyDictionary<string, object?>> onRemoteConfigComplete = new();

    // Keyed by the list object itself.
    readonly Dictionary<List<KVR_MyValues>, KVR_MyValues.MYProvider> ParameterList = [];
    readonly List<KVR_RemoteParameterBehaviour> registeredBehaviours = [];

    public static event Action<IReadOnlyDictionary<string, object?>>? onRemoteConfigCompleteEvent;

    public static KVR_RemoteManager? Instance { get; private set; }

    [OnReset]
    static void Forget()
    {
        Instance = null;
        onRemoteConfigCompleteEvent = null;
        spareConfig = new();
    }

    public KVR_RemoteManagerConfig Config => KVR_RemoteManagerConfig.Instance ?? spareConfig;

    public override string Id => "RemoteManager";
    public override IReadOnlyList<string> DependsOn => ["Analytics"];
    public override bool IsCritical => false;

    protected override void OnAwake()
    {
        if (this.IsSpare(Instance))
            return;
        Instance = this;
        Object.SurviveLoads();
        AutoRegisterParameterAssets();
        // Packages add their own parameters here, so the lists are gathered afterwards.
        foreach (var config in Assets.All<KVR_Config>("Config"))
            config.RegisterMarkedFieldsToRemoteConfig();
        foreach (var list in Assets.All<KVR_MyParameters>("Remote"))
            if (!_RemoteParametersList.Contains(list))
                _RemoteParametersList.Add(list);
        foreach (var list in _RemoteParametersList)
            ParameterList[list.parameters] = list.provider;
    }

    protected override async Task InitializeStart(CancellationToken token)
    {
        Config.DebugLog($"{Who} InitializeStart Starting Remote Config Initialization");
        try
        {
            int seconds = Config.remotevaluesFetchTimeOut;
            var fetch = InitializeRemoteConfigInternal(token);
            var limit = Task.Delay(TimeSpan.FromSeconds(seconds), Clock, token);
            if (await Task.WhenAny(fetch, limit) == fetch)
                await fetch;
            else
            {
                Config.DebugLogWarning(
                    $"{Who} InitializeStart Initialization timed out after {seconds} seconds. Proceeding with defaults."
                );
                _ = fetch.ContinueWith(static late => late.Exception, TaskContinuationOptions.OnlyOnFaulted);
            }
            // A cancelled run has its outcome already.
            if (IsInitializationStarted)
                InitializeSuccess();
        }
        catch (Exception e)
        {
            Config.DebugLogError($"{Who} InitializeStart Initialization failed: {e.Message}");
            if (IsInitializationStarted && !IsInitializationCompleted)
                InitializeFailure(e);
        }
    }

    async Task InitializeRemoteConfigInternal(CancellationToken token)
    {
        await InitializeProviders(ParameterList, token);
        await FetchAllRemoteConfigs(ParameterList, token);
    }
}
