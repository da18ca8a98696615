namespace Duskline.Game;

/// <summary>
/// On somebody whose deed loses the level. Nobody can stop him while the player looks into his backpack or lies on the
/// ground, so he stands still for as long as hits do nothing.
/// </summary>
public sealed class WaitsForPlayer : Component
{
    EnemyController? soldier;
    bool isWaiting;

    // As they were before.
    bool walked;
    float pace;

    protected override void Start() => soldier = Get<EnemyController>();

    protected override void Update()
    {
        if (isWaiting == EnemyController.DisableAllEnemyDamage || soldier.OrNull() is not { _isDead: false } me)
            return;
        isWaiting = !isWaiting;
        if (me._animator.OrNull() is { } figure)
        {
            if (isWaiting)
                pace = figure.Speed;
            figure.Speed = isWaiting ? 0 : pace;
        }
        if (me._agent.OrNull() is { } legs)
        {
            if (isWaiting)
                walked = legs.Enabled;
            legs.Enabled = !isWaiting && walked;
        }
    }
}
