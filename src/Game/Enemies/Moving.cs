namespace Duskline.Game;

/// <summary>Lets the legs of people who don't fight show how fast they walk.</summary>
public sealed class Moving : Component
{
    Animator? _animator;
    PathFollower? _agent;
    float shown = -1;

    protected override void Start()
    {
        _animator = Object.GetInChildren<Animator>();
        _agent = Get<PathFollower>();
    }

    protected override void Update()
    {
        float speed = _agent.OrNull()?.Velocity.Length() ?? 0;
        if (speed == shown)
            return;
        shown = speed;
        _animator.OrNull()?.Set("Move", speed);
    }
}
