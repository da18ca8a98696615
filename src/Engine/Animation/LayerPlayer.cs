namespace Duskline.Engine;

/// <summary>One layer of one body: the state that it shows, and the one that it comes from.</summary>
sealed class LayerPlayer
{
    readonly ControllerPlan plan;
    public readonly LayerPlan Layer;
    public float Weight;

    /// <summary>What the layer shows now, and how much of it: states without a clip show nothing.</summary>
    public BonePose Shown;
    public float Share { get; private set; }

    /// <summary>What an additive layer's movement is measured from: the beginning of its clip.</summary>
    public readonly BonePose Base;

    StatePlayer now,
        former;
    float fade,
        fadeLength;

    /// <summary>
    /// A blend was interrupted: the new one comes from the pose that was shown at that moment.
    /// </summary>
    bool frozen;
    BonePose frozenPose;
    float frozenShare;
    readonly BonePose scratch;

    public LayerPlayer(ControllerPlan plan, LayerPlan layer)
    {
        (this.plan, Layer, Weight) = (plan, layer, layer.Weight);
        Shown = plan.Skeleton.Rest();
        frozenPose = plan.Skeleton.Rest();
        Base = plan.Skeleton.Rest();
        scratch = plan.Skeleton.Rest();
    }

    public StatePlan? State => now.State;

    public void Start(float[] values)
    {
        former = default;
        fadeLength = 0;
        now = Layer.States.Length > 0 ? new StatePlayer(Layer.States[0], values) : default;
    }

    /// <summary>
    /// Moves time on, notes the events that it passes, then changes the state at most once.
    /// </summary>
    public void Advance(float seconds, float[] values, List<ClipEvent> events)
    {
        if (now.State is null)
            return;
        if (fade < fadeLength)
        {
            former.Advance(seconds, values, events);
            fade += seconds;
        }
        now.Advance(seconds, values, events);
        if (!Leave(Layer.Any, values))
            Leave(now.State.Exits, values);
    }

    /// <summary>How far the clips led the whole body in the last frame.</summary>
    public (Vector3 Step, Quaternion Turn) Way
    {
        get
        {
            float share = fade < fadeLength && former.State is not null ? fade / fadeLength : 1;
            return share == 1
                ? (now.Step, now.Turn)
                : (Vector3.Lerp(former.Step, now.Step, share), Quaternion.Lerp(former.Turn, now.Turn, share));
        }
    }

    bool Leave(Exit[] exits, float[] values)
    {
        foreach (var exit in exits)
        {
            var next = Layer.States[exit.State];
            bool again = next == now.State;
            if (again && !exit.When.NeedsTrigger(plan.Kinds) || !exit.When.Use(values, plan.Kinds, now.Ended))
                continue;
            frozen = fade < fadeLength || again;
            if (frozen)
            {
                (Shown, frozenPose) = (frozenPose, Shown);
                frozenShare = Share;
            }
            former = now;
            now = new StatePlayer(next, values);
            (fade, fadeLength) = (0, next.Fade);
            return true;
        }
        return false;
    }

    /// <summary>Works out <see cref="Shown"/> and <see cref="Share"/>.</summary>
    public void Evaluate(float[] values)
    {
        Share = now.Read(Shown, scratch, Layer.Mask, values);
        if (Layer.Additive && Share > 0)
            now.State!.Tracks[0].Read(0, Base, Layer.Mask);
        if (fade >= fadeLength)
            return;
        float share = fade / fadeLength;
        share *= share * (3 - 2 * share);
        var from = frozenPose;
        float fromShare = frozenShare;
        if (!frozen)
            fromShare = former.Read(from, scratch, Layer.Mask, values);
        if (Share == 0)
            Shown.Set(from);
        else if (fromShare > 0)
            Shown.Blend(from, 1 - share, Layer.Mask);
        Share = fromShare + (Share - fromShare) * share;
    }
}
