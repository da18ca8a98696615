namespace Duskline.Framework;

/// <summary>One piece of music and how it comes and goes.</summary>
public class KVRMusicManagerGroup
{
    /// <summary>What playing fades in to.</summary>
    public float Volume = 1;
    public float Pitch = 1;

    /// <summary>Seconds.</summary>
    public float FadeIn = 2;
    public float FadeOut = 2;

    /// <summary>Seconds before the fade-out begins.</summary>
    public float DelayTimeFadeOut;

    /// <summary>Playing starts the piece if it is not running; else it only makes it heard.</summary>
    public bool StartBeggining = true;
    public bool Loop = true;
    public Clip? Clip;

    /// <summary>Loaded on first use when no clip is held.</summary>
    [AssetKey(typeof(Clip))]
    public string ClipName = "";

    public SoundGroup Output = SoundGroup.Music;

    /// <summary>The fade-in begins.</summary>
    public SceneEvent PlayMusicImmediatelyEvent = new();

    /// <summary>Comes as long after playing as the fade-out would wait.</summary>
    public SceneEvent PlayMusicDelayEvent = new();
    public SceneEvent StopMusicEvent = new();

    /// <summary>The fade-out begins.</summary>
    public SceneEvent StopDelayStartMusicEvent = new();

    [State]
    public AudioSource? Source;

    [State]
    internal bool Loading;

    /// <summary>What was asked of it while it loads, in that order.</summary>
    [State]
    internal Action? Wishes;

    [State]
    internal Routine? Stopping;

    [State]
    internal Tween? Slowing;
}
