namespace Duskline.Engine;

/// <summary>
/// Moves the bones below its object as its controller says. Switched off, the bones stay as they are and code
/// may move them.
/// </summary>
public sealed partial class Animator : Component
{
    [Authored]
    AnimationController? controller;

    /// <summary>0 freezes the pose.</summary>
    public float Speed = 1;

    /// <summary>Moves on while the game is held: for people on pages that lie over it.</summary>
    public bool RealTime;

    /// <summary>Clips that lead away from their start take the animator's own object along.</summary>
    public bool RootMotion;

    ControllerPlan? plan;
    LayerPlayer[] layers = [];
    readonly List<ClipEvent> events = [];

    /// <summary>The scene's bones in the order of the plan's skeleton, and their places at rest.</summary>
    SceneObject?[] bones = [];
    Vector3[] rest = [];
    bool restPlaces;

    public AnimationController? Controller
    {
        get => controller;
        set
        {
            if (controller == value)
                return;
            controller = value;
            plan = null;
        }
    }

    /// <summary>The bone, or any other object below, of that name.</summary>
    [LiveOrNull]
    public SceneObject? Bone(string name) => Object.FindBelow(name);

    /// <summary>Name of the state that a layer is in or blends to.</summary>
    public string State(int layer = 0) =>
        Ready() is not null && layer < layers.Length ? layers[layer].State?.Name ?? "" : "";

    public void SetLayerWeight(int index, float weight)
    {
        if (Ready() is not null && index >= 0 && index < layers.Length)
            layers[index].Weight = weight;
    }

    /// <summary>
    /// What is wrong with the controller on this very body: operations that no component has, too.
    /// </summary>
    public IEnumerable<string> Faults()
    {
        if (Ready() is not { } plan)
            return ["has no controller"];
        var missing = plan
            .Layers.SelectMany(l => l.States)
            .SelectMany(s => s.Events.Concat(s.Steps))
            .Where(e => !ClipCall.Exists(Object, e))
            .Select(e => $"no component on or above {Object} has the operation {e.Operation}");
        return plan.Faults.Concat(missing);
    }

    protected internal override void OnEnable()
    {
        restPlaces = true; // a ragdoll or a posed stance has moved them
        World.System<AnimationSystem>().Add(this);
    }

    protected internal override void OnDisable()
    {
        World.System<AnimationSystem>().Remove(this);
        if (!Object.Active && plan is not null)
            Restart(plan); // a soldier who comes back from the pool must not lie on the ground
    }

    /// <summary>The controller worked out and bound to this body, or null without one.</summary>
    ControllerPlan? Ready()
    {
        if (plan is not null || controller is null)
            return plan;
        plan = controller.Plan;
        values = new float[plan.Defaults.Length];
        layers = Array.ConvertAll(plan.Layers, l => new LayerPlayer(plan, l));
        pose = plan.Skeleton.Rest();
        Restart(plan);
        Bind(plan.Skeleton);
        return plan;
    }

    void Restart(ControllerPlan plan)
    {
        plan.Defaults.CopyTo(values, 0);
        foreach (var layer in layers)
        {
            layer.Weight = layer.Layer.Weight;
            layer.Start(values);
        }
    }

    void Bind(Skeleton skeleton)
    {
        bones = new SceneObject?[skeleton.Bones.Length];
        rest = new Vector3[bones.Length];
        Visit(Object);

        void Visit(SceneObject at)
        {
            int bone = skeleton.Find(at.Name);
            if (bone >= 0 && !bones[bone].Alive())
                (bones[bone], rest[bone]) = (at, at.LocalPosition);
            foreach (var child in at.Children)
                Visit(child);
        }
    }
}
