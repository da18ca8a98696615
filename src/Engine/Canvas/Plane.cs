namespace Duskline.Engine;

/// <summary>
/// From a rectangle's own units (y up) to pixels (y down). On a canvas in the 3D scene things shrink with
/// distance, which a plain 2D matrix could not say.
/// </summary>
readonly struct Plane
{
    readonly float xx,
        xy,
        yx,
        yy,
        x,
        y,
        depthX,
        depthY,
        depth;

    /// <summary>Lies on the glass: nothing shrinks with distance.</summary>
    readonly bool isFlat;

    /// <summary>Pixels a unit.</summary>
    public readonly float Scale;

    /// <summary>Neither turned nor seen from the side: letters may be set on whole pixels.</summary>
    public readonly bool IsStraight;

    /// <summary>Wholly behind the camera, or so near to it that it can't be drawn.</summary>
    public bool IsHidden => depth < 0.05f;

    public Plane(in Matrix4x4 world, float pixelsPerUnit, float screenHeight)
    {
        (xx, yx, x) = (world.M11 * pixelsPerUnit, world.M21 * pixelsPerUnit, world.M41 * pixelsPerUnit);
        (xy, yy) = (-world.M12 * pixelsPerUnit, -world.M22 * pixelsPerUnit);
        y = screenHeight - world.M42 * pixelsPerUnit;
        (depth, isFlat) = (1, true);
        Scale = MathF.Sqrt(MathF.Abs(xx * yy - xy * yx));
        IsStraight = MathF.Abs(xy) < 1e-4f; // turned there and back again leaves a trace
    }

    /// <summary>Seen by a camera: <paramref name="view"/> leads into its axes, z forward.</summary>
    public Plane(in Matrix4x4 view, Vector2 screen, float fov)
    {
        float focus = screen.Y / 2 / MathF.Tan(fov * MathF.PI / 360);
        var half = screen / 2;
        (depthX, depthY, depth) = (view.M13, view.M23, view.M43);
        (xx, yx, x) = (
            focus * view.M11 + half.X * depthX,
            focus * view.M21 + half.X * depthY,
            focus * view.M41 + half.X * depth
        );
        (xy, yy, y) = (
            -focus * view.M12 + half.Y * depthX,
            -focus * view.M22 + half.Y * depthY,
            -focus * view.M42 + half.Y * depth
        );
        if (depth < 0.05f)
            return;
        Vector2 across = At(1, 0) - At(0, 0),
            up = At(0, 1) - At(0, 0);
        Scale = MathF.Sqrt(MathF.Abs(across.X * up.Y - across.Y * up.X));
    }

    public Vector2 At(float px, float py)
    {
        var point = new Vector2(xx * px + yx * py + x, xy * px + yy * py + y);
        return isFlat ? point : point / (depthX * px + depthY * py + depth);
    }

    /// <summary>Back from pixels; false when the plane is seen edge-on.</summary>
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
        if (MathF.Abs(det) < 1e-9f || IsHidden)
            return false;
        local = new((c * e - b * f) / det, (a * f - c * d) / det);
        return true;
    }
}
