namespace Duskline.Engine;

/// <summary>What a sound is part of; each group has its own loudness, all follow Master.</summary>
public enum SoundGroup
{
    /// <summary>Past all groups: no setting makes it quieter.</summary>
    None,
    Master,
    Music,
    SFX,
    UI,
    Ambience,
}

/// <summary>How a sound gets quieter with distance.</summary>
public enum Rolloff
{
    /// <summary>Half as loud at twice the distance, as in the open.</summary>
    Logarithmic,
    Linear,

    /// <summary>By the source's own curve, from 0 (here) to 1 (furthest).</summary>
    Custom,
}
