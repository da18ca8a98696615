namespace Duskline.Engine;

/// <summary>Makes the mixed sound heard, or lets time pass for it.</summary>
public interface ISoundDevice : IDisposable
{
    /// <summary>Once a frame, in real time.</summary>
    void Frame(double seconds);
}

/// <summary>For machines without a sound card, and tests: sounds still end on time.</summary>
public sealed class SilentDevice(VoiceMixer mixer) : ISoundDevice
{
    public void Frame(double seconds) => mixer.Skip(seconds);

    public void Dispose() { }
}

/// <summary>The sounds of one world. Runs in real time, also while the game is held.</summary>
public sealed class SoundSystem : IWorldSystem
{
    const float Silent = -80;

    /// <summary>Of the way to silence in a second, when the player has turned to another window.</summary>
    const float LeavesPerSecond = 4;

    readonly float[] decibels = new float[Enum.GetValues<SoundGroup>().Length];
    readonly List<AudioSource> playing = [];
    World world = null!;

    public VoiceMixer Voices { get; } = new();

    /// <summary>The desktop puts in the sound card.</summary>
    public ISoundDevice Device { get; set; }

    internal float SlowMotion { get; set; }

    /// <summary>1 while the window has the player's attention, 0 soon after it has lost it.</summary>
    public float Presence { get; private set; } = 1;

    /// <summary>Where the ears are, and what is right of them.</summary>
    internal Vector3 Ears { get; private set; }
    internal Vector3 RightHand { get; private set; } = Vector3.UnitX;

    /// <summary>What is heard now; tests read it.</summary>
    public IReadOnlyList<AudioSource> Playing => playing;

    bool IWorldSystem.OutlivesRestart => true;

    public SoundSystem() => Device = new SilentDevice(Voices);

    public void Attach(World world)
    {
        this.world = world;
        Array.Clear(decibels);
        SlowMotion = 0;
        world.On(Phase.Sound, Frame);
    }

    public float Decibels(SoundGroup group) => decibels[(int)group];

    public void SetDecibels(SoundGroup group, float value) =>
        decibels[(int)group] = Math.Clamp(value, Silent, 20);

    /// <summary>Factor for a sound of this group, Master included.</summary>
    internal float Gain(SoundGroup group)
    {
        float master = decibels[(int)SoundGroup.Master];
        float own = group == SoundGroup.Master ? 0 : decibels[(int)group];
        return group == SoundGroup.None ? 1
            : master <= Silent || own <= Silent ? 0
            : MathF.Pow(10, (master + own) / 20) * Presence;
    }

    internal void Add(AudioSource source)
    {
        if (!playing.Contains(source))
            playing.Add(source);
    }

    void Frame()
    {
        if (Camera.Main is { } camera)
            (Ears, RightHand) = (camera.Object.Position, camera.Object.Right);
        float seconds = world.clock.UnscaledDelta;
        Presence = Math.Clamp(Presence + (App.HasFocus ? 1 : -1) * LeavesPerSecond * seconds, 0, 1);
        for (int i = playing.Count - 1; i >= 0; i--)
            if (!playing[i].Hear(seconds))
                playing.RemoveAt(i);
        Device.Frame(seconds);
    }
}
