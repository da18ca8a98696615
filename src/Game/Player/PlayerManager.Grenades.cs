namespace Duskline.Game;

/// <summary>Grenades fly to where most enemies stand together.</summary>
public sealed partial class PlayerManager
{
    const float SearchRadius = 15;
    const float SearchAngle = 45;
    const float Together = 3;
    const float StraightAhead = 10;
    const float DefaultBlast = 3;

    [State] public bool _isThrowingGrenade;
    [State] public SpawnableItem? _currentGrenadeItem;
    readonly Collider?[] nearby = new Collider?[256];
    readonly List<EnemyController> crowd = [];

    /// <summary>False if he cannot throw now; then none is used up.</summary>
    public bool TryThrowGrenade(SpawnableItem item)
    {
        if (_health.OrNull() is not { isDead: false } || Reloading || _isThrowingGrenade || !playerGo.Alive())
            return false;
        _currentGrenadeItem = item;
        _isThrowingGrenade = true;
        _animator.OrNull()?.SetTrigger("Grenade");
        PerformGrenadeThrow(CalculateGrenadeTarget());
        return true;
    }

    public Vector3 CalculateGrenadeTarget()
    {
        var soldier = playerGo!;
        crowd.Clear();
        int found = Physics.OverlapSphere(soldier.Position, SearchRadius, EnemyColliderLayer, nearby);
        for (int i = 0; i < found; i++)
            if (
                nearby[i].OrNull() is { } part
                && part.Object.GetInParents<EnemyController>().OrNull() is { Friendly: false } enemy
                && enemy._health.OrNull() is { isDead: false }
                && Maths.Angle(FindDirection(soldier.Position, part.Object.Position), soldier.Forward)
                    < SearchAngle
            )
                crowd.Add(enemy);
        var target = soldier.Position + soldier.Forward * StraightAhead;
        int most = 0;
        foreach (var enemy in crowd)
        {
            int near = 0;
            foreach (var other in crowd)
                if (Vector3.Distance(other.Object.Position, enemy.Object.Position) < Together)
                    near++;
            if (near > most)
                (most, target) = (near, enemy.Object.Position);
        }
        return target;
    }

    public void PerformGrenadeThrow(Vector3 target)
    {
        if (_currentGrenadeItem is not { } item)
        {
            _isThrowingGrenade = false;
            return;
        }
        Assets.InstantiateAsync(item.prefab).Completed += done =>
        {
            if (!this.Alive())
                return;
            _isThrowingGrenade = false;
            if (done.Result.OrNull() is { } thing)
                Throw(thing, item, target);
            else
            {
                Log.Error($"A grenade cannot be made: {item.Name}\n{done.Error}", this);
                KVR_InventoryInstance
                    .Instance.OrNull()
                    ?.DefaultInventory.OrNull()
                    ?.AddItem(item.Name, notify: false);
            }
        };
    }

    void Throw(SceneObject thing, SpawnableItem item, Vector3 target)
    {
        if (thing.Children is [var model, ..])
            model.LocalScale = Vector3.One;
        thing.Position = Rig.OrNull()?.rightHand.OrNull()?.Position ?? Object.Position + Vector3.UnitY;
        var grenade = thing.GetOrAdd<Grenade>();
        grenade.layerMask = EnemyColliderLayer;
        grenade.explosionRadius = item.Stats.TryGetValue("Radius", out var radius)
            ? radius.StartingValue
            : DefaultBlast;
        float distance = Vector3.Distance(thing.Position, target);
        grenade.Launch(target, Math.Clamp(distance / 10, 0.5f, 1.5f), Math.Clamp(distance * 0.25f, 2, 5));
    }
}
