using System.Globalization;

namespace Duskline.Engine;

/// <summary>A controller worked out once for all bodies that use it: names have become numbers.</summary>
sealed class ControllerPlan
{
    public readonly List<string> Faults = [];
    public readonly string[] Names;
    public readonly ParameterKind[] Kinds;
    public readonly float[] Defaults;
    public readonly Skeleton Skeleton;
    public readonly LayerPlan[] Layers;
    readonly Dictionary<string, int> parameters = [];
    readonly Dictionary<(string, bool), PoseTrack> tracks = [];
    readonly Model clips;

    public ControllerPlan(AnimationController controller)
    {
        clips = controller.Clips ?? new Model([], [], []);
        if (controller.Clips is null)
            Faults.Add("names no clips");
        Skeleton = new Skeleton(clips);
        Names = [.. controller.Parameters.Keys];
        Kinds = new ParameterKind[Names.Length];
        Defaults = new float[Names.Length];
        for (int i = 0; i < Names.Length; i++)
        {
            parameters[Names[i]] = i;
            (Kinds[i], Defaults[i]) = Parameter(Names[i], controller.Parameters[Names[i]]);
        }
        Layers = [.. controller.Layers.Select(l => new LayerPlan(l.Key, l.Value, this))];
    }

    (ParameterKind, float) Parameter(string name, string text)
    {
        if (Enum.TryParse<ParameterKind>(text, true, out var kind) && !char.IsDigit(text[0]))
            return (kind, 0);
        if (bool.TryParse(text, out bool on))
            return (ParameterKind.Bool, on ? 1 : 0);
        if (float.TryParse(text, CultureInfo.InvariantCulture, out float value))
            return (ParameterKind.Float, value);
        Faults.Add($"parameter {name}: '{text}' is none of float, int, bool, trigger or a value");
        return (ParameterKind.Float, 0);
    }

    /// <summary>The parameter's number, or −1.</summary>
    public int Find(string parameter) => parameters.GetValueOrDefault(parameter, -1);

    public int Find(string parameter, string user)
    {
        if (parameter == "")
            return -1;
        int found = Find(parameter);
        if (found < 0)
            Faults.Add($"{user}: no parameter '{parameter}'");
        return found;
    }

    public PoseTrack? Track(string name, bool mirror, string user)
    {
        if (tracks.TryGetValue((name, mirror), out var track))
            return track;
        if (clips.Clip(name) is not { } clip)
        {
            Faults.Add($"{user}: no clip '{name}'");
            return null;
        }
        return tracks[(name, mirror)] = new PoseTrack(mirror ? clip.Mirrored : clip, Skeleton);
    }
}

sealed class LayerPlan
{
    public readonly string Name;
    public readonly float Weight;
    public readonly bool Additive;
    public readonly BoneMask Mask;
    public readonly StatePlan[] States;
    public readonly Exit[] Any;

    public LayerPlan(string name, AnimationLayer from, ControllerPlan plan)
    {
        (Name, Weight, Additive) = (name, from.Weight, from.Additive);
        foreach (var bone in from.Mask)
            if (plan.Skeleton.Find(bone) < 0)
                plan.Faults.Add($"{name}: no clip moves a bone '{bone}'");
        Mask = plan.Skeleton.Mask(from.Mask);
        string[] names = [.. from.States.Keys];
        States = [.. from.States.Select(s => new StatePlan($"{name}/{s.Key}", s.Key, s.Value, plan))];
        Any = Exits(from.Any, name, names, plan);
        for (int i = 0; i < names.Length; i++)
            States[i].Exits = Exits(from.States[names[i]].To, $"{name}/{names[i]}", names, plan);
        if (States.Length == 0)
            plan.Faults.Add($"{name}: has no states");
        else
            ReportUnreachable(plan);
    }

    static Exit[] Exits(Dictionary<string, string> to, string user, string[] names, ControllerPlan plan)
    {
        var exits = new List<Exit>();
        foreach (var (target, text) in to)
        {
            int state = Array.IndexOf(names, target);
            if (state < 0)
                plan.Faults.Add($"{user}: no state '{target}'");
            else
                exits.Add(new(state, Condition.Parse(text, p => plan.Find(p, user))));
        }
        return [.. exits];
    }

