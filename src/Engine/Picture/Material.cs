namespace Duskline.Engine;

/// <summary>How a surface takes light. Colours sit in the meshes; a material tints them.</summary>
public sealed class Material : Asset
{
    public Color Tint = new(1, 1, 1);

    /// <summary>0 = as the mesh says, 1 = shines by itself.</summary>
    public float Emission;
    public bool Emissive = true;

    readonly Dictionary<string, float> floats = [];
    readonly Dictionary<string, Color> colors = [];

    public bool Has(string name) =>
        name is nameof(Tint) or nameof(Emission) || floats.ContainsKey(name) || colors.ContainsKey(name);

    public float GetFloat(string name) =>
        name == nameof(Emission) ? Emission : floats.GetValueOrDefault(name);

    public Color GetColor(string name) => name == nameof(Tint) ? Tint : colors.GetValueOrDefault(name);

    public void SetFloat(string name, float value)
    {
        if (name == nameof(Emission))
            Emission = value;
        else
            floats[name] = value;
    }

    public void SetColor(string name, Color value)
    {
        if (name == nameof(Tint))
            Tint = value;
        else
            colors[name] = value;
    }

    public Material Copy()
    {
        var copy = new Material { Tint = Tint, Emission = Emission, Emissive = Emissive };
        foreach (var (name, value) in floats)
            copy.floats[name] = value;
        foreach (var (name, value) in colors)
            copy.colors[name] = value;
        return copy;
    }
}

/// <summary>Colours as amounts of light.</summary>
static class ColourSpace
{
    /// <summary>From colours as people write them to amounts of light, as the shaders do it.</summary>
    public static Vector3 Linear(this Color c) => new(c.R * c.R, c.G * c.G, c.B * c.B);
}
