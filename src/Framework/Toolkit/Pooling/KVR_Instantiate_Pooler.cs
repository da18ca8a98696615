namespace Duskline.Framework;

/// <summary>Takes copies from the pool and puts them at its points, when content asks.</summary>
public class KVR_Instantiate_Pooler : Component
{
    [AssetKey(typeof(Template))]
    public string SpawnAddressableName = "";
    public Template? SpawnThisObject;
    public string[] SpawnAddressableNameList = [];
    public Template[] SpawnRandomFromThisList = [];
    public SceneObject[] SpawnPoint = [];

    /// <summary>Copies take the point's turn as well.</summary>
    public bool rotation;
    public bool ParentSpawnPoint;
    public bool AddSpawnedObjectToList;

    [State]
    public List<SceneObject> SpawnedObject = [];

    string SingleName => SpawnThisObject?.Name ?? SpawnAddressableName;

    /// <summary>One copy at every point.</summary>
    public void SpawnIt()
    {
        foreach (var point in SpawnPoint)
            Take(SingleName, point);
    }

    /// <summary>At every point a copy of any one from the list.</summary>
    public void SpawnRandomObject()
    {
        var names = SpawnAddressableNameList;
        if (names.Length == 0)
            names = Array.ConvertAll(SpawnRandomFromThisList, template => template.Name);
        if (names.Length > 0)
            foreach (var point in SpawnPoint)
                Take(names[World.Random.Range(0, names.Length)], point);
    }

    /// <summary>One copy at any one of the points.</summary>
    public void SpawnItInRandomPoint()
    {
        if (SpawnPoint.Length > 0)
            Take(SingleName, SpawnPoint[World.Random.Range(0, SpawnPoint.Length)]);
    }

    /// <summary>One copy on a surface; with rotation on, it stands up from it.</summary>
    public void SpawnInPoint(Vector3 Point, Vector3 Normal) =>
        Take(SingleName, Point, Maths.FromTo(Vector3.UnitY, Normal), null);

    void Take(string name, SceneObject point) =>
        Take(name, point.Position, point.Rotation, ParentSpawnPoint ? point : null);

    void Take(string name, Vector3 place, Quaternion turn, SceneObject? parent)
    {
        if (!Object.Active)
            return;
        KVR_ObjectPooler
            .Instance.OrNull()
            ?.GetPooledObject(name, copy =>
            {
                if (AddSpawnedObjectToList)
                    SpawnedObject.Add(copy);
                copy.Position = place;
                if (rotation)
                    copy.Rotation = turn;
                if (parent.Alive())
                    copy.SetParent(parent);
                copy.SetActive(true);
            });
    }

    /// <summary>A copy that has gone back may be somebody else's by the time they are called in.</summary>
    protected override void LateUpdate()
    {
        if (SpawnedObject.Count > 0)
            SpawnedObject.RemoveAll(static copy => !copy.Alive() || !copy.Active);
    }

    /// <summary>Gives back the copies that are still out.</summary>
    public void RemoveThem()
    {
        foreach (var copy in SpawnedObject)
            if (copy.Alive())
                copy.SetActive(false);
        SpawnedObject.Clear();
    }
}
