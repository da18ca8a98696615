using Jitter2.Dynamics;

namespace Duskline.Engine;

/// <summary>
/// Makes an object fall, fly and be pushed, together with the colliders on it and below it. A kinematic one
/// only goes where its object is put, which is enough for triggers to notice it.
/// </summary>
// After the colliders, before everything that might push it in its Awake.
[Order(-19999)]
public sealed partial class Body : Component
{
    /// <summary>Forces are counted as if they acted this long, whatever the physics step is.</summary>
    const float ForceTime = 0.02f;

    [Authored]
    float mass = 1;

    [Authored]
    float drag;

    [Authored]
    float angularDrag = 0.05f;

    [Authored]
    bool useGravity = true;

    [Authored]
    bool isKinematic;

    [Authored]
    Axes freezeAxes;

    [Authored]
    bool fast;

    /// <summary>
    /// No push makes it faster than this, or bodies would pass through walls. Metres a second.
    /// </summary>
    public float MaxSpeed = 30;

    Vector3 velocity;
    Vector3 angularVelocity;

    /// <summary>Its double in the simulation; none while kinematic or switched off.</summary>
    internal RigidBody? Double;

    /// <summary>
    /// The middle of its colliders, seen from its object. The simulation turns it about this point.
    /// </summary>
    internal Vector3 Middle;
    internal BodyPose Before;
    internal BodyPose Now;
    internal BodyPose Shown;

    /// <summary>
    /// Part of a ragdoll: neighbours do not touch, and its shape stays while its colliders are off.
    /// </summary>
    internal Ragdoll? Ragdoll;
    internal Body? JoinedTo;

    /// <summary>The first of its colliders: its layer decides what the whole body touches.</summary>
    internal Collider? Main;

    float leastAngularDrag;

    public float Mass
    {
        get => mass;
        set
        {
            mass = Math.Max(value, 1e-4f);
            Double?.SetMassInertia(mass);
        }
    }

    /// <summary>Share of its speed that it loses in a second; 60 and more stop it within a step.</summary>
    public float Drag
    {
        get => drag;
        set
        {
            drag = value;
            ApplyDrag();
        }
    }

    public float AngularDrag
    {
        get => angularDrag;
        set
        {
            angularDrag = value;
            ApplyDrag();
        }
    }

    /// <summary>A ragdoll comes to rest through this, whatever the game sets.</summary>
    internal float LeastAngularDrag
    {
        set
        {
            leastAngularDrag = value;
            ApplyDrag();
        }
    }

    public bool UseGravity
    {
        get => useGravity;
        set
        {
            useGravity = value;
            if (Double is null)
                return;
            Double.AffectedByGravity = value;
            Double.SetActivationState(true);
        }
    }

    public bool IsKinematic
    {
        get => isKinematic;
        set
        {
            if (isKinematic == value)
                return;
            isKinematic = value;
            if (!on)
                return;
            if (value)
                World.System<PhysicsSystem>().Simulation.Remove(this);
            else
                World.System<PhysicsSystem>().Simulation.Add(this);
        }
    }

    /// <summary>Replaces the whole set.</summary>
    public Axes FreezeAxes
    {
        get => freezeAxes;
        set
        {
            freezeAxes = value;
            if (Double is not null)
                Double.AllowedMotion = AllowedMotion;
        }
    }

    /// <summary>
    /// For small, quick things: sweeps the whole way of each step, so that they do not pass thin plates.
    /// </summary>
    public bool Fast
    {
        get => fast;
        set
        {
            fast = value;
            if (Double is not null)
                Double.EnableCcd = value;
        }
    }

    /// <summary>Metres a second.</summary>
    public Vector3 Velocity
    {
        get => Double?.Velocity.Ours() ?? velocity;
        set
        {
            velocity = value;
            if (Double is null)
                return;
            Double.Velocity = value.Package();
            Double.SetActivationState(true);
        }
    }

    /// <summary>Radians a second about each axis.</summary>
    public Vector3 AngularVelocity
    {
        get => Double?.AngularVelocity.Ours() ?? angularVelocity;
        set
        {
            angularVelocity = value;
            if (Double is null)
                return;
            Double.AngularVelocity = value.Package();
            Double.SetActivationState(true);
        }
    }

    /// <summary>It came to rest; a push or a touch wakes it.</summary>
    public bool IsSleeping => Double is { IsActive: false };

    internal MotionAxes AllowedMotion => MotionAxes.All & ~(MotionAxes)(int)freezeAxes;

    internal void ApplyDrag()
    {
        if (Double is null)
            return;
        const float step = World.StepSeconds;
        // The package wants the share that is lost in a step.
        Double.Damping = (
            Math.Clamp(drag * step, 0, 1),
            Math.Clamp(Math.Max(angularDrag, leastAngularDrag) * step, 0, 1)
        );
    }

    // Colliders remember their body until something in the tree changes.
    protected internal override void Awake() => owner.world.TreeVersion++;

    protected internal override void OnDestroy() => owner.world.TreeVersion++;

    protected internal override void OnEnable()
    {
        if (!isKinematic)
            World.System<PhysicsSystem>().Simulation.Add(this);
    }

    protected internal override void OnDisable() => World.System<PhysicsSystem>().Simulation.Remove(this);
}

/// <summary>Where the middle of a body is, and how it is turned.</summary>
readonly record struct BodyPose(Vector3 Middle, Quaternion Turn);
