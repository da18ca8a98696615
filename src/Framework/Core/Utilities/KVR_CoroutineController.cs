namespace quillmoor.bridge.runtime;

/// <summary>
/// Runs routines for those who cannot do so themselves. They outlive the object that started them.
/// </summary>
public sealed class KVR_CoroutineController : Component
{
    static KVR_CoroutineController? _instance;

    [OnReset]
    static void Forget() => _instance = null;

    public static KVR_CoroutineController Instance
    {
        get
        {
            if (!_instance.Alive())
            {
                var home = World.New("[KVR_CoroutineController]");
                _instance = home.Add<KVR_CoroutineController>();
                home.SurviveLoads();
            }
            return _instance;
        }
    }

    public Routine StartCoroutine(IEnumerator<Wait> routine) => Run(routine);

    public void StopCoroutine(Routine handle) => handle.Stop();

    public static Routine StartCoroutine_Static(IEnumerator<Wait> routine) =>
        Instance.StartCoroutine(routine);

    public static void StopCoroutine_Static(Routine handle) => handle.Stop();

    protected override void OnDestroy()
    {
        if (_instance == this)
            _instance = null;
    }
}
