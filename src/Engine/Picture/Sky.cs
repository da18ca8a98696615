namespace Duskline.Engine;

/// <summary>Colours of the sky and of the light that comes from everywhere, in linear values.</summary>
public sealed class SkyMaterial : Asset
{
    public Vector3 Zenith = new(0.10f, 0.20f, 0.42f);
    public Vector3 Middle = new(0.62f, 0.40f, 0.46f);
    public Vector3 HazeAway = new(0.27f, 0.245f, 0.37f);
    public Vector3 HazeAtSun = new(1.05f, 0.43f, 0.15f);
    public Vector3 FromAbove = new(0.26f, 0.34f, 0.54f);
    public Vector3 FromBelow = new(0.20f, 0.155f, 0.165f);
    public Vector3 Bounce = new(0.26f, 0.15f, 0.09f);
}

/// <summary>How the air hides what is far.</summary>
public enum FogMode
{
    /// <summary>Evening haze: violet, orange towards the sun, thinner above the roofs.</summary>
    Haze,
    Linear,
    Exponential,
    ExponentialSquared,
}

/// <summary>The air between the camera and what it sees.</summary>
public record struct FogSettings()
{
    public bool Enabled = true;
    public FogMode Mode = FogMode.Haze;
    public Color Color = new(0.5f, 0.5f, 0.5f);
    public float Density = 0.0125f;

    /// <summary>Metres in front of the camera where it begins, so that fights stay clear.</summary>
    public float Start = 13;
    public float End = 300;
}

/// <summary>Sky, fog and the light from everywhere.</summary>
public static class Sky
{
    static PictureSystem Here => PictureSystem.Here;

    public static SkyMaterial Material
    {
        get => Here.Sky;
        set => Here.Sky = value;
    }

    public static ref FogSettings Fog => ref Here.Fog;

    /// <summary>Takes the surrounding light from the sky shown now.</summary>
    public static void RefreshAmbient() => Here.Ambient = Here.Sky;
}
