namespace Duskline.Desktop;

/// <summary>The programs that light surfaces on one quality level, or in previews. Each is made when first needed.</summary>
sealed class LitShaders(string define)
{
    readonly Shader?[] all = new Shader?[Enum.GetValues<Surface>().Length * 2];

    public Shader Of(in Batch batch)
    {
        string lamps = batch.Lamps ? "LAMPS" : "SUN_ONLY";
        return all[(int)batch.Surface * 2 + (batch.Lamps ? 1 : 0)] ??= batch.Surface switch
        {
            Surface.World => new("world", define, lamps),
            Surface.Figure => new("world", define, lamps, "FIGURE"),
            Surface.Skin => new("world", define, lamps, "FIGURE", "SKIN"),
            Surface.Mark => new("decal", define, lamps),
            Surface.Puddle => new("decal", define, "PUDDLE"),
            _ => new("decal", define, "BEAM"),
        };
    }

    public void Free()
    {
        foreach (var shader in all)
            shader?.Free();
    }
}
