using System.Numerics;

namespace Duskline.Engine;

/// <summary>A mesh in the world, at its object's place.</summary>
public class MeshView : Drawn
{
    public Mesh? Mesh;
    public Material? Material;
    public Color Tint = new(1, 1, 1);
    public bool CastsShadow = true;

    internal int slot = -1;

    /// <summary>Shown by this view alone from now on; the shared one stays as it is.</summary>
    public Material OwnMaterial => Material = (Material ?? new Material()).Copy();

    protected internal override void OnEnable() => World.System<PictureSystem>().Add(this);

    protected internal override void OnDisable() => World.System<PictureSystem>().Remove(this);
}

/// <summary>A mesh that bends with bones.</summary>
public sealed class SkinView : MeshView
{
    /// <summary>In the order of the mesh's <see cref="Mesh.Binds"/>.</summary>
    public SceneObject[] Bones = [];
}
