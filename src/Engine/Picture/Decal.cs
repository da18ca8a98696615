namespace Duskline.Engine;

/// <summary>What lies on a surface.</summary>
public enum DecalKind
{
    Stain,
    Paint,
    Hole,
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

    protected internal override void OnEnable() => PictureSystem.Here.Decals.Add(this);

    protected internal override void OnDisable() => PictureSystem.Here.Decals.Remove(this);
}
