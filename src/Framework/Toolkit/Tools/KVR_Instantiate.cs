namespace Duskline.Framework;

/// <summary>Makes new copies of templates at its points, when content asks.</summary>
public class KVR_Instantiate : Component
{
    public Template? SpawnThisObject;
    public Template[] SpawnRandomFromThisList = [];
    public SceneObject[] SpawnPoint = [];

    /// <summary>Copies take the point's turn as well.</summary>
    public bool rotation;
    public bool ParentSpawnPoint;

    [State]
    public List<SceneObject> SpawnedObject = [];

    /// <summary>One copy at every point.</summary>
    public void SpawnIt()
    {
        foreach (var point in SpawnPoint)
            Make(SpawnThisObject, point);
    }

    /// <summary>At every point a copy of any one from the list.</summary>
    public void SpawnRandomObject()
    {
        if (SpawnRandomFromThisList.Length > 0)
            foreach (var point in SpawnPoint)
                Make(SpawnRandomFromThisList[World.Random.Range(0, SpawnRandomFromThisList.Length)], point);
    }

    /// <summary>One copy at any one of the points.</summary>
    public void SpawnItInRandomPoint()
    {
        if (SpawnPoint.Length > 0)
            Make(SpawnThisObject, SpawnPoint[World.Random.Range(0, SpawnPoint.Length)])?.SetActive(true);
    }

    [LiveOrNull]
    SceneObject? Make(Template? template, SceneObject point)
    {
        if (template is null || !Object.Active)
            return null;
        var copy = template.Instantiate();
        copy.Position = point.Position;
        if (rotation)
            copy.Rotation = point.Rotation;
        if (ParentSpawnPoint)
            copy.SetParent(point);
        SpawnedObject.Add(copy);
        return copy;
    }

    public void RemoveThem()
    {
        foreach (var copy in SpawnedObject)
            World.Destroy(copy);
        SpawnedObject.Clear();
    }
}
