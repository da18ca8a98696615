namespace Duskline.Desktop;

/// <summary>The programs that light surfaces on one quality level, or in previews. Each is made when first needed.</summary>
sealed class LitShaders(string define)
{
    readonly Shader?[] all = new Shader?[Enum.GetValues<Surface>().Length];

    public Shader Of(Surface surface) =>
        all[(int)surface] ??= surface switch
        {
            Surface.World => new("world", define),
            Surface.Figure => new("world", define, "FIGURE"),
            Surface.Skin => new("world", define, "FIGURE", "SKIN"),
            Surface.Mark => new("decal", define),
            Surface.Puddle => new("decal", define, "PUDDLE"),
            _ => new("decal", define, "BEAM"),
        };

    public void Free()
    {
        foreach (var shader in all)
            shader?.Free();
    }
}
