namespace Duskline.Engine;

/// <summary>A mesh in the world, at its object's place.</summary>
public class MeshView : Drawn
{
    [Authored]
    Mesh? mesh;
    public Material? Material;
    public Color Tint = new(1, 1, 1);
    public bool CastsShadow = true;

    /// <summary>Everybody looks at it: far away and on simple machines it keeps all its triangles.</summary>
    public bool KeepsDetail;

    internal PictureSystem.Group? group;
    internal int slot;

    public Mesh? Mesh
    {
        get => mesh;
        set
        {
            var picture = PictureSystem.Here;
            picture.Remove(this);
            mesh = value;
            if (IsActiveAndEnabled)
                picture.Add(this);
        }
    }

    /// <summary>A material that only this view shows from now on; the shared one stays as it is.</summary>
    public Material OwnMaterial() => Material = (Material ?? new Material()).Copy();

    protected internal override void OnEnable()
    {
        if (KeepsDetail && mesh is not null)
            mesh.KeepsDetail = true;
        PictureSystem.Here.Add(this);
    }

    protected internal override void OnDisable() => PictureSystem.Here.Remove(this);
}

/// <summary>A mesh that bends with bones.</summary>
public sealed class SkinView : MeshView
{
    /// <summary>In the order of the mesh's <see cref="Mesh.Binds"/>.</summary>
    public SceneObject[] Bones = [];
}
