using Duskline.Framework;

namespace quillmoor.chestsytem.runtime;

/// <summary>Under which name the chests write into the log.</summary>
public sealed class KVR_ChestSystemConfig : KVR_Config
{
    [State]
    public bool registeredToLogger;

    public static KVR_ChestSystemConfig? Instance => Instance<KVR_ChestSystemConfig>();

    public void DebugLog(string message) => DebugKVR.Log(message, Registered());

    public void DebugLogWarning(string message) => DebugKVR.LogWarning(message, Registered());

    public void DebugLogError(string message) => DebugKVR.LogError(message, Registered());

    public void DebugLogException(Exception error) => DebugKVR.LogException(error, Registered());

    string Registered()
    {
        if (!registeredToLogger)
            DebugKVR.config.AddCategory(GetCategoryName());
        registeredToLogger = true;
        return GetCategoryName();
    }
}
