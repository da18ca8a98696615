namespace Duskline.Engine;

/// <summary>Six sides of what a camera or the sun sees, pointing inwards.</summary>
public readonly struct Frustum
{
    readonly Vector4 left,
        right,
        bottom,
        top,
        near,
        far;

    /// <summary>Gives the distance in front of a camera.</summary>
    internal readonly Vector4 Depth;

    internal Frustum(in Matrix4x4 m)
    {
        Vector4 x = new(m.M11, m.M21, m.M31, m.M41),
            y = new(m.M12, m.M22, m.M32, m.M42),
            z = new(m.M13, m.M23, m.M33, m.M43);
        Depth = new(m.M14, m.M24, m.M34, m.M44);
        left = Unit(Depth + x);
        right = Unit(Depth - x);
        bottom = Unit(Depth + y);
        top = Unit(Depth - y);
        near = Unit(Depth + z);
        far = Unit(Depth - z);
        static Vector4 Unit(Vector4 side) => side / new Vector3(side.X, side.Y, side.Z).Length();
    }

    /// <summary>Whether any of a ball can be seen.</summary>
    public bool Sees(Vector3 centre, float radius) => Sees(new Vector4(centre, 1), radius);

    internal bool Sees(Vector4 centre, float radius) =>
        Vector4.Dot(left, centre) >= -radius
        && Vector4.Dot(right, centre) >= -radius
        && Vector4.Dot(near, centre) >= -radius
        && Vector4.Dot(bottom, centre) >= -radius
        && Vector4.Dot(top, centre) >= -radius
        && Vector4.Dot(far, centre) >= -radius;

    /// <summary>Whether any of a box can be seen; it reaches so far from its middle.</summary>
    internal bool Sees(Vector4 centre, in Matrix4x4 place, Vector3 reach)
    {
        Vector4 x = new Vector4(place.M11, place.M12, place.M13, 0) * reach.X,
            y = new Vector4(place.M21, place.M22, place.M23, 0) * reach.Y,
            z = new Vector4(place.M31, place.M32, place.M33, 0) * reach.Z;
        return IsWithin(left) && IsWithin(right) && IsWithin(near) && IsWithin(bottom) && IsWithin(top);

        bool IsWithin(Vector4 side) =>
            Vector4.Dot(side, centre)
            >= -MathF.Abs(Vector4.Dot(side, x)) - MathF.Abs(Vector4.Dot(side, y)) - MathF.Abs(Vector4.Dot(side, z));
    }
}
