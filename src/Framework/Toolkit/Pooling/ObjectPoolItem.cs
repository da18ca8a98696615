namespace Duskline.Framework;

/// <summary>
/// One kind of object in the pool: which template, how many ahead of time, how many at most.
/// </summary>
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

    /// <summary>The name by which copies are asked for: the template's own, without its folder.</summary>
    public ReadOnlySpan<char> Name => NameIn(objectToPool?.Name ?? ItemName);

    /// <summary>An entry with a template of its own answers to the key as well.</summary>
    internal bool IsCalled(ReadOnlySpan<char> name) =>
        name.SequenceEqual(Name) || HasItemName() && name.SequenceEqual(NameIn(ItemName));

    internal static ReadOnlySpan<char> NameIn(string key) => key.AsSpan(key.LastIndexOf('/') + 1);

    public bool HasItemName() => !string.IsNullOrEmpty(ItemName);

    public bool HasObjectToPool() => objectToPool is not null;
}
