namespace Duskline.Framework;

/// <summary>Where enemies of a scene appear, in turn.</summary>
public class KVR_SpawnLocation : Component
{
    public List<SceneObject> SpawnLocations = [];
}
