using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;

namespace Duskline.Engine;

partial class BodySimulation
{
    /// <summary>Brings the doubles up to date with colliders that appeared, moved, changed or went.</summary>
    void FollowColliders(int most)
    {
        if (changed.Count == 0)
            return;
        // By age: the package gives other results when things are added in another order.
        changed.Sort(static (a, b) => a.Id.CompareTo(b.Id));
        int number = Math.Min(most, changed.Count);
        for (int i = 0; i < number; i++)
        {
            var collider = changed[i];
            collider.AwaitsSimulation = false;
            RemoveStatue(collider);
            if (collider.Body is { } body)
                Reshape(body);
            else if (collider is { Counts: true, IsTrigger: false })
                AddStatue(collider);
        }
        changed.RemoveRange(0, number);
    }

    void Reshape(Body body)
    {
        if (body.Double is null || body.Ragdoll is not null)
            return;
        var velocity = body.Velocity;
        var spin = body.AngularVelocity;
        Remove(body);
        Add(body);
        body.Velocity = velocity;
        body.AngularVelocity = spin;
    }

    void AddStatue(Collider collider)
    {
        var statue = Package.CreateRigidBody();
        statue.MotionType = MotionType.Static;
        statue.Position = collider.Volume.Centre.Package();
        statue.Orientation = collider.Volume.Turn.Package();
        statue.Tag = collider;
        statue.Friction = Friction;
        statue.AddShape(
            ShapeOf(collider.Volume, default, Quaternion.Identity),
            MassInertiaUpdateMode.Preserve
        );
        collider.Statue = statue;
    }

    void RemoveStatue(Collider collider)
    {
        if (collider.Statue is not { } statue)
            return;
        collider.Statue = null;
        WakeNeighbours(statue);
        Package.Remove(statue);
    }

    /// <summary>What slept on it must not hang in the air.</summary>
    static void WakeNeighbours(RigidBody body)
    {
        foreach (var contact in body.Contacts)
        {
            var other = contact.Body1 == body ? contact.Body2 : contact.Body1;
            if (other.MotionType == MotionType.Dynamic)
                other.SetActivationState(true);
        }
    }

    static RigidBodyShape ShapeOf(Volume volume, Vector3 place, Quaternion turn)
    {
        RigidBodyShape shape = volume.Kind switch
        {
            VolumeKind.Sphere => new SphereShape(Math.Max(volume.Radius, 1e-3f)),
            VolumeKind.Box => new BoxShape((Vector3.Max(volume.Half, new(5e-4f)) * 2).Package()),
            _ => new CapsuleShape(volume.Radius, volume.HalfLength * 2),
        };
        if (place != Vector3.Zero || turn != Quaternion.Identity)
            shape = new TransformedShape(
                shape,
                place.Package(),
                Jitter2.LinearMath.JMatrix.CreateFromQuaternion(turn.Package())
            );
        return shape;
    }

    // ---- who touches whom; may be asked from worker threads, so it only reads

    bool IBroadPhaseFilter.Filter(IDynamicTreeProxy a, IDynamicTreeProxy b)
    {
        var (ownerA, ownerB) = (((RigidBodyShape)a).RigidBody.Tag, ((RigidBodyShape)b).RigidBody.Tag);
        if (
            ownerA is Body bodyA
            && ownerB is Body bodyB
            && (bodyA.JoinedTo == bodyB || bodyB.JoinedTo == bodyA)
        )
            return false;
        if (Main(ownerA) is not { } colliderA || Main(ownerB) is not { } colliderB)
            return true;
        return (physics.CollidesWith(colliderA.Object.Layer) >> colliderB.Object.Layer & 1) != 0
            && !physics.Ignores(colliderA, colliderB);

        static Collider? Main(object? owner) => owner as Collider ?? (owner as Body)?.Main;
    }

    /// <summary>
    /// The two ignore each other from now on. The package asks only about new pairs: an old contact is taken
    /// away here.
    /// </summary>
    public void Part(Collider a, Collider b)
    {
        var (first, second) = (Double(a), Double(b));
        if (first is null || second is null)
            return;
        foreach (var contact in first.Contacts.ToArray())
            if (contact.Body1 == second || contact.Body2 == second)
                Package.Remove(contact);
        foreach (var body in (ReadOnlySpan<RigidBody>)[first, second])
            if (body.MotionType == MotionType.Dynamic)
                body.SetActivationState(true);

        static RigidBody? Double(Collider collider) => collider.Statue ?? collider.Body?.Double;
    }
}
