namespace Duskline.Game;

/// <summary>Enemies whose last death moves the level on.</summary>
public sealed class EnemyGroupCheck
{
    public List<EnemyController> _EnemyGroup = [];

    /// <summary>From the last death to what follows.</summary>
    public float DelayEventTime = 1;
    public bool GoNextPoint;
    public bool OutOfSlowMotion;
    public bool MissionDone;
    public SceneEvent AllGroupDead = new();
    public SceneEvent AllGroupDeadLate = new();
}
