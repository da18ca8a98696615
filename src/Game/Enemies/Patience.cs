namespace Duskline.Game;

/// <summary>
/// So long somebody threatens; then he means it. Only time in which the player can stop him counts, and who gets up
/// after a defeat has some of it.
/// </summary>
public sealed class Patience : Component
{
    const float LeastAfterDefeat = 15;

    public float Seconds = 40;
    public SceneEvent RunsOut = new();
    bool hasRunOut;

    protected override void Update()
    {
        if (Here.Game is { IsLevelFailed: true })
        {
            Seconds = Math.Max(Seconds, LeastAfterDefeat);
            hasRunOut = false;
        }
        if (EnemyController.DisableAllEnemyDamage || hasRunOut)
            return;
        Seconds -= Clock.Delta;
        if (Seconds > 0)
            return;
        hasRunOut = true;
        RunsOut.Raise();
    }
}
