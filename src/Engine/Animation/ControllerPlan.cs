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
        // Enum.TryParse also takes numbers, so without the digit test "2" would become Bool
        // instead of a Float that starts at 2. Empty text fails the parse, so text[0] is not
        // reached.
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

    /// <summary>
    /// An empty name means that no parameter is wanted: it gives −1 without a fault, while an
    /// unknown name gives −1 and is reported for its user.
    /// </summary>
    public int Find(string parameter, string user)
    {
        if (parameter == "")
            return -1;
        int found = Find(parameter);
        if (found < 0)
            Faults.Add($"{user}: no parameter '{parameter}'");
        return found;
    }

    /// <summary>
    /// Users of the same clip and mirroring share one PoseTrack. A missing clip is not remembered,
    /// so each user that asks for it adds its own fault.
    /// </summary>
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
