namespace Duskline.Engine;

/// <summary>Walks its object to a place, round what is in the way.</summary>
public sealed partial class PathFollower : Component
{
    /// <summary>So near counts as arrived, in metres.</summary>
    public const float ArrivalDistance = 0.2f;

    /// <summary>Metres a second.</summary>
    public float MaxSpeed = 4;

    /// <summary>Metres a second, each second.</summary>
    public float Acceleration = 20;

    /// <summary>It brakes to arrive gently over this last stretch, in metres.</summary>
    public float SlowDownDistance = 0.6f;

    /// <summary>Degrees a second.</summary>
    public float TurnSpeed = 540;

    /// <summary>Stands still and keeps its path.</summary>
    public bool IsStopped;

    /// <summary>Off: others move the object, but arrival is still judged.</summary>
    public bool CanMove = true;

    /// <summary>Looks where it walks.</summary>
    public bool Turns = true;

    /// <summary>Came to the end of its path, once for each time that a destination was set.</summary>
    public event Action? Reached;

    readonly List<Vector3> path = [];
    int next;
    bool hasDestination;
    bool arrived;
    Vector3 destination;
    Vector3 lastPlace;
    Vector3 velocity;

    NavSystem Nav => World.System<NavSystem>();

    /// <summary>The old path is walked on until the new one is found.</summary>
    public Vector3 Destination
    {
        get => destination;
        set
        {
            destination = value;
            hasDestination = true;
            SearchPath();
        }
    }

    public Vector3 Velocity => velocity;

    /// <summary>Where it would go if nobody stood in its way.</summary>
    public Vector3 DesiredVelocity { get; private set; }
    public bool HasPath => path.Count > 0;
    public bool PathPending { get; private set; }

    /// <summary>Metres to walk; infinite without a path.</summary>
    public float RemainingDistance
    {
        get
        {
            if (path.Count == 0)
                return float.PositiveInfinity;
            float sum = Flat(path[next], Object.Position);
            for (int i = next + 1; i < path.Count; i++)
                sum += Flat(path[i], path[i - 1]);
            return sum;
        }
    }

    /// <summary>
    /// Stands at its destination, however it got there. Compared with the present one, so it is right at once
    /// after a new one was set.
    /// </summary>
    public bool ReachedDestination =>
        hasDestination
        && Flat(Object.Position, destination) <= ArrivalDistance
        && MathF.Abs(Object.Position.Y - destination.Y) < 2;

    /// <summary>Nothing is left to walk, even if the destination itself lies inside a wall.</summary>
    public bool ReachedEndOfPath => arrived || IsAtEnd;

    bool IsAtEnd =>
        on && !PathPending && path.Count > 0 && Flat(Object.Position, path[^1]) <= ArrivalDistance;

    /// <summary>Looks for the way to the destination anew, within the next frames.</summary>
    public void SearchPath()
    {
        arrived = false;
        if (!on || !hasDestination)
            return;
        PathPending = true;
        Nav.WantSearch(this);
    }

    /// <summary>Puts the object elsewhere without walking.</summary>
    public void Teleport(Vector3 place, bool keepPath = false)
    {
        Object.Position = place;
        lastPlace = place;
        velocity = default;
        if (keepPath)
            return;
        path.Clear();
        SearchPath();
    }

    protected internal override void OnEnable()
    {
        lastPlace = Object.Position;
        Nav.Add(this);
        SearchPath();
    }

    protected internal override void OnDisable()
    {
        Nav.Remove(this);
        PathPending = false;
        arrived = false;
        path.Clear();
        velocity = DesiredVelocity = default;
    }

    /// <summary>Length on the map.</summary>
    static float Flat(Vector3 a, Vector3 b) => new Vector2(a.X - b.X, a.Z - b.Z).Length();
}
