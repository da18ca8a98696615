using System.Text.Json;

namespace Duskline.Framework;

/// <summary>How letters are drawn into a face's picture.</summary>
public enum GlyphRenderMode
{
    SMOOTH,
    SDFAA,
}

/// <summary>Size and look of the picture that holds a face's letters.</summary>
public sealed class KVR_FontGenerationSettings
{
    public int atlasWidth = 512;
    public int atlasHeight = 512;
    public GlyphRenderMode renderMode = GlyphRenderMode.SDFAA;
    public int samplingPointSize = 40;
    public int atlasPadding = 8;
    public bool enableShadow;
    public int shadowOffsetX = 2;
    public int shadowOffsetY = 2;
    public int shadowBlurRadius = 2;
    public int shadowOpacity = 50;
    public float materialPadding = 10;
    public bool enableOutline;
    public int outlineSize = 2;
    public int outlineBlurRadius;
    public int outlineOpacity = 100;

    /// <summary>What a new face begins with; not the same as an empty record.</summary>
    public static KVR_FontGenerationSettings Default() =>
        new()
        {
            atlasWidth = 1024,
            atlasHeight = 2048,
            renderMode = GlyphRenderMode.SMOOTH,
            shadowOffsetY = 5,
            shadowBlurRadius = 1,
            shadowOpacity = 100,
            enableOutline = true,
        };

    public KVR_FontGenerationSettings Clone() => (KVR_FontGenerationSettings)MemberwiseClone();

    public string Serialize() => Json.Write(this);

    public static KVR_FontGenerationSettings Deserialize(string? json)
    {
        try
        {
            return Json.Read<KVR_FontGenerationSettings>(json ?? "");
        }
        catch (JsonException)
        {
            return Default();
        }
    }

    public override string ToString()
    {
        var text =
            $"Atlas: {atlasWidth}x{atlasHeight}, Mode: {renderMode}, Size: {samplingPointSize}, "
            + $"Padding: {atlasPadding}";
        if (enableShadow)
            text +=
                $", Shadow: Offset({shadowOffsetX},{shadowOffsetY}), Blur: {shadowBlurRadius}, "
                + $"Opacity: {shadowOpacity}%, MatPadding: {materialPadding}";
        if (enableOutline)
            text +=
                $", Outline: Size {outlineSize}, Blur: {outlineBlurRadius}, Opacity: {outlineOpacity}%, "
                + $"MatPadding: {materialPadding}";
        return text;
    }
}
