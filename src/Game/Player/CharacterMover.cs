namespace Duskline.Game;

/// <summary>Lets a character walk and turn on the spot as its path follower moves it.</summary>
public sealed class CharacterMover : Component
{
    public Animator? _animator;
    public PathFollower? _agent;

    /// <summary>Whose turning is watched.</summary>
    public SceneObject? rotationSource;
    public string moveParam = "Move";
    public string rotateParam = "Rotate";

    /// <summary>Who walks faster does not turn on the spot.</summary>
    public float moveThresholdForRotate = 0.2f;
    public float turnDetectionDegreesPerSecond = 5;
    public float rotateSmoothSpeed = 6;
    public bool useTestValues;
    public float testMove;
    public float testRotate;
    public SceneObject? testTarget;
    [State] public float _currentRotate;
    [State] public float _lastYaw;

    protected override void Awake()
    {
        if (!_agent.Alive())
            _agent = Get<PathFollower>();
        if (!_animator.Alive())
            _animator = Object.GetInChildren<Animator>();
    }

    protected override void OnEnable()
    {
        if (!rotationSource.Alive())
            rotationSource = Object;
        _lastYaw = rotationSource.Euler.Y;
    }

    protected override void OnDisable()
    {
        _currentRotate = 0;
        _animator.OrNull()?.Set(rotateParam, 0f);
    }

    protected override void Update()
    {
        if (!_animator.Alive())
            return;
        var (move, turn) = useTestValues ? (testMove, Math.Clamp(testRotate, -1, 1)) : Watch();
        _animator.Set(moveParam, move);
        _currentRotate = Maths.MoveTowards(_currentRotate, turn, rotateSmoothSpeed * Clock.Delta);
        _animator.Set(rotateParam, _currentRotate);
    }

    (float Move, float Turn) Watch()
    {
        if (!_agent.Alive() || !rotationSource.Alive())
            return default;
        float yaw = rotationSource.Euler.Y;
        float speed = Clock.Delta > 0 ? Maths.DeltaAngle(_lastYaw, yaw) / Clock.Delta : 0;
        _lastYaw = yaw;
        float move = _agent.Velocity.Length();
        bool turns = move <= moveThresholdForRotate && Math.Abs(speed) > turnDetectionDegreesPerSecond;
        return (move, turns ? 1 : 0);
    }

    public void EnableTestMode() => useTestValues = true;

    public void DisableTestMode() => useTestValues = false;

    public void ResetTestValues() => testMove = testRotate = 0;

    public void GoToTarget()
    {
        if (!_agent.Alive())
            _agent = Get<PathFollower>();
        if (!_agent.Alive() || !testTarget.Alive())
            return;
        _agent.Destination = testTarget.Position;
        _agent.SearchPath();
    }
}
