using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Duskline.Desktop;

/// <summary>One view's values as the shaders read them; the same order as in frame.glsl.</summary>
[StructLayout(LayoutKind.Sequential)]
struct FrameBlock
{
    public Matrix4x4 LookAndLens,
        Look,
        Light,
        OnShadow;
    public Vector4 Eye,
        Sun,
        SunColour,
        Above,
        Below,
        Bounce,
        BounceWay,
        Haze,
        HazeAway,
        HazeAtSun,
        Zenith,
        Middle,
        Heights,
        Picture;
    public Lamps LampPlace,
        LampColour;

    [InlineArray(PictureSystem.MostLamps)]
    public struct Lamps
    {
        Vector4 first;
    }

    /// <summary>From −1..1 to 0..1.</summary>
    static readonly Matrix4x4 intoPicture = Matrix4x4.CreateScale(0.5f) * Matrix4x4.CreateTranslation(new(0.5f));

    public static FrameBlock Of(PictureSystem picture, View view, float time)
    {
        var sky = picture.Sky;
        var around = picture.Ambient;
        var fog = picture.Fog;
        // A preview has light of its own; half of the street's is enough around it.
        float ambient = view.IsPreview ? 0.5f : 1;
        var fogColour = new Vector3(fog.Color.R * fog.Color.R, fog.Color.G * fog.Color.G, fog.Color.B * fog.Color.B);
        bool haze = fog.Mode == FogMode.Haze;
        float even = 0;
        Vector4 thickness = default;
        if (fog.Enabled && !view.IsPreview)
            (thickness, even) = Thickness(fog, view.Eye.Y);
        var block = new FrameBlock
        {
            LookAndLens = view.LookAndLens,
            Look = view.Look,
            Light = picture.Shadow.Light,
            OnShadow = view.Shadows ? picture.Shadow.Light * intoPicture : default,
            Eye = new(view.Eye, time),
            Sun = new(view.SunDirection, 0),
            SunColour = new(view.SunColour, 0),
            Above = new(around.FromAbove * ambient, 0),
            Below = new(around.FromBelow * ambient, 0),
            Bounce = new(around.Bounce * ambient, 0),
            BounceWay = new(Vector3.Normalize(new(-view.SunDirection.X, 0.15f, -view.SunDirection.Z)), 0),
            Haze = thickness,
            HazeAway = new(haze ? sky.HazeAway : fogColour, even),
            HazeAtSun = new(haze ? sky.HazeAtSun : fogColour, haze ? 0.97f : 1),
            Zenith = new(sky.Zenith, 0),
            Middle = new(sky.Middle, 0),
            Heights = new(picture.Heights.Corner, 1 / HeightView.Size, 0),
            Picture = new(view.Width, view.Height, 1f / picture.Detail.ShadowSize, view.Lamps.Count),
        };
        for (int i = 0; i < view.Lamps.Count; i++)
        {
            block.LampPlace[i] = new(view.Lamps[i].Position, view.Lamps[i].Range);
            block.LampColour[i] = new(view.Lamps[i].Colour, 0);
        }
        return block;
    }

    /// <summary>Numbers for the one formula of all fogs; it counts in powers of two.</summary>
    static (Vector4, float) Thickness(in FogSettings fog, float eye)
    {
        const float thinning = 0.05f; // evening haze thins above the roofs
        float density = fog.Density * MathF.Log2(MathF.E);
        return fog.Mode switch
        {
            FogMode.Haze => (new(density * MathF.Exp(-eye * thinning), thinning, 0, fog.Start), 0),
            FogMode.Linear => (new(0, 0, 0, fog.Start), 1 / Math.Max(fog.End - fog.Start, 0.01f)),
            FogMode.Exponential => (new(density, 0, 0, 0), 0),
            _ => (new(0, 0, density * fog.Density, 0), 0),
        };
    }
}
