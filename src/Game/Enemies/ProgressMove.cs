namespace Duskline.Game;

/// <summary>One flight of a boss: when it begins, where it leads, and what it sets going.</summary>
public sealed class ProgressMove
{
    /// <summary>Percent of his health in which he runs, both ends included.</summary>
    public Vector2 MinMax;
    public float RunSpeed = 6;

    /// <summary>The player follows to his next stop.</summary>
    public bool GoNextPointForPlayer;
    public float PlayerMoveDelay = 1;

    /// <summary>He is gone once he is there, and counts as killed.</summary>
    public bool KillSelfWhenReachedPoint;

    /// <summary>The stop that is cleared by his death from now on.</summary>
    public PlayerTrigger? AddMeDeadListOfPlayerTrigger;
    public SceneObject? MovePoint;
    [State] public bool Completed;
    public float MoveLateTime;
    public float ReachLateTime;
    public SceneEvent OnMoveStart = new();
    public SceneEvent OnMoveStartLateEvent = new();
    public SceneEvent OnReachedPoint = new();
    public SceneEvent OnReachedPointLate = new();
}
