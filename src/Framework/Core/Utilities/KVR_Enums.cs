namespace quillmoor.bridge.runtime;

/// <summary>Lists to choose from that several packages share.</summary>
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
