namespace Duskline.Engine;

/// <summary>Loudness of the groups of sounds, in decibels: 0 = as made, −80 = silent.</summary>
public static class Mixer
{
    static SoundSystem System => World.Current.System<SoundSystem>();

    /// <summary>
    /// "GlobalVolume", "MusicVolume", "SFXVolume" or "AmbientVolume". False if there is no such setting.
    /// </summary>
    public static bool Set(string name, float decibels)
    {
        var group = GroupOf(name);
        if (group != SoundGroup.None)
            System.SetDecibels(group, decibels);
        return group != SoundGroup.None;
    }

    public static bool Get(string name, out float decibels)
    {
        var group = GroupOf(name);
        decibels = group == SoundGroup.None ? 0 : System.Decibels(group);
        return group != SoundGroup.None;
    }

    /// <summary>0 to 1: effects and ambience sink in pitch and get dull, music does not.</summary>
    public static float SlowMotion
    {
        get => System.SlowMotion;
        set => System.SlowMotion = Math.Clamp(value, 0, 1);
    }

    static SoundGroup GroupOf(string name) =>
        name switch
        {
            "GlobalVolume" => SoundGroup.Master,
            "MusicVolume" => SoundGroup.Music,
            "SFXVolume" => SoundGroup.SFX,
            "AmbientVolume" => SoundGroup.Ambience,
            _ => SoundGroup.None,
        };
}
