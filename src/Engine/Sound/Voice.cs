namespace Duskline.Engine;

/// <summary>What a voice does at the moment.</summary>
enum VoiceState
{
    Free,
    Playing,
    Paused,
}

/// <summary>One of the sounds that are mixed at the same time.</summary>
sealed class Voice
{
    public Clip Clip = null!;
    public VoiceState State;

    /// <summary>Grows with each sound, so that a source knows whether the voice is still its own.</summary>
    public int Serial;
    public bool Loop;

    /// <summary>Lower is more important.</summary>
    public int Priority;

    // Set by the game once a frame, reached smoothly by the mixer.
    public float Left;
    public float Right;
    public float Pitch = 1;

    /// <summary>1 = clear, towards 0 = dull.</summary>
    public float Clearness = 1;

    /// <summary>Fades out at this share of full loudness a block, then is free. 0 = plays on.</summary>
    public float Fading;

    double place;
    float share = 1;
    float leftNow;
    float rightNow;
    float leftMemory;
    float rightMemory;

    /// <summary>
    /// As loud as it still is: sounds die away evenly, and their files end where they have lost 48 dB.
    /// </summary>
    public float Loudness =>
        Fading > 0 ? 0
        : Loop ? leftNow + rightNow
        : (leftNow + rightNow) * MathF.Pow(0.004f, (float)(place / Clip.Frames));

    /// <summary>Switched off as soon as on: it must not be heard while it fades.</summary>
    public bool IsUnheard => place == 0;

    public void Begin(Clip clip, in VoiceSettings settings)
    {
        Clip = clip;
        Serial++;
        (Loop, Priority, Pitch, Clearness) = (
            settings.Loop,
            settings.Priority,
            settings.Pitch,
            settings.Clearness
        );
        Left = leftNow = settings.Left;
        Right = rightNow = settings.Right;
        (place, share, Fading, leftMemory, rightMemory) = (0, 1, 0, 0, 0);
        State = VoiceState.Playing;
    }

    /// <summary>Time passes without being heard.</summary>
    public void Skip(double seconds)
    {
        if (Fading > 0)
            State = VoiceState.Free;
        place += seconds * Clip.Rate * Pitch;
        if (place < Clip.Frames)
            return;
        if (Loop)
            place %= Clip.Frames;
        else
            State = VoiceState.Free;
    }

    /// <summary>Adds this voice to a block of left and right samples.</summary>
    public void MixInto(Span<float> block, int rate)
    {
        int frames = block.Length / 2;
        if (Clip.Samples is not { } samples)
        {
            // A tune that is still being decoded begins when it is ready, not in its middle.
            if (!Clip.IsDecoding)
                Skip((double)frames / rate);
            return;
        }
        const float loudest = 1 / 32768f;
        float shareTo = Math.Max(0, share - Fading);
        float leftTo = Left * shareTo;
        float rightTo = Right * shareTo;
        float leftStep = (leftTo - leftNow) / frames;
        float rightStep = (rightTo - rightNow) / frames;
        double step = (double)Pitch * Clip.Rate / rate;
        bool stereo = Clip.Channels == 2;
        int last = Math.Min(Clip.Frames, samples.Length / Clip.Channels) - 1;
        for (int i = 0; i < frames; i++)
        {
            int here = (int)place;
            if (here > last)
            {
                if (!Loop)
                {
                    State = VoiceState.Free;
                    return;
                }
                place -= last + 1;
                here = (int)place;
            }
            int next =
                here < last ? here + 1
                : Loop ? 0
                : here;
            float between = (float)(place - here);
            float left;
            float right;
            if (stereo)
            {
                left = samples[2 * here] + (samples[2 * next] - samples[2 * here]) * between;
                right = samples[2 * here + 1] + (samples[2 * next + 1] - samples[2 * here + 1]) * between;
            }
            else
                left = right = samples[here] + (samples[next] - samples[here]) * between;
            leftMemory += Clearness * (left - leftMemory);
            rightMemory += Clearness * (right - rightMemory);
            leftNow += leftStep;
            rightNow += rightStep;
            block[2 * i] += leftMemory * leftNow * loudest;
            block[2 * i + 1] += rightMemory * rightNow * loudest;
            place += step;
        }
        (leftNow, rightNow, share) = (leftTo, rightTo, shareTo);
        if (share == 0)
            State = VoiceState.Free;
    }
}

/// <summary>How a voice sounds: loudness at both ears, speed, dullness, and who gives way to whom.</summary>
readonly record struct VoiceSettings(
    float Left,
    float Right,
    float Pitch = 1,
    float Clearness = 1,
    bool Loop = false,
    int Priority = 128
);
