namespace Duskline.Engine;

partial class PathFollower
{
    /// <summary>Moved by others more than this: the old path no longer fits.</summary>
    const float Displaced = 0.5f;

    /// <summary>Metres.</summary>
    const float Step = 0.8f;

    /// <summary>Metres from which on a corner can be cut.</summary>
    const float CutFrom = 0.6f;

    /// <summary>Seconds.</summary>
    const float LongestAgainstWall = 0.25f;
    float againstWall;

    /// <summary>Ground further up or down than this is another floor.</summary>
    const float FloorReach = 1;

    /// <summary>A found path; empty when there is no way.</summary>
    internal void Take(List<Vector3> found)
    {
        PathPending = false;
        path.Clear();
        path.AddRange(found);
        next = Math.Min(1, path.Count - 1);
        lastPlace = Object.Position;
    }

    /// <summary>Decides where it would like to go.</summary>
    internal void Plan(float seconds)
    {
        DesiredVelocity = default;
        var place = Object.Position;
        if (Flat(place, lastPlace) > Displaced && path.Count > 0 && !PathPending)
        {
            // Not through SearchPath: whoever was carried to his goal has arrived there.
            PathPending = !IsAtEnd;
            if (PathPending)
                Nav.WantSearch(this);
        }
        lastPlace = place;
        if (path.Count == 0)
            return;
        while (next < path.Count - 1 && IsPassed(place))
            next++;
        if (IsStopped)
            return;
        var way = (path[next] - place) with { Y = 0 };
        float distance = way.Length();
        if (distance < 0.003f)
            return;
        float speed = MaxSpeed * Math.Clamp(RemainingDistance / SlowDownDistance, 0.03f, 1);
        DesiredVelocity = way / distance * Math.Max(speed, Math.Min(MaxSpeed, 0.4f));
        // The last step ends on the point.
        if (next == path.Count - 1 && distance < DesiredVelocity.Length() * seconds)
            DesiredVelocity = way / seconds;
    }

    /// <summary>Corners are cut as soon as the next leg can be walked straight.</summary>
    bool IsPassed(Vector3 place)
    {
        float distance = Flat(place, path[next]);
        return distance < 0.12f
            || distance < CutFrom && Nav.Grid.Straight(place.X, place.Z, path[next + 1].X, path[next + 1].Z);
    }

    internal void Move(float seconds)
    {
        if (!CanMove)
        {
            velocity = default;
            return;
        }
        var wanted =
            IsStopped ? default
            : Avoidance.Alive() ? chosen
            : DesiredVelocity;
        velocity = Maths.MoveTowards(velocity, wanted, Acceleration * seconds);
        if (velocity.LengthSquared() < 1e-6f)
        {
            velocity = default;
            return;
        }
        var from = Object.Position;
        var to = SlideAlongWalls(from, from + velocity * seconds);
        velocity = ((to - from) / seconds) with { Y = 0 };
        NoticeWall(wanted, seconds);
        Stand(to, seconds);
        if (Turns && velocity.LengthSquared() > 0.04f)
            TurnTo(WayAhead, seconds);
    }

    /// <summary>
    /// To where it will be a step from now: whoever backs out of his cover first would spin round else, and at a corner
    /// one looks where one goes.
    /// </summary>
    Vector3 WayAhead
    {
        get
        {
            var place = Object.Position;
            var at = place;
            float left = Step;
            for (int i = Math.Max(0, next); i < path.Count && left > 0; i++)
            {
                float leg = Flat(path[i], at);
                at = leg > left ? Vector3.Lerp(at, path[i], left / leg) : path[i];
                left -= leg;
            }
            return Flat(at, place) > ArrivalDistance ? at - place : velocity;
        }
    }

    /// <summary>Others moved it, as the steps of a clip do: it stays out of walls and on the ground.</summary>
    public void FinishMovement(Vector3 to, Quaternion rotation)
    {
        Stand(SlideAlongWalls(lastPlace, to), Clock.Delta);
        Object.Rotation = rotation;
    }

    void Stand(Vector3 to, float seconds)
    {
        // Without ground the height stays: a segment may vanish under someone who is about to be taken away.
        if (Nav.Grid.Floor(to, out float floor) && MathF.Abs(floor - to.Y) < FloorReach)
            to.Y =
                MathF.Abs(floor - to.Y) < 0.02f ? floor : to.Y + (floor - to.Y) * Math.Min(1, 15 * seconds);
        Object.Position = to;
        lastPlace = to;
    }

    /// <summary>Carried off its path it may end in a corner, from which only a new path leads out.</summary>
    void NoticeWall(Vector3 wanted, float seconds)
    {
        bool held =
            wanted.LengthSquared() > 0.1f && Vector3.Dot(velocity, wanted) < 0.1f * wanted.LengthSquared();
        held = held && !PathPending && !IsAtEnd;
        againstWall = held ? againstWall + seconds : 0;
        if (againstWall < LongestAgainstWall)
            return;
        againstWall = 0;
        PathPending = true;
        Nav.WantSearch(this);
    }

    Vector3 SlideAlongWalls(Vector3 from, Vector3 to)
    {
        var grid = Nav.Grid;
        // Cover points lie closer to a wall than one would walk past it.
        bool close = !grid.Is(from, Ground.Walk) || next == path.Count - 1 && RemainingDistance < 2;
        var kind = close ? Ground.Free : Ground.Walk;
        if (!grid.Is(from, kind) || grid.Straight(from.X, from.Z, to.X, to.Z, kind))
            return to;
        if (grid.Straight(from.X, from.Z, to.X, from.Z, kind))
            return to with { Z = from.Z };
        return grid.Straight(from.X, from.Z, from.X, to.Z, kind) ? to with { X = from.X } : from;
    }

    void TurnTo(Vector3 direction, float seconds)
    {
        float wanted = MathF.Atan2(direction.X, direction.Z);
        var forward = Object.Forward;
        float now = MathF.Atan2(forward.X, forward.Z);
        float most = TurnSpeed * MathF.PI / 180 * seconds;
        float turn = Math.Clamp(MathF.IEEERemainder(wanted - now, 2 * MathF.PI), -most, most);
        Object.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, now + turn);
    }

    internal void TellArrival()
    {
        if (arrived || !IsAtEnd)
            return;
        arrived = true;
        try
        {
            Reached.Raise();
        }
        catch (Exception error)
        {
            World.Report(error, this);
        }
    }
}
