using Jitter2.Dynamics;

namespace Duskline.Engine;

/// <summary>A shape that rays hit, bodies rest on and triggers notice.</summary>
// Colliders wake before all others, so that any Awake already finds them.
[Order(-20000)]
public abstract class Collider : Component, IPoseFollower
{
    [Authored]
    bool isTrigger;

    /// <summary>Place in the collider table, −1 while it has none.</summary>
    internal int Slot = -1;
    internal bool Queued;

    /// <summary>Its still double in the simulation of falling bodies, if it is scenery.</summary>
    internal RigidBody? Statue;
    internal bool AwaitsSimulation;

    Body? body;
    int bodyAsOf = -1;

    /// <summary>The shape in the world as of the last refresh.</summary>
    internal Volume Volume;

    /// <summary>Things pass through; both sides are told of entering, staying and leaving.</summary>
    public bool IsTrigger
    {
        get => isTrigger;
        set
        {
            if (isTrigger == value)
                return;
            isTrigger = value;
            ShapeChanged();
        }
    }

    /// <summary>The body that carries this collider: on its object or the nearest parent with one.</summary>
    [LiveOrNull]
    public Body? Body
    {
        get
        {
            if (bodyAsOf != owner.world.TreeVersion)
            {
                bodyAsOf = owner.world.TreeVersion;
                body = owner.GetInParents<Body>();
            }
            return body.OrNull();
        }
    }

    /// <summary>The upright box around it in the world.</summary>
    public Bounds Bounds
    {
        get
        {
            Refresh();
            return new(Volume.Min, Volume.Max);
        }
    }

    /// <summary>
    /// False from the moment it is switched off, deactivated or destroyed, even before it is told so.
    /// </summary>
    internal bool Counts => on && owner.active && IsLive;

    internal PhysicsSystem Physics => World.System<PhysicsSystem>();

    protected internal override void Awake()
    {
        (owner.followers ??= []).Add(this);
        Physics.Colliders.Add(this);
    }

    protected internal override void OnEnable() => Physics.Changed(this);

    protected internal override void OnDisable()
    {
        Physics.Triggers.Forget(this);
        Physics.Changed(this);
    }

    protected internal override void OnDestroy()
    {
        owner.followers?.Remove(this);
        Physics.Remove(this);
    }

    void IPoseFollower.PoseChanged()
    {
        if (Slot >= 0)
            Physics.Colliders.Queue(this);
    }

    /// <summary>Size, kind or trigger switch changed.</summary>
    protected void ShapeChanged()
    {
        if (Slot >= 0)
            Physics.Changed(this);
    }

    internal void Refresh()
    {
        Volume = Shape(new Pose(owner.Position, owner.Rotation, owner.Scale));
        Volume.Enclose();
    }

    private protected abstract Volume Shape(in Pose pose);
}
