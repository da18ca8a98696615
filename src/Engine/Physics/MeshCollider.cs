namespace Duskline.Engine;

/// <summary>
/// Exact triangles, hit from their front only. Rays and tests cost more than a box: for odd ground and ramps.
/// </summary>
public sealed class MeshCollider : Collider
{
    CollisionMesh? mesh;

    public CollisionMesh? Mesh
    {
        get => mesh;
        set
        {
            mesh = value;
            ShapeChanged();
        }
    }

    private protected override Volume Shape(in Pose pose) =>
        mesh is null ? Volume.Sphere(pose.Position, 0) : Volume.Triangles(mesh, pose);
}
