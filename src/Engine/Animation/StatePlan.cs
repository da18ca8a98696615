using System.Globalization;

namespace Duskline.Engine;

/// <summary>
/// An operation to call at a moment of a state; for steps the moment is a share of the stride.
/// </summary>
readonly record struct ClipEvent(float Time, string Operation, string? Constant);

/// <summary>A state of a controller, worked out.</summary>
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
            bool number = float.TryParse(key, CultureInfo.InvariantCulture, out float value);
            if (!number || keys.Count > 0 && value <= keys[^1])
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
