namespace quillmoor.bridge.runtime;

/// <summary>Keeps its object when another scene is loaded.</summary>
public sealed class KVR_DontDestroyOnLoad : Component
{
    protected override void Awake() => Object.SurviveLoads();
}
