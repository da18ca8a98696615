namespace Duskline.Engine;

/// <summary>
/// When a body makes which movement: parameters that code sets, and layers of states that answer to them.
/// </summary>
public sealed class AnimationController : Asset
{
    /// <summary>
    /// The model file that holds the clips. They fit every body whose bones have the same names.
    /// </summary>
    public Model? Clips;

    /// <summary>Name and kind: float, int, bool or trigger, or the value to start with.</summary>
    public Dictionary<string, string> Parameters = [];

    /// <summary>The first layer moves the whole body, later ones lie over it.</summary>
    public Dictionary<string, AnimationLayer> Layers = [];

    ControllerPlan? plan;
    internal ControllerPlan Plan => plan ??= new ControllerPlan(this);

    /// <summary>
    /// Clips, marks, states and parameters that are named but don't exist, and states out of reach.
    /// </summary>
    public IReadOnlyList<string> Faults => Plan.Faults;

    protected internal override IEnumerable<Fault> FindFaults() => Faults.Select(text => new Fault(text));
}

/// <summary>States of which one is shown at a time. The first one is the start.</summary>
public sealed class AnimationLayer
{
    /// <summary>Only these bones and all below them; empty = the whole body.</summary>
    public List<string> Mask = [];
    public float Weight = 1;

    /// <summary>Adds the movement to that of the layers below instead of replacing it.</summary>
    public bool Additive;

    /// <summary>Next states with conditions that hold in every state; tested first.</summary>
    public Dictionary<string, string> Any = [];
    public Dictionary<string, AnimationState> States = [];
}

/// <summary>One movement. Without a clip the layers below show through.</summary>
public sealed class AnimationState
{
    public string Clip = "";

    /// <summary>Blends <see cref="Clips"/> along this parameter.</summary>
    public string By = "";

    /// <summary>Value of the parameter and the clip that belongs to it, ascending.</summary>
    public Dictionary<string, string> Clips = [];
    public bool Loop,
        Mirror;
    public float Speed = 1;

    /// <summary>Parameters that multiply the speed, and that say where in the loop to begin (0..1).</summary>
    public string SpeedBy = "",
        OffsetBy = "";

    /// <summary>Seconds; cuts the clip or holds its last pose. 0 = as long as the clip.</summary>
    public float Length;

    /// <summary>Seconds to blend in.</summary>
    public float Fade = 0.15f;

    /// <summary>Second, or mark of the clip, and the operation to call.</summary>
    public Dictionary<string, string> Events = [];

    /// <summary>Next states with their conditions, tried in order.</summary>
    public Dictionary<string, string> To = [];
}
