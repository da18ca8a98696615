using Jitter2.Dynamics;
using Jitter2.Dynamics.Constraints;

namespace Duskline.Engine;

partial class BodySimulation
{
    readonly List<Ragdoll> ragdolls = [];

    public void Add(Ragdoll ragdoll) => ragdolls.Add(ragdoll);

    public void Remove(Ragdoll ragdoll) => ragdolls.Remove(ragdoll);

    public T Joint<T>(RigidBody a, RigidBody b)
        where T : Constraint, new() => Package.CreateConstraint<T>(a, b);

    void StepRagdolls(float seconds)
    {
        foreach (var ragdoll in ragdolls)
            ragdoll.Step(seconds);
    }

    public void TrackRagdolls()
    {
        foreach (var ragdoll in ragdolls)
            ragdoll.Track(physics.World.clock.Delta);
    }
}
