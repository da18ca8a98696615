namespace Duskline.Game;

/// <summary>An item that can lie in the world or in a hand.</summary>
public class SpawnableItem : KVR_StatItem
{
    /// <summary>The thing itself, such as a gun.</summary>
    public AssetRef<Template> prefab;

    /// <summary>Pooled object that shows it as loot.</summary>
    public string prefabName = "";

    /// <summary>Heard when it is eaten, drunk or applied.</summary>
    public KVR_AudioPlay? sfx;
}
