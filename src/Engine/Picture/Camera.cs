namespace Duskline.Engine;

/// <summary>What a camera shows where nothing stands.</summary>
public enum Background
{
    Sky,
    Colour,
}

/// <summary>An eye into the world. Several may draw in one frame, to the window or into a texture.</summary>
public sealed class Camera : Component
{
    /// <summary>Height of the view in degrees.</summary>
    public float Fov = 50;

    /// <summary>
    /// The height of what one really sees. In windows higher than wide the view opens, or who stands at the
    /// side of the picture would be lost.
    /// </summary>
    public float SeenFov
    {
        get
        {
            float aspect = Width / Height;
            return Target is not null || aspect >= NarrowestAspect
                ? Fov
                : 360 / MathF.PI * MathF.Atan(MathF.Tan(Fov * MathF.PI / 360) * NarrowestAspect / aspect);
        }
    }

    /// <summary>Width by height; narrower windows show the width that one of this shape would.</summary>
    const float NarrowestAspect = 0.96f;

    /// <summary>Degrees that an eye behind a rifle sees; a telescope shows fewer.</summary>
    const float PlainFov = 45;

    /// <summary>How much larger things look through a telescope.</summary>
    internal float Magnification =>
        Math.Max(1, MathF.Tan(PlainFov * MathF.PI / 360) / MathF.Tan(SeenFov * MathF.PI / 360));

    /// <summary>Lower ones draw first.</summary>
    public int Order;
    public Layers Layers = new(~(1u << PictureLayers.Preview));

    /// <summary>None = the window.</summary>
    [State]
    public RenderTarget? Target;
    public Background Clear;
    public Color Color = new(0, 0, 0, 0);
    public float Near = 0.1f;
    public float Far = 320;

    /// <summary>The one with the tag "MainCamera".</summary>
    [LiveOrNull]
    public static Camera? Main
    {
        get
        {
            foreach (var camera in PictureSystem.Here.Cameras)
                if (camera.Object.Tag == "MainCamera")
                    return camera;
            return null;
        }
    }

    protected internal override void OnEnable() => PictureSystem.Here.Add(this);

    protected internal override void OnDisable() => PictureSystem.Here.Cameras.Remove(this);

    float Width => Target is null ? Screen.Width : Target.Width;
    float Height => Target is null ? Screen.Height : Target.Height;

    /// <summary>From the world to this camera's own axes, z forward.</summary>
    internal Matrix4x4 View
    {
        get
        {
            var place = Object.Place();
            var eye = place.Translation;
            var forward = Vector3.TransformNormal(Vector3.UnitZ, place);
            var up = Vector3.TransformNormal(Vector3.UnitY, place);
            return Matrix4x4.CreateLookToLeftHanded(eye, forward, up);
        }
    }

    internal Matrix4x4 Projection(float aspect) =>
        Lens.Perspective(SeenFov * MathF.PI / 180, aspect, Near, Far);

    /// <summary>What it sees now. Ask once a frame for many things.</summary>
    public Frustum Frustum => new(View * Projection(Width / Height));

    /// <summary>
    /// 0..1 from the bottom left; z is the distance in front of the camera, 0 or less behind it.
    /// </summary>
    public Vector3 WorldToViewport(Vector3 point)
    {
        var local = Vector3.Transform(point, View);
        float half = MathF.Tan(SeenFov * MathF.PI / 360) * Math.Max(MathF.Abs(local.Z), 1e-6f);
        return new(0.5f + local.X / (2 * half * Width / Height), 0.5f + local.Y / (2 * half), local.Z);
    }

    /// <summary>Canvas units from the bottom left; z is the distance in front of the camera.</summary>
    public Vector3 WorldToScreen(Vector3 point)
    {
        var v = WorldToViewport(point);
        return new(v.X * Width, v.Y * Height, v.Z);
    }

    /// <summary>
    /// Where something begins that flies from there over the canvas: at the edge of the picture for what lies beyond
    /// it or behind the eye.
    /// </summary>
    public Vector3 WorldToCanvas(Vector3 point)
    {
        var seen = WorldToScreen(point);
        Vector2 middle = new(Width / 2, Height / 2),
            way = (seen.AsVector2() - middle) / middle;
        float beyond = Math.Max(MathF.Abs(way.X), MathF.Abs(way.Y));
        if (beyond > 1 || seen.Z <= 0)
            way /= Math.Max(beyond, 1e-6f);
        return new(middle + way * middle, 0);
    }

    /// <summary>The line of sight through a place on the screen.</summary>
    public Ray ScreenToRay(Vector2 point)
    {
        float half = MathF.Tan(SeenFov * MathF.PI / 360);
        var local = new Vector3(
            (2 * point.X / Width - 1) * half * Width / Height,
            (2 * point.Y / Height - 1) * half,
            1
        );
        Matrix4x4.Invert(View, out var place);
        return new(place.Translation, Vector3.Normalize(Vector3.TransformNormal(local, place)));
    }
}

/// <summary>Layers that the picture treats in its own way.</summary>
public static class PictureLayers
{
    /// <summary>Seen only by cameras that ask for it; the sun doesn't reach it.</summary>
    public const int Preview = 12;
}

/// <summary>The matrices that lay the world onto a picture.</summary>
static class Lens
{
    /// <summary>Left-handed, depth −1..1 as the graphics driver wants it.</summary>
    public static Matrix4x4 Perspective(float fov, float aspect, float near, float far)
    {
        float y = 1 / MathF.Tan(fov / 2);
        float depth = far - near;
        return new(
            y / aspect, 0, 0, 0, 0, y, 0, 0, 0, 0, (far + near) / depth, 1, 0, 0, -2 * far * near / depth, 0
        );
    }

    public static Matrix4x4 Flat(float width, float height, float near, float far)
    {
        float depth = far - near;
        return new(
            2 / width, 0, 0, 0, 0, 2 / height, 0, 0, 0, 0, 2 / depth, 0, 0, 0, -(far + near) / depth, 1
        );
    }

    /// <summary>The object's matrix, wherever the class keeps it.</summary>
    public static Matrix4x4 Place(this SceneObject o) => o.WorldMatrix;
}
