namespace Duskline.Game;

/// <summary>Whom he shoots at.</summary>
public sealed partial class EnemyController
{
    /// <summary>Chooses anew before each shot.</summary>
    public bool findAutoTarget = true;

    /// <summary>Percent of an enemy's choices in which nobody but the player counts.</summary>
    public float PlayerTargetChance = 25;

    /// <summary>A soldier or a hostage; none = an enemy shoots at the player.</summary>
    public SceneObject? manualShootTarget;
    public float maxTargetingDistance = 50;
    [State] public bool targetFound;
    [State] public EnemyController? manualTargetEnemyController;
    [State] public bool manualTargetEnemyControllerFound;
    [State] public HostageController? manualTargetHostageController;
    [State] public bool manualTargetHostageControllerFound;

    /// <summary>The head he aims at.</summary>
    [State] public SceneObject? shootTransform;

    /// <summary>Looks for the nearest opponent.</summary>
    public void FindAutoTarget()
    {
        var player = Friendly ? null : PlayerHere;
        var seen =
            Friendly ? _enemyLevelManager.OrNull()?._allEnemyList
            : PlayerTargetChance < World.Random.Range(0, 100) || !player.Alive()
                ? _enemyLevelManager.OrNull()?._allFriendlyList
            : null;
        var nearest = Nearest(seen, out float distance);
        bool isPlayer = player.Alive() && DistanceTo(player.playerGo.OrNull() ?? player.Object) < distance;
        if (isPlayer)
            nearest = null;
        if (nearest.Alive() && distance > maxTargetingDistance)
            return;
        targetFound = isPlayer || nearest.Alive();
        bool known = nearest.Alive() && manualShootTarget == nearest.Object;
        manualTargetEnemyController = nearest;
        manualTargetEnemyControllerFound = nearest.Alive();
        if (!known)
            SetNewTarget(nearest.OrNull()?.Object);
    }

    EnemyController? Nearest(List<EnemyController>? soldiers, out float distance)
    {
        EnemyController? nearest = null;
        distance = float.PositiveInfinity;
        if (soldiers is null)
            return null;
        foreach (var soldier in soldiers)
            if (
                soldier.Alive()
                && !soldier._isDead
                && soldier != this
                && soldier.Object.Active
                && DistanceTo(soldier.Object) is var away
                && away < distance
            )
                (nearest, distance) = (soldier, away);
        return nearest;
    }

    float DistanceTo(SceneObject other) => Vector3.Distance(Object.Position, other.Position);

    /// <summary>Takes a new target, unless it is out of reach.</summary>
    public void SetNewTarget(SceneObject? target)
    {
        if (target.Alive() && DistanceTo(target) > maxTargetingDistance)
            return;
        var before = shootTransform;
        AssignManualTarget(target);
        FindShootingPosition();
        if (shootTransform != before)
            IkAssigner();
    }

    /// <summary>Fixes his target; none = an enemy turns to the player.</summary>
    public void AssignManualTarget(SceneObject? target)
    {
        manualShootTarget = target;
        ResolveManualTarget();
        if (!_rotateTarget.Alive())
            _rotateTarget = Get<KVR_RotateTarget>();
        var facing =
            manualTargetEnemyControllerFound || manualTargetHostageControllerFound
                ? manualShootTarget
                : PlayerHead;
        if (facing.Alive())
            _rotateTarget.OrNull()?.SetTarget(facing);
    }

    void ResolveManualTarget()
    {
        manualTargetEnemyController = manualShootTarget.OrNull()?.Get<EnemyController>();
        manualTargetEnemyControllerFound = manualTargetEnemyController.Alive();
        manualTargetHostageController = manualShootTarget.OrNull()?.Get<HostageController>();
        manualTargetHostageControllerFound = manualTargetHostageController.Alive();
    }

    public void FindShootingPosition()
    {
        var head =
            manualTargetEnemyControllerFound ? manualTargetEnemyController.OrNull()?._headBone
            : manualTargetHostageControllerFound ? manualTargetHostageController.OrNull()?.headBone
            : Friendly ? null
            : PlayerHead;
        if (head.Alive())
            shootTransform = head;
    }

    /// <summary>Points eyes and gun at the target.</summary>
    public void IkAssigner()
    {
        if (!shootTransform.Alive() || !lookAtIk.Alive() || !aimController.Alive())
            return;
        lookAtIk!.Target = shootTransform;
        aimController!.Target = shootTransform;
    }

    /// <summary>An enemy turns to the player.</summary>
    public void TargetSwitch()
    {
        if (Friendly)
            return;
        _rotateTarget.OrNull()?.SetTarget(PlayerHead ?? _player.OrNull()?._mainCamera.OrNull()?.Object);
        IkAssigner();
        _goPointAndShot.OrNull()?.LookAtTarget();
    }
}
