namespace Duskline.Framework;

/// <summary>A pooled effect and where it sits on what it belongs to.</summary>
public class KVR_VFXInfo
{
    [Main, AssetKey(typeof(Template))]
    public string vfxName = "";
    public Vector3 positionOffset;

    /// <summary>Degrees.</summary>
    public Vector3 rotationOffset;
    public Vector3 scale = Vector3.One;

    public KVR_VFXInfo() { }

    public KVR_VFXInfo(string vfxName, Vector3 positionOffset = default) =>
        (this.vfxName, this.positionOffset) = (vfxName, positionOffset);

    public KVR_VFXInfo(string vfxName, Vector3 positionOffset, Vector3 rotationOffset, Vector3 scale)
        : this(vfxName, positionOffset) => (this.rotationOffset, this.scale) = (rotationOffset, scale);
}

/// <summary>Shows pooled effects.</summary>
public static class KVR_VFXSpawner
{
    public static void Spawn(KVR_VFXInfo info, Action<SceneObject>? onSpawned = null) =>
        Spawn(info, null, onSpawned);

    public static void Spawn(KVR_VFXInfo info, SceneObject? parent, Action<SceneObject>? onSpawned = null) =>
        Spawn(info.vfxName, info.positionOffset, info.rotationOffset, info.scale, parent, onSpawned);

    /// <summary>Shows the effect below the parent; the callback sees it running.</summary>
    public static void Spawn(
        string vfxName,
        Vector3 positionOffset,
        Vector3 rotationOffset,
        Vector3 scale,
        SceneObject? parent,
        Action<SceneObject>? onSpawned = null
    )
    {
        if (string.IsNullOrEmpty(vfxName))
        {
            DebugKVR.LogWarning("VFX name is null or empty. Cannot spawn VFX.", "KVR_VfxSpawner");
            return;
        }
        var hasParent = parent.Alive();
        KVR_ObjectPooler
            .Instance.OrNull()
            ?.GetPooledObject(vfxName, effect =>
            {
                if (parent.Alive())
                    effect.SetParent(parent);
                else if (hasParent)
                    return; // Gone while the effect was loading.
                effect.LocalPosition = positionOffset;
                effect.LocalEuler = rotationOffset;
                effect.LocalScale = scale;
                effect.SetActive(true);
                onSpawned.Raise(effect);
            });
    }
}
