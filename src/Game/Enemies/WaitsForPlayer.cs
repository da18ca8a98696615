namespace Duskline.Game;

/// <summary>
/// On somebody whose deed loses the level. Nobody can stop him while the player looks into his backpack or lies on the
/// ground, so he stands still for as long as hits do nothing.
/// </summary>
public sealed class WaitsForPlayer : Component
{
    EnemyController? soldier;
    bool isWaiting;
    bool walked;
    float pace;

    protected override void Start() => soldier = Get<EnemyController>();

    protected override void Update()
    {
        if (isWaiting == EnemyController.DisableAllEnemyDamage || soldier.OrNull() is not { _isDead: false } me)
            return;
        isWaiting = !isWaiting;
        if (me._animator.Alive())
            (pace, me._animator.Speed) = (me._animator.Speed, isWaiting ? 0 : pace);
        if (me._agent.Alive())
            (walked, me._agent.Enabled) = (me._agent.Enabled, !isWaiting && walked);
    }
}
