namespace Duskline.Framework;

/// <summary>What the player hears and feels at one moment; events of content play it.</summary>
public sealed class Cue : Component
{
    [Main]
    public KVR_AudioPlay? Sound;

    /// <summary>None: only a sound.</summary>
    public HapticType? Haptic;

    public void Play()
    {
        Sound?.Play(null);
        if (Haptic is { } kind)
            KVR_HapticManager.Instance.OrNull()?.PlayHaptic(kind, 1);
    }
}
