namespace Duskline.Engine;

/// <summary>Something that happens at a moment of a clip: "shot", "step", "aimed".</summary>
public readonly record struct ClipMark(float Time, string Name);

/// <summary>
/// One movement of a skeleton, as evenly spaced poses. It fits every body with bones of these names.
/// </summary>
public sealed class AnimationClip
{
    public const int FramesPerSecond = 30;

    public required string Name { get; init; }

    /// <summary>Seconds.</summary>
    public required float Length { get; init; }
    public bool Loop { get; init; }

    /// <summary>Metres a second that the feet cover, 0 for a clip on the spot.</summary>
    public float GroundSpeed { get; init; }
    public ClipMark[] Marks { get; init; } = [];
    public required BoneTrack[] Tracks { get; init; }

    /// <summary>The same movement with left and right exchanged.</summary>
    public AnimationClip Mirrored => mirrored ??= Mirror();
    AnimationClip? mirrored;

    AnimationClip Mirror()
    {
        var clip = new AnimationClip
        {
            Name = Name,
            Length = Length,
            Loop = Loop,
            GroundSpeed = GroundSpeed,
            Marks = Marks,
            Tracks = Array.ConvertAll(Tracks, t => t.Mirror()),
        };
        clip.mirrored = this;
        return clip;
    }
}

/// <summary>The local turns, and for the pelvis the places, of one bone in one clip.</summary>
public sealed record BoneTrack(string Bone, Quaternion[] Rotations, Vector3[] Positions)
{
    internal BoneTrack Mirror() =>
        new(
            OtherSide(Bone),
            Array.ConvertAll(Rotations, q => new Quaternion(q.X, -q.Y, -q.Z, q.W)),
            Array.ConvertAll(Positions, p => new Vector3(-p.X, p.Y, p.Z))
        );

    static string OtherSide(string bone) =>
        bone.EndsWith(".L", StringComparison.Ordinal) ? bone[..^1] + "R"
        : bone.EndsWith(".R", StringComparison.Ordinal) ? bone[..^1] + "L"
        : bone;
}
