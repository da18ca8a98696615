namespace quillmoor.bridge.runtime;

public class KVR_Enums
{
    /// <summary>What a remote parameter's text stands for.</summary>
    public enum Types
    {
        String,
        Int,
        Float,
        Bool,
    }
}
