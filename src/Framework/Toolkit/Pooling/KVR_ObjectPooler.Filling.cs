namespace Duskline.Framework;

public partial class KVR_ObjectPooler
{
    /// <summary>Makes the planned copies of every kind, some each frame.</summary>
    public void PoolNow() => Run(PoolEnum(0));

    IEnumerator<Wait> PoolEnum(float waitTime)
    {
        PoolingCompleted = false;
        if (waitTime > 0)
            yield return Wait.Seconds(waitTime);
        var made = 0;
        foreach (var item in itemsToPool.ToArray())
            for (var i = 0; i < item.amountToPool; i++)
            {
                if (made == perFrame)
                {
                    made = 0;
                    yield return Wait.Frame;
                }
                InstantiateToPool(item);
                made++;
            }
        PoolingCompleted = true;
    }

    /// <summary>Adds a kind that the pool does not know yet.</summary>
    public void AddItemToPooler(ObjectPoolItem item)
    {
        foreach (var known in itemsToPool)
            if (
                item.HasObjectToPool() && known.objectToPool == item.objectToPool
                || item.HasItemName() && known.ItemName == item.ItemName
            )
                return;
        itemsToPool.Add(item);
    }

    /// <summary>Shows a copy in the middle of the world, to try it out.</summary>
    public void SpawnExample(string name) =>
        GetPooledObject(
            name,
            copy =>
            {
                copy.Position = Vector3.Zero;
                copy.SetActive(true);
            }
        );

    /// <summary>Takes a copy out of the pool for good. Other objects are left alone.</summary>
    public void DestroyObject(SceneObject copy)
    {
        if (pooledObjects.Remove(copy))
            World.Destroy(copy);
    }

    public void DestroyAllPooledObjects()
    {
        foreach (var copy in pooledObjects)
            World.Destroy(copy);
        pooledObjects.Clear();
    }

    public void DisableEnableAllPooledObjects(bool value)
    {
        ForgetDestroyed();
        foreach (var copy in pooledObjects.ToArray())
            copy.SetActive(value);
    }

    /// <summary>Calls every copy back, wherever it is in use.</summary>
    public void GetParentObjectChildOnMe()
    {
        ForgetDestroyed();
        foreach (var copy in pooledObjects.ToArray())
        {
            copy.SetParent(Object, false);
            copy.SetActive(false);
        }
    }

    void ForgetDestroyed() => pooledObjects.RemoveAll(static copy => !copy.Alive());
}
