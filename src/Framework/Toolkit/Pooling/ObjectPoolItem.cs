namespace Duskline.Framework;

/// <summary>One kind of object in the pool: which template, how many ahead of time, how many at most.</summary>
public class ObjectPoolItem
{
    public Template? objectToPool;

    /// <summary>The template's key, when it is to be loaded rather than held.</summary>
    [AssetKey(typeof(Template))]
    public string ItemName = "";

    /// <summary>Copies made ahead of time.</summary>
    public int amountToPool = 1;

    /// <summary>Make another copy when all are in use.</summary>
    public bool PoolExpand = true;

    /// <summary>The most that expanding may reach; 0 is no limit.</summary>
    public int maxPoolAmount;

    /// <summary>Keep the copies under the pool's own holder instead of under the pool.</summary>
    public bool ParentObject;

    /// <summary>The name by which copies are asked for.</summary>
    public string Name => objectToPool?.Name ?? ItemName;

    public bool HasItemName() => !string.IsNullOrEmpty(ItemName);

    public bool HasObjectToPool() => objectToPool is not null;
}
