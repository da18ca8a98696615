using Duskline.Engine;

/// <summary>Questions to references of assets.</summary>
public static class KVR_AssetReferenceExtensions
{
    /// <summary>Whether the reference names an asset at all.</summary>
    public static bool IsAssigned<T>(this AssetRef<T> reference)
        where T : Asset => reference.IsSet;
}
