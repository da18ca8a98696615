using Jitter2.Dynamics;
using Jitter2.Dynamics.Constraints;

namespace Duskline.Engine;

partial class Ragdoll
{
    /// <summary>Limbs that animation throws about would fly off. Metres a second.</summary>
    const float FastestStart = 6;

    /// <summary>A wall that he died against may throw him out: faster than this, he would still hang in the sky when held.</summary>
    const float FastestFall = 10;

    /// <summary>A head rolls on for long: it calms down at first a little, then for good.</summary>
    const float CalmDrag = 1.5f;
    const float RestDrag = 8;
    const float RestAfter = 1.2f;
    const float HoldAfter = 6;

    /// <summary>While the game slows the fall this much, its time does not count.</summary>
    const float SlowedDrag = 5;

    float fallen;

    /// <summary>
    /// Lets the body fall from its present pose, with the speed that each bone had. Switch the animator off
    /// with it.
    /// </summary>
    public void Release()
    {
        if (IsReleased || !on)
            return;
        IsReleased = true;
        fallen = 0;
        for (int i = 0; i < bodies.Count; i++)
        {
            var body = bodies[i];
            body.IsKinematic = false;
            body.Velocity = speeds[i];
            body.AngularVelocity = default;
            body.LeastAngularDrag = CalmDrag;
        }
        for (int i = 0; i < parts.Count; i++)
            if (IndexOf(parts[i].Parent) is >= 0 and int parent)
                Join(parent, i);
    }

    /// <summary>Stops the fall and keeps the pose; costs nothing from then on.</summary>
    public void Hold()
    {
        if (!IsReleased)
            return;
        IsReleased = false;
        // The joints go with the bodies.
        foreach (var body in bodies)
            body.IsKinematic = true;
    }

    internal void Step(float seconds)
    {
        if (!IsReleased)
            return;
        foreach (var body in bodies)
            body.LimitSpeed();
        if (bodies[0].Drag < SlowedDrag)
            fallen += seconds;
        if (fallen > HoldAfter)
            Hold();
        else if (fallen > RestAfter && fallen - seconds <= RestAfter)
            foreach (var body in bodies)
                body.LeastAngularDrag = RestDrag;
    }

    /// <summary>
    /// Once a frame, after all posing: how fast each bone moves, for a fall that may begin in the next.
    /// </summary>
    internal void Track(float seconds)
    {
        if (IsReleased || seconds <= 0)
            return;
        for (int i = 0; i < bodies.Count; i++)
        {
            var place = bodies[i].Object.Position;
            var speed = (place - lastPlaces[i]) / seconds;
            float metres = speed.Length();
            speeds[i] = metres > FastestStart ? speed * (FastestStart / metres) : speed;
            lastPlaces[i] = place;
        }
    }

    /// <summary>
    /// Joints take the pose in which they are made for their middle: so both bodies visit the rest pose.
    /// </summary>
    void Join(int parent, int child)
    {
        if (bodies[parent].Double is not { } a || bodies[child].Double is not { } b)
            return;
        var part = parts[child];
        var (placeA, turnA, placeB, turnB) = (a.Position, a.Orientation, b.Position, b.Orientation);
        PutToRest(parent, a);
        PutToRest(child, b);

        var simulation = World.System<PhysicsSystem>().Simulation;
        var bone = rest[child];
        simulation.Joint<BallSocket>(a, b).Initialize(bone.Position.Package());
        var along = Vector3.Transform(Vector3.UnitY, bone.Turn);
        if (part.Joint == Duskline.Engine.Joint.Hinge)
        {
            var fold = Vector3.Transform(new Vector3(0, 0, part.Fold), bone.Turn);
            simulation
                .Joint<HingeAngle>(a, b)
                .Initialize(Vector3.Cross(along, fold).Package(), AngularLimit.FromDegree(0, part.Swing));
        }
        else
        {
            var middle = Vector3.Normalize(part.Middle);
            if (part.Bone.EndsWith(".L"))
                middle.X = -middle.X;
            simulation
                .Joint<ConeLimit>(a, b)
                .Initialize(middle.Package(), along.Package(), AngularLimit.FromDegree(0, part.Swing));
            simulation
                .Joint<TwistAngle>(a, b)
                .Initialize(
                    along.Package(),
                    along.Package(),
                    AngularLimit.FromDegree(-part.Twist, part.Twist)
                );
        }
        (a.Position, a.Orientation, b.Position, b.Orientation) = (placeA, turnA, placeB, turnB);
    }

    void PutToRest(int i, RigidBody body)
    {
        body.Position = (rest[i].Position + Vector3.Transform(bodies[i].Middle, rest[i].Turn)).Package();
        body.Orientation = rest[i].Turn.Package();
    }
}
