/*
 * Gives a collider the form of a ball: both setters announce a change through ShapeChanged, and
 * Shape turns the local centre and radius into a world Volume.
 */
namespace Duskline.Engine;

/// <summary>A ball; its object's largest scale counts.</summary>
public sealed class SphereCollider : Collider
{
    [Authored]
    Vector3 center;

    [Authored]
    float radius = 0.5f;

    public Vector3 Center
    {
        get => center;
        set
        {
            center = value;
            ShapeChanged();
        }
    }

    public float Radius
    {
        get => radius;
        set
        {
            radius = value;
            ShapeChanged();
        }
    }

    private protected override Volume Shape(in Pose pose)
    {
        // Mirrored objects have negative scale; Abs keeps the radius positive.
        var scale = Vector3.Abs(pose.Scale);
        return Volume.Sphere(pose.ToWorld(center), radius * Math.Max(scale.X, Math.Max(scale.Y, scale.Z)));
    }
}
