namespace Duskline.Desktop;

static class QualityChoice
{
    // Names that drivers give themselves when the processor does the drawing.
    static readonly string[] software = ["llvmpipe", "softpipe", "swiftshader", "software", "basic render"];

    public static bool IsSoftware(string renderer) =>
        software.Any(name => renderer.Contains(name, StringComparison.OrdinalIgnoreCase));
}
