namespace Duskline.Engine;

/// <summary>
/// Adds all voices up. A device asks it for samples from its own thread, so music plays on while a level
/// loads.
/// </summary>
public sealed class VoiceMixer
{
    /// <summary>Samples a second.</summary>
    public const int Rate = 48_000;
    const int MostHeard = 40;

    /// <summary>Room for voices that are just fading out to make room for others.</summary>
    const int Spare = 8;

    /// <summary>
    /// Share of full loudness that a stopped voice loses in a block of 10 ms: it must not click.
    /// </summary>
    const float StopFade = 1;
    const float CrowdFade = 0.08f;

    readonly Lock gate = new();
    readonly Voice[] voices = [.. Enumerable.Range(0, MostHeard + Spare).Select(_ => new Voice())];
    readonly Limiter limiter = new();

    internal Voice? Play(Clip clip, in VoiceSettings settings)
    {
        lock (gate)
        {
            if (!ThinOut(clip, settings.Left + settings.Right))
                return null;
            if (CountHeard() >= MostHeard && !MakeRoom(settings.Priority))
                return null;
            foreach (var voice in voices)
                if (voice.State == VoiceState.Free)
                {
                    voice.Begin(clip, settings);
                    return voice;
                }
            return null;
        }
    }

    /// <summary>A clip may end in this very moment: its voice is free then, not paused.</summary>
    internal void Pause(Voice voice)
    {
        lock (gate)
            if (voice.State == VoiceState.Playing)
                voice.State = VoiceState.Paused;
    }

    internal void Stop(Voice voice)
    {
        lock (gate)
            if (voice.State == VoiceState.Paused || voice.IsUnheard)
                voice.State = VoiceState.Free;
            else
                voice.Fading = StopFade;
    }

    int CountHeard()
    {
        int number = 0;
        foreach (var voice in voices)
            if (voice.State != VoiceState.Free && voice.Fading == 0)
                number++;
        return number;
    }

    /// <summary>
    /// Too many of one clip: the quietest fades, or what is far away would cut off what is near. False if that is
    /// the new one.
    /// </summary>
    bool ThinOut(Clip clip, float loudness)
    {
        Voice? quietest = null;
        int number = 0;
        foreach (var voice in voices)
            if (voice.State == VoiceState.Playing && voice.Clip == clip && !voice.Loop && voice.Fading == 0)
            {
                number++;
                if (quietest is null || voice.Loudness < quietest.Loudness)
                    quietest = voice;
            }
        if (number < clip.MostAtOnce)
            return true;
        if (quietest!.Loudness > loudness)
            return false;
        quietest.Fading = CrowdFade;
        return true;
    }

    /// <summary>The quietest of equal or lower rank goes, never a loop.</summary>
    bool MakeRoom(int priority)
    {
        Voice? quietest = null;
        foreach (var voice in voices)
            if (
                voice.State != VoiceState.Free
                && voice.Fading == 0
                && !voice.Loop
                && voice.Priority >= priority
                && (quietest is null || voice.Loudness < quietest.Loudness)
            )
                quietest = voice;
        if (quietest is null)
            return false;
        quietest.Fading = StopFade;
        return true;
    }

    /// <summary>Fills the span with the next samples: left, right, left, right. Any thread.</summary>
    public void Render(Span<float> samples)
    {
        samples.Clear();
        // Fades are counted in blocks of 10 ms, whatever the device asks for at once.
        const int block = Rate / 100 * 2;
        lock (gate)
            for (int from = 0; from < samples.Length; from += block)
            {
                var part = samples.Slice(from, Math.Min(block, samples.Length - from));
                foreach (var voice in voices)
                    if (voice.State == VoiceState.Playing)
                        voice.MixInto(part, Rate);
                limiter.Apply(part);
            }
    }

    /// <summary>Lets time pass unheard, where there is no device.</summary>
    public void Skip(double seconds)
    {
        lock (gate)
            foreach (var voice in voices)
                if (voice.State == VoiceState.Playing)
                    voice.Skip(seconds);
    }
}

/// <summary>Keeps the sum below full scale: six shots at once are loud, not torn.</summary>
sealed class Limiter
{
    const float Ceiling = 0.95f;
    const float RecoverySeconds = 0.15f;
    const int Ramp = 48;

    float gain = 1;

    public void Apply(Span<float> block)
    {
        float peak = 0;
        int firstLoud = -1;
        for (int i = 0; i < block.Length; i++)
        {
            float level = MathF.Abs(block[i]);
            peak = Math.Max(peak, level);
            if (firstLoud < 0 && level > Ceiling)
                firstLoud = i / 2;
        }
        float needed = peak > Ceiling ? Ceiling / peak : 1;
        int frames = block.Length / 2;
        float recovery = Math.Min(1, frames / (VoiceMixer.Rate * RecoverySeconds));
        float from = gain;
        gain = needed < gain ? needed : gain + (needed - gain) * recovery;
        if (from == 1 && gain == 1)
            return;
        // It must be down before the peak comes.
        float ramp = gain < from && firstLoud >= 0 ? Math.Clamp(firstLoud, 1, Ramp) : Ramp;
        for (int i = 0; i < frames; i++)
        {
            float now = firstLoud == 0 && gain < from ? gain : from + (gain - from) * Math.Min(1, i / ramp);
            block[2 * i] = Math.Clamp(block[2 * i] * now, -1, 1);
            block[2 * i + 1] = Math.Clamp(block[2 * i + 1] * now, -1, 1);
        }
    }
}
