namespace Duskline.Engine;

/// <summary>
/// From a rectangle's own units (y up) to pixels (y down). On a canvas in the 3D scene things shrink with
/// distance, which a plain 2D matrix could not say.
/// </summary>
readonly struct Plane
{
    /// <summary>Less than this part of the distance to its middle can't be drawn. The shader knows it, too.</summary>
    const float Nearest = 0.02f;

    readonly float xx,
        xy,
        yx,
        yy,
        x,
        y,
        depthX,
        depthY,
        depth;

    /// <summary>Pixels a unit; in the scene that is so in the middle of what lies before the eye.</summary>
    public readonly float Scale;

    /// <summary>Neither turned nor seen from the side: letters may be set on whole pixels.</summary>
    public readonly bool IsStraight;

    public Plane(in Matrix4x4 world, float pixelsPerUnit, float screenHeight)
    {
        (xx, yx, x) = (world.M11 * pixelsPerUnit, world.M21 * pixelsPerUnit, world.M41 * pixelsPerUnit);
        (xy, yy) = (-world.M12 * pixelsPerUnit, -world.M22 * pixelsPerUnit);
        y = screenHeight - world.M42 * pixelsPerUnit;
        depth = 1;
        Scale = MathF.Sqrt(MathF.Abs(xx * yy - xy * yx));
        IsStraight = MathF.Abs(xy) < 1e-4f; // turned there and back again leaves a trace
    }

    /// <summary>
    /// Seen by a camera: <paramref name="view"/> leads into its axes, z forward. Without a scale the box lies behind it,
    /// or is seen from its edge.
    /// </summary>
    public Plane(in Matrix4x4 view, Vector2 screen, float fov, Vector4 box)
    {
        Vector3 across = new(view.M11, view.M12, view.M13),
            up = new(view.M21, view.M22, view.M23),
            at = view.Translation;
        float farthest = at.Z + Math.Max(box.X * across.Z, box.Z * across.Z) + Math.Max(box.Y * up.Z, box.W * up.Z),
            nearest = at.Z + Math.Min(box.X * across.Z, box.Z * across.Z) + Math.Min(box.Y * up.Z, box.W * up.Z),
            middle = (Math.Max(0, nearest) + farthest) / 2;
        if (middle < 0.05f)
            return;
        float focus = screen.Y / 2 / MathF.Tan(fov * MathF.PI / 360);
        Scale = focus * MathF.Sqrt(MathF.Abs(Vector3.Dot(Vector3.Cross(across, up), at)) / (middle * middle * middle));
        // Depth counts from 1 in the middle.
        focus /= middle;
        var half = screen / 2;
        (depthX, depthY, depth) = (across.Z / middle, up.Z / middle, at.Z / middle);
        (xx, yx, x) = (
            focus * across.X + half.X * depthX,
            focus * up.X + half.X * depthY,
            focus * at.X + half.X * depth
        );
        (xy, yy, y) = (
            -focus * across.Y + half.Y * depthX,
            -focus * up.Y + half.Y * depthY,
            -focus * at.Y + half.Y * depth
        );
    }

    /// <summary>Pixels, multiplied by the depth in z: so it can also be told of places behind the eye.</summary>
    public Vector3 At(float px, float py) =>
        new(xx * px + yx * py + x, xy * px + yy * py + y, depthX * px + depthY * py + depth);

    /// <summary>Two corners that hold all that one sees of a box, in pixels.</summary>
    public (Vector2 From, Vector2 To) Around(Vector4 box)
    {
        Vector3 a = At(box.X, box.W),
            b = At(box.Z, box.Y);
        if (IsStraight)
            return (a.AsVector2(), b.AsVector2());
        Vector3 c = At(box.X, box.Y),
            d = At(box.Z, box.W);
        if (Math.Min(Math.Min(a.Z, b.Z), Math.Min(c.Z, d.Z)) < Nearest)
            return (default, new(Screen.PixelWidth, Screen.PixelHeight));
        (a, b, c, d) = (a / a.Z, b / b.Z, c / c.Z, d / d.Z);
        return (
            Vector3.Min(Vector3.Min(a, b), Vector3.Min(c, d)).AsVector2(),
            Vector3.Max(Vector3.Max(a, b), Vector3.Max(c, d)).AsVector2()
        );
    }

    /// <summary>Back from pixels; false when the plane is seen edge-on, or lies behind the eye there.</summary>
    public bool Back(Vector2 pixel, out Vector2 local)
    {
        // Two linear equations: the projection's divisor multiplied out.
        float a = xx - pixel.X * depthX,
            b = yx - pixel.X * depthY,
            c = pixel.X * depth - x,
            d = xy - pixel.Y * depthX,
            e = yy - pixel.Y * depthY,
            f = pixel.Y * depth - y,
            det = a * e - b * d;
        local = default;
        if (MathF.Abs(det) < 1e-9f)
            return false;
        local = new((c * e - b * f) / det, (a * f - c * d) / det);
        return At(local.X, local.Y).Z > Nearest;
    }
}
