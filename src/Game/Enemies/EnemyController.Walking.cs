namespace Duskline.Game;

/// <summary>How fast he goes, and how his legs show it.</summary>
public sealed partial class EnemyController
{
    const float SlowAnimation = 0.25f;
    const float SlowDrag = 20;

    /// <summary>Stands, whatever pushes him: a bullet in slow flight is about to reach him.</summary>
    public bool StopCharacterMove;

    /// <summary>This near his goal he walks no faster than <see cref="SlowDownSpeed"/>.</summary>
    public float SlowDownDistance = 1.5f;
    public float SlowDownSpeed = 1;
    public float moveBlendAccelTime = 0.08f;
    public float moveBlendDecelTime = 0.25f;
    public float moveZeroThreshold = 0.05f;

    /// <summary>
    /// How fast he wants to go; 0 = as his template says. Behaviours set this, never the path follower's
    /// speed: slow moments and arrivals change that one every frame.
    /// </summary>
    [State] public float DesiredSpeed;
    float AgentSpeedCache;
    float moveBlendCurrent;
    float moveBlendVelocity;
    float shownMove = -1;
    bool isSlowMotionActive;

    void SlowMotionStart()
    {
        if (isSlowMotionActive)
            return;
        Log.Info("SlowMotionStart");
        isSlowMotionActive = true;
        UpdateAgentSpeedByDistance();
        if (_animator.Alive())
            _animator.Speed = SlowAnimation;
        Ragdoll.OrNull()?.SetDrag(SlowDrag, SlowDrag);
    }

    void SlowMotionFinish()
    {
        if (!isSlowMotionActive)
            return;
        Log.Info("SlowMotionFinish");
        isSlowMotionActive = false;
        UpdateAgentSpeedByDistance();
        if (_animator.Alive())
            _animator.Speed = 1;
        Ragdoll.OrNull()?.SetDrag(0, 0.05f);
    }

    void UpdateAgentSpeedByDistance()
    {
        if (!_agent.Alive() || !_agent.Enabled)
            return;
        if (AgentSpeedCache <= 0)
            AgentSpeedCache = _agent.MaxSpeed;
        float speed = DesiredSpeed > 0 ? DesiredSpeed : AgentSpeedCache;
        if (_agent.HasPath && !_agent.ReachedDestination && _agent.RemainingDistance <= SlowDownDistance)
            speed = Math.Min(speed, SlowDownSpeed);
        if (isSlowMotionActive)
            speed *= Here.Game?.SlowMotionMultiplier ?? 1;
        _agent.MaxSpeed = speed;
    }

    void UpdateWalkBlend()
    {
        bool arrived = !_agent.Alive() || _agent.ReachedDestination || _agent.ReachedEndOfPath;
        float speed = arrived ? 0 : _agent!.Velocity.Length();
        if (StopCharacterMove || (arrived ? moveBlendCurrent : speed) <= moveZeroThreshold)
            moveBlendCurrent = moveBlendVelocity = 0;
        else
            moveBlendCurrent = Maths.SmoothDamp(
                moveBlendCurrent,
                speed,
                ref moveBlendVelocity,
                speed < moveBlendCurrent ? moveBlendDecelTime : moveBlendAccelTime,
                Clock.Delta
            );
        if (moveBlendCurrent == shownMove)
            return;
        shownMove = moveBlendCurrent;
        _animator.OrNull()?.Set("Move", moveBlendCurrent);
    }

    /// <summary>Calls back when he has come to the place he fights from.</summary>
    public void OnDestinationReached(Action callback) =>
        _goPointAndShot.OrNull()?.OnDestinationReached(callback);
}
