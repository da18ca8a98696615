namespace Duskline.Game;

/// <summary>So long somebody threatens; then he means it. Only time in which the player can stop him counts.</summary>
public sealed class Patience : Component
{
    public float Seconds = 40;
    public SceneEvent RunsOut = new();

    protected override void Update()
    {
        if (EnemyController.DisableAllEnemyDamage)
            return;
        Seconds -= Clock.Delta;
        if (Seconds > 0)
            return;
        Enabled = false;
        RunsOut.Raise();
    }
}
