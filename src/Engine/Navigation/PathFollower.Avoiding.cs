/*
 * Bends each follower's wish round the others. NavSystem calls Avoid on all followers after Plan
 * has set DesiredVelocity and before Move, which accelerates towards chosen, so everyone judges
 * the same positions and velocities. Avoid fills neighbours, and Choose prices candidate
 * velocities with Cost and FirstTouch while IsFree rules out walls. KeepApart runs after the moves
 * and pushes apart those that overlap even so.
 */
namespace Duskline.Engine;

// Tries some directions and speeds and takes the one nearest to the wish whose first collision is far off.
partial class PathFollower
{
    /// <summary>
    /// Seconds. Behaviours wait for arrival, so nobody may stand in another's way for ever.
    /// </summary>
    const float Patience = 0.8f;
    /// <summary>
    /// Once blocked exceeds Patience, it walks its plain wish for this many seconds, and KeepApart
    /// leaves it out on both sides.
    /// </summary>
    const float SlipTime = 0.8f;

    /// <summary>People further away than this are no concern, in metres.</summary>
    const float Sight = 5;

    static readonly float[] speeds = [1, 0.6f, 0.3f];

    /// <summary>Cosine and sine; positive angles are to the right.</summary>
    static readonly (float Cos, float Sin)[] directions =
    [
        .. new[] { 0, 12, -12, 25, -25, 40, -40, 60, -60, 85, -85, 120, -120, 180f }.Select(a =>
            (MathF.Cos(a * MathF.PI / 180), MathF.Sin(a * MathF.PI / 180))
        ),
    ];

    /// <param name="Yields">Takes half of the turn itself.</param>
    readonly record struct Neighbour(Vector3 Place, Vector3 Velocity, float Reach, bool Yields);

    readonly List<Neighbour> neighbours = [];
    Vector3 chosen;
    float blocked;
    float slipping;

    internal LocalAvoidance? Avoidance;

    protected internal override void Awake()
    {
        if (Get<LocalAvoidance>() is { IsActiveAndEnabled: true } avoidance)
            Avoidance = avoidance;
    }

    internal void Avoid(float seconds)
    {
        // Set before the early returns, so that each of them leaves the plain wish for Move.
        var wish = chosen = DesiredVelocity;
        slipping -= seconds;
        float speed = wish.Length();
        if (!Avoidance.Alive() || speed < 0.01f)
            return;
        // Stuck means progress along the wish below 15 % of it: under 0.6 m/s for a wish of 4.
        // Free walking drains blocked as fast as being stuck fills it.
        bool stuck = speed > 0.3f && Vector3.Dot(velocity, wish) < 0.15f * speed * speed;
        blocked = Math.Max(0, stuck ? blocked + seconds : blocked - seconds);
        if (blocked > Patience)
        {
            blocked = 0;
            slipping = SlipTime;
        }
        if (slipping > 0)
            return;
        FindNeighbours();
        if (neighbours.Count > 0)
            Choose(wish / speed, speed);
    }

    void FindNeighbours()
    {
        neighbours.Clear();
        var place = Object.Position;
        foreach (var other in Nav.Followers)
        {
            if (other == this || !other.Avoidance.Alive())
                continue;
            var between = other.Object.Position - place;
            if (MathF.Abs(between.Y) > 1.5f || between.LengthSquared() > Sight * Sight)
                continue;
            // Makes avoiding begin a little before KeepApart does, which uses the bare radii.
            const float air = 0.05f;
            neighbours.Add(
                new(
                    between with
                    {
                        Y = 0,
                    },
                    other.velocity,
                    Avoidance!.Radius + other.Avoidance.Radius + air,
                    other.CanMove && other.DesiredVelocity != default
                )
            );
        }
    }

    void Choose(Vector3 ahead, float speed)
    {
        // Standing still is always possible.
        chosen = default;
        float best = Cost(default);
        foreach (var (cos, sin) in directions)
        foreach (float share in speeds)
        {
            // Turns the heading about the vertical: ahead (0, 0, 1) at 85 degrees gives about (1,
            // 0, 0.09).
            var way = new Vector3(ahead.X * cos + ahead.Z * sin, 0, ahead.Z * cos - ahead.X * sin);
            var velocity = way * (speed * share);
            // Two who meet head on both go right.
            float cost = Cost(velocity) + (sin < 0 ? 0.08f * MaxSpeed : 0);
            // The grid is asked only about candidates that would win.
            if (cost >= best || !IsFree(velocity))
                continue;
            best = cost;
            chosen = velocity;
        }
    }

    float Cost(Vector3 velocity)
    {
        // Taking off the value at the horizon lets danger fade to 0 there without a jump. With
        // MaxSpeed 4 a touch now costs about 62, one in a second about 3.8.
        const float horizon = 3;
        float collision = FirstTouch(velocity);
        float danger =
            collision < horizon ? 1.6f * MaxSpeed * (1 / (collision + 0.1f) - 1 / (horizon + 0.1f)) : 0;
        return (velocity - DesiredVelocity).Length() + danger;
    }

    bool IsFree(Vector3 velocity)
    {
        // Whoever already stands off free ground may go any way, or it could never leave.
        var place = Object.Position;
        var soon = place + velocity * 0.4f;
        return !Nav.Grid.Is(place, Ground.Free)
            || Nav.Grid.Straight(place.X, place.Z, soon.X, soon.Z, Ground.Free);
    }

    /// <summary>Seconds until it would touch someone.</summary>
    float FirstTouch(Vector3 candidate)
    {
        float first = float.PositiveInfinity;
        foreach (var other in neighbours)
        {
            // A yielding neighbour is expected to match the change, so it counts double: 0.5 m/s
            // sideways from a straight course closes like 1 m/s.
            var closing = other.Yields
                ? 2 * candidate - velocity - other.Velocity
                : candidate - other.Velocity;
            float towards = Vector3.Dot(other.Place, closing);
            float apart = other.Place.LengthSquared() - other.Reach * other.Reach;
            // Tested before the overlap, so that bodies already touching may still part.
            if (towards <= 0)
                continue;
            if (apart < 0)
                return 0;
            float a = closing.LengthSquared();
            // Smaller root of the time at which the distance equals Reach. 4 m ahead, Reach 1,
            // closing at 2 m/s: (8 - 2) / 4 = 1.5 s. No positive root means they miss.
            float root = towards * towards - a * apart;
            if (root > 0 && a > 1e-5f)
                first = Math.Min(first, (towards - MathF.Sqrt(root)) / a);
        }
        return first;
    }

    /// <summary>Bodies that overlap after all drift apart.</summary>
    internal void KeepApart()
    {
        if (!Avoidance.Alive() || !CanMove || slipping > 0)
            return;
        foreach (var other in Nav.Followers)
        {
            if (other == this || !other.Avoidance.Alive() || other.slipping > 0)
                continue;
            // Read anew each time, as the previous neighbour may have pushed it.
            var place = Object.Position;
            var away = (place - other.Object.Position) with { Y = 0 };
            float distance = away.Length();
            float reach = Avoidance.Radius + other.Avoidance.Radius;
            if (distance >= reach || distance < 1e-4f)
                continue;
            var to = place + away / distance * ((reach - distance) * 0.3f);
            if (!Nav.Grid.Straight(place.X, place.Z, to.X, to.Z, Ground.Free))
                continue;
            Object.Position = to;
            // Keeps Plan from taking the push for a displacement that needs a new path.
            lastPlace = to;
        }
    }
}
