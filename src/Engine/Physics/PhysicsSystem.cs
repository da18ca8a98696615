namespace Duskline.Engine;

/// <summary>The colliders, triggers and bodies of one world.</summary>
sealed class PhysicsSystem : IWorldSystem
{
    readonly uint[] collides = [.. Enumerable.Repeat(~0u, 32)];
    readonly HashSet<long> ignored = [];

    public World World { get; private set; } = null!;
    public ColliderTable Colliders { get; }
    public TriggerPairs Triggers { get; }
    public BodySimulation Simulation { get; }

    public PhysicsSystem()
    {
        Colliders = new(this);
        Triggers = new(this);
        Simulation = new(this);
    }

    public void Attach(World world)
    {
        World = world;
        world.On(Phase.PhysicsStep, Step);
        world.On(Phase.InverseKinematics, Simulation.ShowBetweenSteps);
        world.On(Phase.Cameras, Simulation.TrackRagdolls);
        world.On(Phase.Closing, Simulation.Close);
    }

    void Step()
    {
        Simulation.Step(World.StepSeconds);
        Triggers.Judge();
    }

    /// <summary>The collider's shape, kind or activity changed.</summary>
    public void Changed(Collider collider)
    {
        Colliders.Queue(collider);
        Simulation.ColliderChanged(collider);
    }

    public void Remove(Collider collider)
    {
        Triggers.Forget(collider);
        Colliders.Remove(collider);
        Simulation.ColliderChanged(collider);
    }

    /// <summary>The layers whose things touch those of this layer, as bits.</summary>
    public uint CollidesWith(int layer) =>
        Layers.Untouchable.Has(layer) ? 0 : collides[layer] & ~Layers.Untouchable.Bits;

    public void SetLayerCollision(int a, int b, bool on)
    {
        collides[a] = on ? collides[a] | 1u << b : collides[a] & ~(1u << b);
        collides[b] = on ? collides[b] | 1u << a : collides[b] & ~(1u << a);
    }

    public bool Ignores(Collider a, Collider b) =>
        ignored.Count > 0 && ignored.Contains(TriggerPairs.Key(a, b));

    public void Ignore(Collider a, Collider b, bool on)
    {
        if (on && ignored.Add(TriggerPairs.Key(a, b)))
            Simulation.Part(a, b);
        else if (!on)
            ignored.Remove(TriggerPairs.Key(a, b));
    }
}
