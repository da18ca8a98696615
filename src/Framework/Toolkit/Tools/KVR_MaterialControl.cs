namespace Duskline.Framework;

/// <summary>
/// Changes one value of the surfaces of some meshes, without touching others that share the material.
/// </summary>
public class KVR_MaterialControl : Component
{
    /// <summary>Name of the material's number or colour.</summary>
    public string materialName = "";
    public string materialColorName = "";
    public MeshView[] matMesh = [];
    public Color Color = Color.White;
    readonly HashSet<Material> own = [];

    public void ChangeMaterial(float value)
    {
        foreach (var mesh in matMesh)
            if (mesh.Alive())
                OwnMaterial(mesh).SetFloat(materialName, value);
    }

    public void ChangeColor() => SetColors(materialName);

    public void ChangeColorByName() => SetColors(materialColorName);

    public void SetColor(Color value) => Color = value;

    void SetColors(string name)
    {
        foreach (var mesh in matMesh)
            if (mesh.Alive())
                OwnMaterial(mesh).SetColor(name, Color);
    }

    Material OwnMaterial(MeshView mesh)
    {
        if (mesh.Material is { } known && own.Contains(known))
            return known;
        var copy = mesh.OwnMaterial();
        own.Add(copy);
        return copy;
    }
}
