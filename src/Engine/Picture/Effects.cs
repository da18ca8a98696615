using System.Numerics;

namespace Duskline.Engine;

/// <summary>A thin band of light behind something fast. Call <see cref="Clear"/> when it comes out of the pool.</summary>
public sealed class Trail : Drawn
{
    public float Seconds = 0.12f;
    public float Width = 0.022f;
    public Color Color = new(1, 0.745f, 0.43f);

    public void Clear() { }

    protected internal override void OnEnable() => World.System<PictureSystem>().Trails.Add(this);

    protected internal override void OnDisable() => World.System<PictureSystem>().Trails.Remove(this);
}

/// <summary>A straight line of light between two points of the world.</summary>
public sealed class Line : Drawn
{
    public Vector3 From,
        To;
    public float Width = 0.02f;
    public Color Color = new(1, 1, 1);

    protected internal override void OnEnable() => World.System<PictureSystem>().Lines.Add(this);

    protected internal override void OnDisable() => World.System<PictureSystem>().Lines.Remove(this);
}

public enum DecalKind
{
    Stain,
    Paint,
    BulletHole,
    Puddle,
}

/// <summary>A flat mark on a surface: its object's up axis points away from it.</summary>
public sealed class Decal : Drawn
{
    [Main]
    public DecalKind Kind;
    public Vector2 Size = new(0.28f, 0.28f);
    public Color Color = new(0.17f, 0.16f, 0.16f);

    /// <summary>Puts it on a hit surface and lets it move with what was hit.</summary>
    public void Place(Vector3 point, Vector3 normal, SceneObject hit) { }

    protected internal override void OnEnable() => World.System<PictureSystem>().Decals.Add(this);

    protected internal override void OnDisable() => World.System<PictureSystem>().Decals.Remove(this);
}
