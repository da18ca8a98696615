namespace Duskline.Engine;

/// <summary>One run through a state: how far it has come.</summary>
struct StatePlayer
{
    /// <summary>A rate of fire that was divided by zero must not fire for ever.</summary>
    const float FastestPlay = 1000;

    public readonly StatePlan? State;
    float time;

    /// <summary>Share of a double step; all walking clips of a blend keep in step.</summary>
    float stride;
    bool fresh;

    /// <summary>How far the clip led the whole body in the last frame.</summary>
    public Vector3 Step { get; private set; }
    public Quaternion Turn { get; private set; } = Quaternion.Identity;

    /// <summary>The clip has played through at least once.</summary>
    public bool Ended { get; private set; }

    public StatePlayer(StatePlan state, float[] values)
    {
        State = state;
        if (state.OffsetBy >= 0)
            time = state.Length * (values[state.OffsetBy] - MathF.Floor(values[state.OffsetBy]));
        fresh = true;
    }

    public void Advance(float seconds, float[] values, List<ClipEvent> events)
    {
        var state = State!;
        seconds *= Math.Min(state.Speed * (state.SpeedBy < 0 ? 1 : values[state.SpeedBy]), FastestPlay);
        (Step, Turn) = (Vector3.Zero, Quaternion.Identity);
        if (!(seconds > 0)) // a speed that is no number, too
            return;
        float before = time;
        Ended |= Pass(ref time, seconds, state.Length, state.Loop, state.Events, events);
        if (state.Tracks.Length == 1)
            Lead(state.Tracks[0], before, state.Length);
        else if (state.Tracks.Length > 1)
        {
            float strides = seconds * StridesPerSecond(values[state.By]);
            if (strides > 0)
                Pass(ref stride, strides, 1, true, state.Steps, events);
        }
        fresh = false;
    }

    void Lead(PoseTrack track, float before, float length)
    {
        if (time >= before)
        {
            (Step, Turn) = track.Way(before, time);
            return;
        }
        var (end, turn) = track.Way(before, length); // round the loop: to the end, and on from the start
        var (start, rest) = track.Way(0, time);
        (Step, Turn) = (end + Vector3.Transform(start, turn), turn * rest);
    }

    /// <summary>
    /// Moves on and notes every event on the way, those of several rounds too. True when the end was met.
    /// </summary>
    readonly bool Pass(ref float at, float by, float length, bool loop, ClipEvent[] all, List<ClipEvent> met)
    {
        // An event at the very start belongs to the first frame.
        float from = fresh ? MathF.BitDecrement(at) : at;
        float to = at + by;
        bool ended = to >= length;
        while (loop && to >= length)
        {
            Note(all, from, length, met);
            to -= length;
            from = float.NegativeInfinity;
        }
        at = Math.Min(to, length);
        Note(all, from, at, met);
        return ended;
    }

    static void Note(ClipEvent[] all, float after, float until, List<ClipEvent> passed)
    {
        foreach (var e in all)
            if (e.Time > after && e.Time <= until)
                passed.Add(e);
    }

    /// <summary>Feet keep their speed over the ground between two clips and beyond the fastest one.</summary>
    readonly float StridesPerSecond(float value)
    {
        var state = State!;
        var (a, b, share) = Neighbours(value);
        float weight = 0,
            strides = 0;
        Count(a, 1 - share);
        Count(b, share);
        if (weight <= 0)
            return 0;
        float beyond = state.Keys[^1] > 0 ? Math.Max(value / state.Keys[^1], 1) : 1;
        return strides / weight * beyond;

        void Count(int track, float w)
        {
            var clip = state.Tracks[track].Clip;
            if (clip.GroundSpeed == 0)
                return;
            weight += w;
            strides += w / clip.Length;
        }
    }

    readonly (int A, int B, float Share) Neighbours(float value)
    {
        var keys = State!.Keys;
        int b = 0;
        while (b < keys.Length && keys[b] < value)
            b++;
        if (b == 0)
            return (0, 0, 0);
        if (b == keys.Length)
            return (b - 1, b - 1, 0);
        return (b - 1, b, (value - keys[b - 1]) / (keys[b] - keys[b - 1]));
    }

    /// <summary>Writes the pose. The result is 0 if the state has none.</summary>
    public readonly float Read(BonePose into, BonePose scratch, BoneMask mask, float[] values)
    {
        var state = State!;
        if (state.Tracks.Length == 0)
            return 0;
        if (state.Tracks.Length == 1)
        {
            state.Tracks[0].Read(time, into, mask);
            return 1;
        }
        var (a, b, share) = Neighbours(values[state.By]);
        ReadOne(state.Tracks[a], into, mask);
        if (share > 0)
        {
            ReadOne(state.Tracks[b], scratch, mask);
            into.Blend(scratch, share, mask);
        }
        return 1;
    }

    readonly void ReadOne(PoseTrack track, BonePose into, BoneMask mask)
    {
        var clip = track.Clip;
        float at = clip.GroundSpeed != 0 ? stride * clip.Length : clip.Loop ? time % clip.Length : time;
        track.Read(at, into, mask);
    }
}
