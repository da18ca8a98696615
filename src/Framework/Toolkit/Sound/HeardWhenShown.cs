namespace Duskline.Framework;

/// <summary>A sound that belongs to an effect: it is played each time the effect is switched on.</summary>
public sealed class HeardWhenShown : Component
{
    [Main]
    public KVR_AudioPlay? Sound;

    /// <summary>Seconds: what falls is heard when it lands.</summary>
    public float Delay;

    protected override void OnEnable()
    {
        if (Delay > 0)
            Later(nameof(Play), Delay, Play);
        else
            Play();
    }

    protected override void OnDisable() => CancelLater(nameof(Play));

    void Play() => Sound?.Play(Object);
}
