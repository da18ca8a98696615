using System.Runtime.InteropServices;
using Jitter2;
using Jitter2.Collision;
using Jitter2.Dynamics;

namespace Duskline.Engine;

/// <summary>
/// Lets dead soldiers, dropped things and debris fall. Only these live in the simulation package, with a still double
/// ("statue") of all scenery they can land on; living soldiers do not.
/// </summary>
sealed partial class BodySimulation(PhysicsSystem physics) : IBroadPhaseFilter
{
    /// <summary>A new segment's scenery appears over some steps, or its first one would be felt.</summary>
    const int StatuesPerStep = 40;
    const float Friction = 0.6f;

    /// <summary>Metres.</summary>
    const float Moved = 1e-3f;

    /// <summary>Metres for each metre from the middle of the world.</summary>
    const float Inexact = 4e-6f;

    Jitter2.World? package;
    readonly List<Body> bodies = [];
    readonly List<Collider> changed = [];
    readonly List<Collider> own = [];

    Jitter2.World Package =>
        package ??= new()
        {
            // Any other mode gives another fall in another process.
            SolveMode = SolveMode.Deterministic,
            SubstepCount = 2,
            BroadPhaseFilter = this,
            NarrowPhaseFilter = new TriangleEdgeCollisionFilter(),
        };

    /// <summary>The package holds memory that the collector does not see.</summary>
    public void Close()
    {
        package?.Dispose();
        package = null;
    }

    public void ColliderChanged(Collider collider)
    {
        if (collider.AwaitsSimulation)
            return;
        collider.AwaitsSimulation = true;
        changed.Add(collider);
    }

    public void Step(float seconds)
    {
        physics.Colliders.Sync();
        // With something falling, all it may land on must be there.
        FollowColliders(bodies.Count > 0 ? int.MaxValue : StatuesPerStep);
        if (bodies.Count == 0)
            return;
        foreach (var body in CollectionsMarshal.AsSpan(bodies))
            FollowTeleport(body);
        Package.Step(seconds, false);
        foreach (var body in CollectionsMarshal.AsSpan(bodies))
        {
            body.Before = body.Now;
            if (!body.Double!.IsActive)
                continue;
            body.Now = new(body.Double.Position.Ours(), body.Double.Orientation.Ours());
            Show(body, body.Now);
        }
        StepRagdolls(seconds);
    }

    /// <summary>Fast displays draw more often than bodies move: they see them between the last two steps.</summary>
    public void ShowBetweenSteps()
    {
        float share = physics.World.StepFraction;
        foreach (var body in CollectionsMarshal.AsSpan(bodies))
            if (body.Before != body.Now)
                Show(
                    body,
                    new(
                        Vector3.Lerp(body.Before.Middle, body.Now.Middle, share),
                        Quaternion.Slerp(body.Before.Turn, body.Now.Turn, share)
                    )
                );
    }

    static void Show(Body body, BodyPose pose)
    {
        body.Shown = pose;
        body.Object.SetPose(pose.Middle - Vector3.Transform(body.Middle, pose.Turn), pose.Turn);
    }

    /// <summary>The game moved the object since it was last shown: the body goes there at once.</summary>
    static void FollowTeleport(Body body)
    {
        var turn = body.Object.Rotation;
        var middle = body.Object.Position + Vector3.Transform(body.Middle, turn);
        // Far from where the road began, places come back from the tree of objects less exactly.
        float exact = Moved + Inexact * (MathF.Abs(middle.X) + MathF.Abs(middle.Z));
        bool moved = Vector3.DistanceSquared(middle, body.Shown.Middle) > exact * exact;
        bool turned = MathF.Abs(Quaternion.Dot(turn, body.Shown.Turn)) < 0.99999f;
        if (!moved && !turned)
            return;
        body.Now = body.Before = body.Shown = new(middle, turn);
        body.Double!.Position = middle.Package();
        body.Double.Orientation = turn.Package();
        body.Double.SetActivationState(true);
    }

    // ---- bodies

    public void Add(Body body)
    {
        if (body.Double is not null)
            return;
        physics.Colliders.Sync();
        var (place, turn) = (body.Object.Position, body.Object.Rotation);
        var colliders = CollidersOf(body);
        Vector3 sum = default;
        float size = 0;
        foreach (var collider in colliders)
        {
            float part = collider.Volume.Size();
            sum += collider.Volume.Centre * part;
            size += part;
        }
        var middle = size > 0 ? sum / size : place;
        body.Middle = Vector3.Transform(middle - place, Quaternion.Conjugate(turn));
        body.Now = body.Before = body.Shown = new(middle, turn);

        var twin = Package.CreateRigidBody();
        twin.Position = middle.Package();
        twin.Orientation = turn.Package();
        twin.Tag = body;
        twin.Friction = Friction;
        GiveShapes(body, twin, colliders);
        twin.AffectedByGravity = body.UseGravity;
        twin.AllowedMotion = body.AllowedMotion;
        twin.EnableCcd = body.Fast;
        twin.Velocity = body.Velocity.Package();
        twin.AngularVelocity = body.AngularVelocity.Package();
        body.Double = twin;
        body.ApplyDrag();
        bodies.Add(body);
        // Its colliders may have stood here as scenery until now.
        foreach (var collider in colliders)
            if (collider.Statue is not null)
                RemoveStatue(collider);
    }

    public void Remove(Body body)
    {
        if (body.Double is not { } twin)
            return;
        body.Double = null;
        bodies.Remove(body);
        Package.Remove(twin);
    }

    static void GiveShapes(Body body, RigidBody twin, ReadOnlySpan<Collider> colliders)
    {
        body.Main = colliders.IsEmpty ? null : colliders[0];
        var origin = twin.Position.Ours();
        var back = Quaternion.Conjugate(twin.Orientation.Ours());
        foreach (var collider in colliders)
            twin.AddShape(
                ShapeOf(
                    collider.Volume,
                    Vector3.Transform(collider.Volume.Centre - origin, back),
                    back * collider.Volume.Turn
                ),
                MassInertiaUpdateMode.Preserve
            );
        if (!colliders.IsEmpty)
            twin.SetMassInertia(body.Mass);
        else
            twin.SetMassInertia(Jitter2.LinearMath.JSymmetricMatrix.Identity, body.Mass);
    }

    /// <summary>Solid colliders of this body that are on; valid until the next call.</summary>
    public ReadOnlySpan<Collider> CollidersOf(Body body)
    {
        physics.Colliders.Sync();
        own.Clear();
        Collect(body.Object, body);
        return CollectionsMarshal.AsSpan(own);
    }

    void Collect(SceneObject o, Body body)
    {
        foreach (var component in o.components)
            if (component is Body other && other != body && other.IsLive)
                return;
        foreach (var component in o.components)
            if (component is Collider { IsTrigger: false, Counts: true } collider)
                own.Add(collider);
        foreach (var child in o.children)
            Collect(child, body);
    }
}
