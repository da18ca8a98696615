using System.Runtime.CompilerServices;

namespace Duskline.Engine;

/// <summary>
/// Exact triangles, hit from their front only. Rays and tests cost more than on a box: for odd ground and
/// ramps.
/// </summary>
public sealed class MeshCollider : Collider
{
    static readonly ConditionalWeakTable<Model, CollisionMesh> made = [];

    [Authored]
    [Main]
    Model? model;
    CollisionMesh? mesh;

    /// <summary>The model's own triangles, unless others are set.</summary>
    public CollisionMesh? Mesh
    {
        get => mesh ??= model is null ? null : made.GetValue(model, CollisionMesh.Of);
        set
        {
            mesh = value;
            ShapeChanged();
        }
    }

    private protected override Volume Shape(in Pose pose) =>
        Mesh is { } triangles ? Volume.Triangles(triangles, pose) : Volume.Sphere(pose.Position, 0);
}