    void ReportUnreachable(ControllerPlan plan)
    {
        var reached = new HashSet<int>();
        Visit(0);
        foreach (var exit in Any)
            Visit(exit.State);
        for (int i = 0; i < States.Length; i++)
            if (!reached.Contains(i))
                plan.Faults.Add($"{Name}/{States[i].Name}: nothing leads to this state");

        void Visit(int state)
        {
            if (!reached.Add(state))
                return;
            foreach (var exit in States[state].Exits)
                Visit(exit.State);
        }
    }
}

readonly record struct Exit(int State, Condition When);

/// <summary>An operation to call at a moment of a state; for steps the moment is a share of the stride.</summary>
readonly record struct ClipEvent(float Time, string Operation, string? Constant);

sealed class StatePlan
{
    public readonly string Name;

    /// <summary>Empty: the layers below show through. Several: blended along <see cref="By"/>.</summary>
    public readonly PoseTrack[] Tracks;
    public readonly float[] Keys;
    public readonly int By,
        SpeedBy,
        OffsetBy;
    public readonly bool Loop;
    public readonly float Speed,
        Length,
        Fade;

    /// <summary>In order of time. Those of steps follow the feet, however fast they move.</summary>
    public readonly ClipEvent[] Events,
        Steps;
    public Exit[] Exits = [];

    public StatePlan(string path, string name, AnimationState from, ControllerPlan plan)
    {
        Name = name;
        By = plan.Find(from.By, path);
        SpeedBy = plan.Find(from.SpeedBy, path);
        OffsetBy = plan.Find(from.OffsetBy, path);
        var tracks = new List<PoseTrack>();
        var keys = new List<float>();
        if (from.Clip != "" && plan.Track(from.Clip, from.Mirror, path) is { } only)
            (tracks, keys) = ([only], [0]);
        foreach (var (key, clip) in from.Clips)
        {
            if (!float.TryParse(key, CultureInfo.InvariantCulture, out float value) || keys.Count > 0 && value <= keys[^1])
                plan.Faults.Add($"{path}: clips need ascending numbers, not '{key}'");
            else if (plan.Track(clip, from.Mirror, path) is { } track)
            {
                tracks.Add(track);
                keys.Add(value);
            }
        }
        if (tracks.Count > 1 && By < 0)
        {
            plan.Faults.Add($"{path}: several clips need 'by'");
            tracks.RemoveRange(1, tracks.Count - 1);
        }
        (Tracks, Keys) = ([.. tracks], [.. keys]);
        (Speed, Fade) = (from.Speed, from.Fade);
        var first = Tracks.Length > 0 ? Tracks[0].Clip : null;
        Length = Math.Max(from.Length > 0 ? from.Length : first?.Length ?? 0, 0.001f);
        Loop = from.Loop || from.Length <= 0 && first?.Loop == true;

        var events = new List<ClipEvent>();
        var steps = new List<ClipEvent>();
        foreach (var (moment, call) in from.Events)
            Place(moment, call, path, events, steps, plan);
        Events = [.. events.OrderBy(e => e.Time)];
        Steps = [.. steps.OrderBy(e => e.Time)];
    }

    void Place(
        string moment,
        string call,
        string path,
        List<ClipEvent> events,
        List<ClipEvent> steps,
        ControllerPlan plan
    )
    {
        int open = call.IndexOf('(');
        string operation = open < 0 ? call : call[..open];
        string? constant = open < 0 ? null : call[(open + 1)..].TrimEnd(')').Trim();
        if (constant == "")
            constant = null;
        if (float.TryParse(moment, CultureInfo.InvariantCulture, out float time))
        {
            if (time > Length)
                plan.Faults.Add($"{path}: {call} at {time} lies behind the end at {Length}");
            events.Add(new(Math.Min(time, Length), operation, constant));
            return;
        }
        bool found = false;
        foreach (var track in Tracks)
        {
            bool walks = Tracks.Length > 1 && track.Clip.GroundSpeed != 0;
            if (found && walks)
                break; // all strides are in step: the marks of one are enough
            foreach (var mark in track.Clip.Marks)
            {
                if (mark.Name != moment)
                    continue;
                found = true;
                if (walks)
                    steps.Add(new(mark.Time / track.Clip.Length, operation, constant));
                else
                    events.Add(new(Math.Min(mark.Time, Length), operation, constant));
            }
        }
        if (!found)
            plan.Faults.Add($"{path}: no clip has a mark '{moment}'");
    }
}
