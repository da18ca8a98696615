namespace Duskline.Engine;

/// <summary>The turns of a skeleton's bones at one moment, and the places of those few that also move (the pelvis).</summary>
sealed class BonePose(int bones, int placed)
{
    public readonly Quaternion[] Turns = new Quaternion[bones];
    public readonly Vector3[] Places = new Vector3[placed];

    public void Set(BonePose other)
    {
        other.Turns.CopyTo(Turns, 0);
        other.Places.CopyTo(Places, 0);
    }

    /// <summary>Moves these bones towards another pose.</summary>
    public void Blend(BonePose to, float share, BoneMask mask)
    {
        if (share <= 0)
            return;
        foreach (int i in mask.Turned)
            Turns[i] = Quaternion.Lerp(Turns[i], to.Turns[i], share);
        foreach (int i in mask.Placed)
            Places[i] = Vector3.Lerp(Places[i], to.Places[i], share);
    }

    /// <summary>Adds the way from one pose to another on top of this one.</summary>
    public void Add(BonePose from, BonePose to, float share, BoneMask mask)
    {
        if (share <= 0)
            return;
        foreach (int i in mask.Turned)
        {
            var turn = Quaternion.Conjugate(from.Turns[i]) * to.Turns[i];
            Turns[i] *= Quaternion.Lerp(Quaternion.Identity, turn, share);
        }
        foreach (int i in mask.Placed)
            Places[i] += (to.Places[i] - from.Places[i]) * share;
    }
}

/// <summary>The bones that a layer moves, as numbers in a <see cref="BonePose"/>.</summary>
sealed record BoneMask(int[] Turned, int[] Placed);

/// <summary>A clip laid out for reading: all bones of a frame lie side by side, also those that stand still.</summary>
sealed class PoseTrack
{
    readonly Quaternion[] turns;
    readonly Vector3[] places;
    readonly int bones,
        placed,
        last;
    public readonly AnimationClip Clip;

    /// <summary>The top node's own movement: the way that the whole body goes. None for a clip on the spot.</summary>
    readonly BoneTrack? way;

    public PoseTrack(AnimationClip clip, Skeleton skeleton)
    {
        Clip = clip;
        (bones, placed) = (skeleton.Bones.Length, skeleton.Placed.Length);
        int frames = 1;
        foreach (var track in clip.Tracks)
            frames = Math.Max(frames, Math.Max(track.Rotations.Length, track.Positions.Length));
        last = frames - 1;
        turns = new Quaternion[frames * bones];
        places = new Vector3[frames * placed];
        for (int i = 0; i < turns.Length; i++)
            turns[i] = skeleton.Bones[i % bones].Rotation;
        for (int i = 0; i < places.Length; i++)
            places[i] = skeleton.Bones[skeleton.Placed[i % placed]].Position;
        way = Array.Find(clip.Tracks, t => skeleton.IsTop(t.Bone));
        foreach (var track in clip.Tracks)
        {
            int bone = skeleton.Find(track.Bone);
            if (bone < 0)
                continue;
            for (int f = 0; f < track.Rotations.Length; f++)
                turns[f * bones + bone] = track.Rotations[f];
            int place = Array.IndexOf(skeleton.Placed, bone);
            for (int f = 0; f < track.Positions.Length; f++)
                places[f * placed + place] = track.Positions[f];
        }
    }

    /// <summary>The way from one time to another, seen by the body at the first.</summary>
    public (Vector3 Step, Quaternion Turn) Way(float from, float to)
    {
        if (way is null)
            return (Vector3.Zero, Quaternion.Identity);
        var back = Quaternion.Conjugate(TurnAt(from));
        return (Vector3.Transform(PlaceAt(to) - PlaceAt(from), back), back * TurnAt(to));
    }

    Vector3 PlaceAt(float time)
    {
        var places = way!.Positions;
        if (places.Length == 0)
            return Vector3.Zero;
        var (a, b, share) = Frames(time, places.Length - 1);
        return Vector3.Lerp(places[a], places[b], share);
    }

    Quaternion TurnAt(float time)
    {
        var turns = way!.Rotations;
        if (turns.Length == 0)
            return Quaternion.Identity;
        var (a, b, share) = Frames(time, turns.Length - 1);
        return Quaternion.Lerp(turns[a], turns[b], share);
    }

    static (int A, int B, float Share) Frames(float time, int last)
    {
        float at = Math.Clamp(time * AnimationClip.FramesPerSecond, 0, last);
        int a = Math.Min((int)at, Math.Max(last - 1, 0));
        return (a, Math.Min(a + 1, last), at - a);
    }

    /// <summary>The pose at a time within the clip; outside it the first or last one.</summary>
    public void Read(float time, BonePose into, BoneMask mask)
    {
        var (frame, next, share) = Frames(time, last);
        foreach (int i in mask.Turned)
            into.Turns[i] = Quaternion.Lerp(turns[frame * bones + i], turns[next * bones + i], share);
        foreach (int i in mask.Placed)
            into.Places[i] = Vector3.Lerp(places[frame * placed + i], places[next * placed + i], share);
    }
}

/// <summary>All bones that any clip of a model moves, parents first, in their rest pose.</summary>
sealed class Skeleton
{
    public readonly ModelNode[] Bones;

    /// <summary>Bones that clips also move from their place.</summary>
    public readonly int[] Placed;
    readonly ModelNode[] nodes;

    public Skeleton(Model clips)
    {
        nodes = clips.Nodes;
        var turned = new HashSet<string>();
        var placed = new HashSet<string>();
        foreach (var clip in clips.Clips)
        foreach (var track in clip.Tracks)
        {
            turned.Add(track.Bone);
            if (track.Positions.Length > 0)
                placed.Add(track.Bone);
        }
        Bones = [.. nodes.Where(n => n.Parent >= 0 && turned.Contains(n.Name))];
        Placed = [.. Enumerable.Range(0, Bones.Length).Where(i => placed.Contains(Bones[i].Name))];
    }

    public BonePose Rest()
    {
        var pose = new BonePose(Bones.Length, Placed.Length);
        for (int i = 0; i < Bones.Length; i++)
            pose.Turns[i] = Bones[i].Rotation;
        for (int i = 0; i < Placed.Length; i++)
            pose.Places[i] = Bones[Placed[i]].Position;
        return pose;
    }

    public bool IsTop(string node) => Array.Exists(nodes, n => n.Parent < 0 && n.Name == node);

    public int Find(string bone) => Array.FindIndex(Bones, b => b.Name == bone);

    /// <summary>These bones and all below them; none named = all.</summary>
    public BoneMask Mask(List<string> tops)
    {
        bool Inside(ModelNode node) =>
            tops.Count == 0 || tops.Contains(node.Name) || node.Parent >= 0 && Inside(nodes[node.Parent]);
        int[] turned = [.. Enumerable.Range(0, Bones.Length).Where(i => Inside(Bones[i]))];
        return new(turned, [.. Enumerable.Range(0, Placed.Length).Where(i => Inside(Bones[Placed[i]]))]);
    }
}
