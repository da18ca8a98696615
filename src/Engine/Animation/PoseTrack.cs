namespace Duskline.Engine;

/// <summary>
/// A clip laid out for reading: all bones of a frame lie side by side, also those that stand still.
/// </summary>
sealed class PoseTrack
{
    readonly Quaternion[] turns;
    readonly Vector3[] places;
    readonly int bones,
        placed,
        last;
    public readonly AnimationClip Clip;

    /// <summary>
    /// The top node's own movement: the way that the whole body goes. None for a clip on the spot.
    /// </summary>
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
