namespace Duskline.Engine;

/// <summary>One of an object's own three directions.</summary>
public enum Axis
{
    X,
    Y,
    Z,
}

/// <summary>A rounded pillar; <see cref="Height"/> includes both round ends.</summary>
public sealed class CapsuleCollider : Collider
{
    static readonly Quaternion alongX = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, -MathF.PI / 2);
    static readonly Quaternion alongZ = Quaternion.CreateFromAxisAngle(Vector3.UnitX, MathF.PI / 2);

    [Authored]
    Vector3 center;

    [Authored]
    float radius = 0.5f;

    [Authored]
    float height = 2;

    [Authored]
    Axis direction = Axis.Y;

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

    public float Height
    {
        get => height;
        set
        {
            height = value;
            ShapeChanged();
        }
    }

    public Axis Direction
    {
        get => direction;
        set
        {
            direction = value;
            ShapeChanged();
        }
    }

    private protected override Volume Shape(in Pose pose)
    {
        var scale = Vector3.Abs(pose.Scale);
        int along = (int)direction;
        float r = radius * Math.Max(scale[(along + 1) % 3], scale[(along + 2) % 3]);
        float half = height * scale[along] / 2 - r;
        var centre = pose.ToWorld(center);
        if (half < 1e-4f)
            return Volume.Sphere(centre, r);
        var turn = direction switch
        {
            Axis.X => pose.Rotation * alongX,
            Axis.Z => pose.Rotation * alongZ,
            _ => pose.Rotation,
        };
        return Volume.Capsule(centre, turn, half, r);
    }
}
