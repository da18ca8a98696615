namespace Duskline.Engine;

/// <summary>A box that turns with its object.</summary>
public sealed class BoxCollider : Collider
{
    [Authored]
    Vector3 center;

    [Authored]
    Vector3 size = Vector3.One;

    public Vector3 Center
    {
        get => center;
        set
        {
            center = value;
            ShapeChanged();
        }
    }

    public Vector3 Size
    {
        get => size;
        set
        {
            size = value;
            ShapeChanged();
        }
    }

    private protected override Volume Shape(in Pose pose) =>
        Volume.Box(pose.ToWorld(center), Vector3.Abs(size * pose.Scale) / 2, pose.Rotation);
}
