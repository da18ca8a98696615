using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Duskline.Desktop;

/// <summary>One view's values as the shaders read them; the same order as in frame.glsl.</summary>
[StructLayout(LayoutKind.Sequential)]
struct FrameBlock
{
    public Matrix4x4 LookAndLens,
        Look,
        Light;
    public Vector4 Eye,
        Sun,
        SunColour,
        Above,
        Below,
        Bounce,
        Haze,
        HazeAway,
        HazeAtSun,
        Zenith,
        Middle,
        Heights,
        Picture,
        Options;
    public Lamps LampPlace,
        LampColour;

    [InlineArray(PictureSystem.MostLamps)]
    public struct Lamps
    {
        Vector4 first;
    }

    public static FrameBlock Of(PictureSystem picture, View view, Renderer.Settings settings, float time)
    {
        var sky = picture.Sky;
        var around = picture.Ambient;
        var fog = picture.Fog;
        // A preview has light of its own; half of the street's is enough around it.
        float ambient = view.IsPreview ? 0.5f : 1;
        var fogColour = new Vector3(fog.Color.R * fog.Color.R, fog.Color.G * fog.Color.G, fog.Color.B * fog.Color.B);
        bool haze = fog.Mode == FogMode.Haze;
        var block = new FrameBlock
        {
            LookAndLens = view.LookAndLens,
            Look = view.Look,
            Light = picture.Shadow.Light,
            Eye = new(view.Eye, time),
            Sun = new(view.SunDirection, 0),
            SunColour = new(view.SunColour, 0),
            Above = new(around.FromAbove * ambient, 0),
            Below = new(around.FromBelow * ambient, 0),
            Bounce = new(around.Bounce * ambient, 0),
            Haze = new(fog.Density, 0.05f, 0, fog.Start),
            HazeAway = new(haze ? sky.HazeAway : fogColour, (int)fog.Mode),
            HazeAtSun = new(haze ? sky.HazeAtSun : fogColour, fog.End),
            Zenith = new(sky.Zenith, 0),
            Middle = new(sky.Middle, 0),
            Heights = new(picture.Heights.Corner, 1 / HeightView.Size, view.IsPreview ? 1 : 0),
            Picture = new(view.Width, view.Height, 1f / picture.Detail.ShadowSize, view.Lamps.Count),
            Options = new(
                view.Shadows ? settings.SoftShadows ? 2 : 1 : 0,
                !view.IsPreview && fog.Enabled ? 1 : 0,
                view.IsPreview ? 0 : 1,
                view.IsPreview ? 0 : 1
            ),
        };
        for (int i = 0; i < view.Lamps.Count; i++)
        {
            block.LampPlace[i] = new(view.Lamps[i].Position, view.Lamps[i].Range);
            block.LampColour[i] = new(view.Lamps[i].Colour, 0);
        }
        return block;
    }
}
