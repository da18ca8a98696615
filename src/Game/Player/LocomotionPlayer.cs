namespace Duskline.Game;

/// <summary>
/// Walks a character to a target, and moves its legs as it goes. Without a follower the keys lead it.
/// </summary>
public sealed class LocomotionPlayer : Component
{
    const float KeySpeed = 6;
    const float KeyTurn = 180;

    public bool usePathAgentController = true;
    public PathFollower? pathAgent;
    public SceneObject? target;
    public float pathAgentSpeedMultiplier = 1;

    /// <summary>Who is slower has no direction.</summary>
    public float minVelocityForDirection = 0.05f;

    /// <summary>The target must move so far until a new path is worth it.</summary>
    public float repathDistanceThreshold = 0.25f;
    public bool disableRootMotionWhenPathAgent = true;
    [State] public Animator? animator;
    [State] public float speed;
    [State] public float direction;
    LocomotionDriver? locomotion;
    Vector3? lastTargetPosition;

    protected override void OnEnable()
    {
        if (!animator.Alive())
            animator = Get<Animator>();
        if (!pathAgent.Alive())
            pathAgent = Get<PathFollower>();
        if (animator.Alive())
            locomotion ??= new(animator);
        KeepFeetToPath();
    }

    void KeepFeetToPath()
    {
        if (animator.Alive() && usePathAgentController && disableRootMotionWhenPathAgent)
            animator.RootMotion = false;
    }

    protected override void Update()
    {
        if (!animator.Alive() || locomotion is null)
            return;
        if (!usePathAgentController)
            FollowKeys();
        else if (pathAgent.Alive())
            FollowPath(pathAgent);
        locomotion.Do(speed, direction, Clock.Delta);
    }

    void FollowPath(PathFollower agent)
    {
        KeepFeetToPath();
        agent.CanMove = true;
        agent.IsStopped = !target.Alive();
        if (target.Alive())
        {
            if (
                lastTargetPosition is not { } last
                || Vector3.Distance(last, target.Position) > repathDistanceThreshold
            )
            {
                agent.Destination = target.Position;
                agent.SearchPath();
                lastTargetPosition = target.Position;
            }
            agent.IsStopped = agent.ReachedDestination;
        }
        var velocity = agent.Velocity;
        bool walks = !agent.IsStopped && velocity.Length() > minVelocityForDirection;
        speed = walks ? velocity.Length() * pathAgentSpeedMultiplier : 0;
        direction = walks ? LocomotionDriver.Direction(Object, velocity) : 0;
    }

    void FollowKeys()
    {
        if (Camera.Main.OrNull() is not { } eye)
            return;
        var stick = new Vector3(
            Held(Key.D, Key.Right) - Held(Key.A, Key.Left),
            0,
            Held(Key.W, Key.Up) - Held(Key.S, Key.Down)
        );
        var way = Vector3.Transform(stick, Maths.FromEuler(0, eye.Object.Euler.Y, 0));
        speed = Math.Min(stick.Length(), 1) * KeySpeed;
        direction = stick == default ? 0 : LocomotionDriver.Direction(Object, way) / 180 * KeyTurn;
    }

    static float Held(Key letter, Key arrow) => Keys.Held(letter) || Keys.Held(arrow) ? 1 : 0;
}
