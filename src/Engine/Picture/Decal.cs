using System.Numerics;

namespace Duskline.Engine;

/// <summary>What lies on a surface.</summary>
public enum DecalKind
{
    Stain,
    Paint,
    BulletHole,
    Puddle,

    /// <summary>
    /// Dust in the sun: its object's forward axis follows the light, and it shows from one side.
    /// </summary>
    Beam,
}

/// <summary>A flat mark on a surface: its object's up axis points away from it.</summary>
public sealed class Decal : Drawn
{
    [Main]
    public DecalKind Kind;
    public Vector2 Size = new(0.28f, 0.28f);
    public Color Color = new(0.17f, 0.16f, 0.16f);

    /// <summary>Puts it on a hit surface and lets it move with what was hit.</summary>
    public void Place(Vector3 point, Vector3 normal, SceneObject hit)
    {
        Object.SetParent(null);
        var side = Vector3.Cross(normal, MathF.Abs(normal.Y) > 0.9f ? Vector3.UnitX : Vector3.UnitY);
        side = Vector3.Normalize(side);
        var forward = Vector3.Cross(side, normal);
        var turn = new Matrix4x4(
            side.X, side.Y, side.Z, 0,
            normal.X, normal.Y, normal.Z, 0,
            forward.X, forward.Y, forward.Z, 0,
            0, 0, 0, 1
        );
        Object.LocalPosition = point + normal * 0.01f;
        Object.LocalRotation = Quaternion.CreateFromRotationMatrix(turn);
        Object.SetParent(hit);
    }

    protected internal override void OnEnable() => PictureSystem.Here.Decals.Add(this);

    protected internal override void OnDisable() => PictureSystem.Here.Decals.Remove(this);
}
