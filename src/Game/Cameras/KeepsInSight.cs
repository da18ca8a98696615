namespace Duskline.Game;

/// <summary>
/// Leads a following view round what would cover much of the picture, and draws it nearer before something hides whom it
/// follows. It looks ahead on his way: so it glides where it would have to jump.
/// </summary>
public sealed class KeepsInSight : Component
{
    /// <summary>Metres above his feet; who shows his head is not lost.</summary>
    const float Head = 1.5f;

    /// <summary>Metres before a wall, so that the view does not cut into it.</summary>
    const float BeforeWall = 0.35f;

    /// <summary>Metres before a wall: nobody runs nearer to it.</summary>
    const float Stands = 0.8f;

    /// <summary>Metres to each side of the view: what is nearer covers a third of the picture.</summary>
    const float Room = 1.2f;

    /// <summary>Seconds: the view begins to avoid what will be in its way by then.</summary>
    const float Ahead = 0.5f;

    /// <summary>So often it looks within this time.</summary>
    const int Looks = 6;

    /// <summary>Seconds for most of a way to the side.</summary>
    const float GlideTime = 0.22f;

    /// <summary>Metres a second. Who is faster was put somewhere else.</summary>
    const float Fastest = 12;

    /// <summary>Metres to the right of where content placed it, the best first.</summary>
    static readonly float[] steps = [0, -0.6f, 0.6f, -1.2f, 1.2f];
    public SceneObject? target;
    public Layers walls;

    /// <summary>Of the whole way back, in a second.</summary>
    public float backPerSecond = 1.2f;

    Vector3 wanted;
    Vector3 placed;
    float share = 1;
    float aside,
        asideSpeed;

    // Where he is, and how both go on.
    Vector3 head;
    Vector3 speed;
    float yaw,
        turning;
    float untilWall; // seconds

    protected override void Awake() => wanted = placed = Object.LocalPosition;

    protected override void LateUpdate()
    {
        if (target.OrNull() is not { } soldier || Object.Parent.OrNull() is not { } rig || Clock.Delta == 0)
            return;
        // Stops choose height and distance for the way to them, never the side.
        if (Object.LocalPosition != placed)
            wanted = Object.LocalPosition with { X = wanted.X };
        Watch(soldier.Position + Vector3.UnitY * Head, rig.Euler.Y);
        aside = Maths.SmoothDamp(aside, BestSide(rig), ref asideSpeed, GlideTime, Clock.Delta);
        var place = wanted + Vector3.UnitX * aside;
        float change = Math.Min(backPerSecond, Approach(rig, place));
        share = Math.Clamp(share + change * Clock.Delta, 0, Free(rig, place, 0));
        Object.LocalPosition = placed = share < 1 ? rig.ToLocal(Vector3.Lerp(head, rig.ToWorld(place), share)) : place;
    }

    /// <summary>How fast it must draw nearer to be there just before something bars the way.</summary>
    float Approach(SceneObject rig, Vector3 place)
    {
        float free = 0,
            barred = 0;
        for (int look = 1; look <= Looks && barred == 0; look++)
            if (Free(rig, place, Ahead * look / Looks) < 1)
                barred = Ahead * look / Looks;
            else
                free = Ahead * look / Looks;
        if (barred == 0)
            return float.PositiveInfinity;
        for (int closer = 0; closer < 4; closer++)
        {
            float between = (free + barred) / 2;
            (free, barred) = Free(rig, place, between) < 1 ? (free, between) : (between, barred);
        }
        return (Free(rig, place, barred) - share) / barred;
    }

    void Watch(Vector3 now, float yawNow)
    {
        speed = (now - head) / Clock.Delta;
        turning = Maths.DeltaAngle(yaw, yawNow) / Clock.Delta;
        (head, yaw) = (now, yawNow);
        untilWall = Ahead;
        float pace = speed.Length();
        if (pace > Fastest)
            (speed, turning) = (default, 0);
        else if (
            pace > 0
            && Physics.Raycast(head, speed / pace, pace * Ahead + Stands, walls, out var wall, triggers: false)
        )
            untilWall = Math.Max(0, Vector3.Distance(head, wall.Point) - Stands) / pace;
    }

    /// <summary>Where nothing stands beside the view, now and soon. Without such a place it stays where it was put.</summary>
    float BestSide(SceneObject rig)
    {
        foreach (float step in steps)
            if (HasRoom(rig, step, 0) && HasRoom(rig, step, Ahead))
                return step;
        return 0;
    }

    bool HasRoom(SceneObject rig, float step, float time)
    {
        foreach (float side in (ReadOnlySpan<float>)[-Room, 0, Room])
            if (Free(rig, wanted + Vector3.UnitX * (step + side), time) < 1)
                return false;
        return true;
    }

    /// <summary>Part of the way from his head to a place of the view that nothing bars, in so many seconds.</summary>
    float Free(SceneObject rig, Vector3 place, float time)
    {
        time = Math.Min(time, untilWall);
        var from = head + speed * time;
        var to = rig.ToWorld(Vector3.Transform(place, Maths.FromEuler(0, turning * time, 0))) + speed * time;
        return Physics.Linecast(from, to, walls, out var hit, triggers: false)
            ? Math.Max(0, Vector3.Distance(from, hit.Point) - BeforeWall) / Vector3.Distance(from, to)
            : 1;
    }
}
