namespace Duskline.Engine;

public sealed partial class Animator
{
    BonePose pose = new(0, 0);

    /// <summary>One frame: time, changes of state, the pose, and then the events that it passed.</summary>
    internal void Play()
    {
        if (Ready() is not { } plan || layers.Length == 0)
            return;
        float seconds = (RealTime ? Clock.UnscaledDelta : Clock.Delta) * Speed;
        foreach (var layer in layers)
            layer.Advance(seconds, values, events);
        Evaluate();
        Write(plan.Skeleton);
        if (RootMotion)
        {
            var (step, turn) = layers[0].Way;
            Object.Translate(step);
            Object.LocalRotation *= turn;
        }
        RaiseEvents();
    }

    void Evaluate()
    {
        var body = layers[0];
        body.Evaluate(values);
        if (body.Share > 0)
            pose.Set(body.Shown);
        for (int i = 1; i < layers.Length; i++)
        {
            var layer = layers[i];
            if (layer.Weight <= 0)
                continue;
            layer.Evaluate(values);
            float share = layer.Share * Math.Min(layer.Weight, 1);
            if (layer.Layer.Additive)
                pose.Add(layer.Base, layer.Shown, share, layer.Layer.Mask);
            else
                pose.Blend(layer.Shown, share, layer.Layer.Mask);
        }
    }

    void Write(Skeleton skeleton)
    {
        for (int i = 0; i < bones.Length; i++)
        {
            if (!bones[i].Alive())
                continue;
            bones[i]!.LocalRotation = pose.Turns[i];
            if (restPlaces)
                bones[i]!.LocalPosition = rest[i];
        }
        for (int i = 0; i < skeleton.Placed.Length; i++)
            if (bones[skeleton.Placed[i]].Alive())
                bones[skeleton.Placed[i]]!.LocalPosition = pose.Places[i];
        restPlaces = false;
    }

    // Listeners see this frame's pose. They may switch the animator off; the events already passed come all
    // the same.
    void RaiseEvents()
    {
        for (int i = 0; i < events.Count && this.Alive(); i++)
            try
            {
                if (!ClipCall.Raise(Object, events[i]) && missing.Add((controller!, events[i].Operation)))
                    Log.Warning(
                        $"no component on or above {Object} has the operation {events[i].Operation}",
                        this
                    );
            }
            catch (Exception error)
            {
                World.Report(error, this);
            }
        events.Clear();
    }

    static readonly HashSet<(AnimationController, string)> missing = [];
}
