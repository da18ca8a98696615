using Jitter2.LinearMath;

namespace Duskline.Engine;

// Pushes do nothing on a kinematic body: make it dynamic first.
partial class Body
{
    float Impulse(ForceMode mode) =>
        mode switch
        {
            ForceMode.Force => ForceTime,
            ForceMode.Impulse => 1,
            ForceMode.VelocityChange => mass,
            _ => ForceTime * mass,
        };

    public void AddForce(Vector3 force, ForceMode mode = ForceMode.Force)
    {
        if (Double is null)
            return;
        Double.ApplyImpulse((force * Impulse(mode)).Package());
        LimitSpeed();
    }

    /// <summary>Pushes at a point in the world, which also turns the body.</summary>
    public void AddForceAt(Vector3 force, Vector3 point, ForceMode mode = ForceMode.Force)
    {
        if (Double is null)
            return;
        Double.ApplyImpulse((force * Impulse(mode)).Package(), point.Package());
        LimitSpeed();
    }

    public void AddTorque(Vector3 torque, ForceMode mode = ForceMode.Force)
    {
        if (Double is null)
            return;
        var turn = Double.Orientation;
        var own = JVector.ConjugatedTransform((torque * Impulse(mode)).Package(), turn);
        Double.AngularVelocity += JVector.Transform(JVector.Transform(own, Double.InverseInertia), turn);
        Double.SetActivationState(true);
    }

    /// <summary>
    /// Full force in the centre, none at the radius, measured to the nearest point of the surface. The push
    /// comes from <paramref name="up"/> metres below the centre, so that things fly up. Radius 0 means no
    /// limit.
    /// </summary>
    public void AddExplosionForce(
        float force,
        Vector3 centre,
        float radius,
        float up = 0,
        ForceMode mode = ForceMode.Force
    )
    {
        if (Double is null)
            return;
        var point = Double.Position.Ours();
        float distance = Vector3.Distance(point, centre);
        float nearest = float.PositiveInfinity;
        foreach (var collider in World.System<PhysicsSystem>().Simulation.CollidersOf(this))
        {
            var surface = collider.Volume.ClosestPoint(centre);
            float away = Vector3.Distance(surface, centre);
            if (away >= nearest)
                continue;
            (nearest, distance, point) = (away, away, surface);
        }
        if (radius > 0 && distance >= radius)
            return;
        float share = radius > 0 ? 1 - distance / radius : 1;
        var direction = point - (centre - new Vector3(0, up, 0));
        direction = direction.LengthSquared() < 1e-10f ? Vector3.UnitY : Vector3.Normalize(direction);
        AddForceAt(direction * (force * share), point, mode);
    }

    internal void LimitSpeed()
    {
        if (Double?.Velocity.Length() is { } speed && speed > MaxSpeed)
            Double.Velocity *= MaxSpeed / speed;
    }
}
