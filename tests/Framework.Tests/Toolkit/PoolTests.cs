using Duskline.Framework;

namespace Duskline.Tests.Toolkit;

public class PoolTests
{
    static KVR_ObjectPooler Pool(ObjectPoolItem item, bool load = false)
    {
        var home = World.New("Pool");
        home.SetActive(false);
        var pool = home.Add<KVR_ObjectPooler>();
        pool.AddressableLoad = load;
        pool.itemsToPool.Add(item);
        home.SetActive(true);
        return pool;
    }

    [Fact]
    public void Copies_are_lent_at_once_up_to_the_limit_and_come_back_when_switched_off()
    {
        using var shelf = new Shelf();
        var pool = Pool(new() { objectToPool = Assets.Load<Template>("effects/spark"), maxPoolAmount = 2 });
        var refused = 0;
        SceneObject? Lend()
        {
            SceneObject? lent = null;
            pool.GetPooledObject(
                "spark",
                copy =>
                {
                    Assert.False(copy.Active);
                    copy.SetActive(true);
                    lent = copy;
                },
                () => refused++
            );
            return lent;
        }
        var (first, second) = (Lend()!, Lend());
        Assert.Null(Lend());
        Assert.True(shelf.Game.Log.Has("Max pool limit reached for spark"));

        first.SetActive(false);
        Assert.Same(first, Lend());
        World.Destroy(second);
        Assert.NotSame(second, Lend());
        Assert.Equal(1, refused);
        pool.GetPooledObject("no such thing", _ => Assert.Fail("lent nothing"), () => refused++);
        Assert.Equal(2, refused);
    }

    [Fact]
    public void A_loaded_template_is_copied_at_once_an_unknown_one_is_refused()
    {
        using var shelf = new Shelf();
        shelf.Game.Log.Expect("Addressable load failed for effects/none");
        var pool = Pool(new() { ItemName = "effects/spark", amountToPool = 120 }, load: true);
        pool.AddItemToPooler(new() { ItemName = "effects/none" });
        Assert.Null(pool.GetPooledObject("effects/spark"));
        shelf.Game.Frames(2);
        Assert.NotNull(pool.GetPooledObject("spark"));

        var refused = false;
        pool.GetPooledObject("effects/none", null, () => refused = true);
        shelf.Game.Frames(2);
        Assert.True(refused);
    }

    [Fact]
    public void Filling_the_pool_is_spread_over_frames()
    {
        using var shelf = new Shelf();
        var pool = Pool(new() { objectToPool = Assets.Load<Template>("effects/spark"), amountToPool = 120 });
        pool.PoolNow();
        var counts = new List<int> { pool.pooledObjects.Count };
        while (!pool.PoolingCompleted)
        {
            shelf.Game.Frames(1);
            counts.Add(pool.pooledObjects.Count);
        }
        Assert.Equal([50, 100, 120], counts);
    }

    [Fact]
    public void Calling_copies_back_leaves_those_alone_that_others_use_by_now()
    {
        using var shelf = new Shelf();
        var pool = Pool(new() { objectToPool = Assets.Load<Template>("effects/spark") });
        var home = World.New("Sparks");
        var maker = home.Add<KVR_Instantiate_Pooler>();
        (maker.SpawnAddressableName, maker.SpawnPoint, maker.AddSpawnedObjectToList) = (
            "spark",
            [home, home],
            true
        );
        maker.SpawnIt();
        var (ours, theirs) = (maker.SpawnedObject[0], maker.SpawnedObject[1]);
        theirs.SetActive(false);
        shelf.Game.Frames(1);
        pool.GetPooledObject("spark", copy => copy.SetActive(true));
        maker.RemoveThem();
        Assert.Equal((false, true), (ours.Active, theirs.Active));
    }

    [Fact]
    public void An_effect_shows_where_it_belongs()
    {
        using var shelf = new Shelf();
        Pool(new() { objectToPool = Assets.Load<Template>("effects/spark") });
        var gun = World.New("Gun");
        gun.Position = new(0, 1, 0);
        SceneObject? shown = null;
        KVR_VFXSpawner.Spawn(new KVR_VFXInfo("spark", new(0, 0, 1)), gun, effect => shown = effect);
        Assert.Equal((true, gun, new Vector3(0, 1, 1)), (shown!.Active, shown.Parent, shown.Position));
    }
}
