namespace Duskline.Engine;

/// <summary>
/// A person's eleven body parts. Alive they follow the animation and stop shots; released they fall. Goes on
/// the model's object, above its bones; bones that have a collider keep it, the others get one.
/// </summary>
// Between the colliders and bodies it makes and the game's components that ask for them.
[Order(-19000)]
public sealed partial class Ragdoll : Component
{
    /// <summary>Layer of the colliders that it adds.</summary>
    public int Layer = 8;

    readonly record struct Rest(Vector3 Position, Quaternion Turn);

    readonly List<RagdollPart> parts = [];
    readonly List<Body> bodies = [];
    readonly List<Collider> colliders = [];

    /// <summary>
    /// Where the bones are while the model stands as it was made; joints are measured in this pose.
    /// </summary>
    readonly List<Rest> rest = [];
    Vector3[] lastPlaces = [];
    Vector3[] speeds = [];

    /// <summary>Falls (or lies) by itself; false while alive and after <see cref="Hold"/>.</summary>
    public bool IsReleased { get; private set; }

    public IReadOnlyList<Collider> Colliders => colliders;
    public IReadOnlyList<Body> Bodies => bodies;

    protected internal override void Awake()
    {
        var back = Quaternion.Conjugate(Object.Rotation);
        foreach (var part in RagdollPart.Person)
        {
            if (Object.FindBelow(part.Bone) is not { } bone)
                continue;
            parts.Add(part);
            colliders.Add(bone.Get<Collider>() ?? AddCollider(bone, part));
            rest.Add(new(Vector3.Transform(bone.Position - Object.Position, back), back * bone.Rotation));
            bodies.Add(AddBody(bone, part));
        }
        for (int i = 0; i < parts.Count; i++)
            if (IndexOf(parts[i].Parent) is >= 0 and int parent)
                bodies[i].JoinedTo = bodies[parent];
        lastPlaces = new Vector3[parts.Count];
        speeds = new Vector3[parts.Count];
        for (int i = 0; i < parts.Count; i++)
            lastPlaces[i] = bodies[i].Object.Position;
    }

    protected internal override void OnEnable() => World.System<PhysicsSystem>().Simulation.Add(this);

    protected internal override void OnDisable()
    {
        Hold();
        World.System<PhysicsSystem>().Simulation.Remove(this);
    }

    int IndexOf(string? bone) => parts.FindIndex(p => p.Bone == bone);

    Collider AddCollider(SceneObject bone, RagdollPart part)
    {
        bone.Layer = Layer;
        float length =
            part.Tip is not null && Object.FindBelow(part.Tip) is { } tip
                ? Vector3.Distance(tip.Position, bone.Position)
                : part.Length;
        var capsule = bone.Add<CapsuleCollider>();
        capsule.Radius = part.Radius;
        // The round ends reach a little into the neighbours, or shots would pass between two parts.
        capsule.Height = Math.Max(length + part.Radius, 2 * part.Radius);
        capsule.Center = new(0, length / 2, 0);
        return capsule;
    }

    Body AddBody(SceneObject bone, RagdollPart part)
    {
        var body = bone.Get<Body>() ?? bone.Add<Body>();
        body.IsKinematic = true;
        body.Ragdoll = this;
        body.Mass = part.Mass;
        body.MaxSpeed = FastestFall;
        return body;
    }

    /// <summary>Pushes one body part; the others are pulled along. Release first.</summary>
    public void Push(Collider part, Vector3 impulse, Vector3 point) =>
        part.Body?.AddForceAt(impulse, point, ForceMode.Impulse);

    /// <summary>Slows the fall down: 20 looks like slow motion, 100 stands still.</summary>
    public void SetDrag(float linear, float angular)
    {
        foreach (var body in bodies)
        {
            body.Drag = linear;
            body.AngularDrag = angular;
        }
    }

    public void SetLayer(int layer)
    {
        foreach (var collider in colliders)
            collider.Object.Layer = layer;
    }

    /// <summary>Whether shots and blasts find the body; a falling one still lands on the ground.</summary>
    public void SetColliders(bool on)
    {
        foreach (var collider in colliders)
            collider.Enabled = on;
    }
}
