namespace Duskline.Engine;

/// <summary>The colours of an item picture's parts, at the top and at the bottom.</summary>
static class ItemColors
{
    /// <summary>
    /// Icons take the colour that is asked for; item pictures only its cover, for they have their own.
    /// </summary>
    public static (Color top, Color bottom) Of(SpriteLayer layer, ItemTone tone, Color asked)
    {
        if (layer.Part == ItemPart.Plain)
            return (asked, asked);
        var (top, bottom) = layer.Own is { } own && tone is ItemTone.Steel or ItemTone.Stage
            ? Lit(own, tone)
            : Of(layer.Part, tone);
        return (top with { A = top.A * asked.A }, bottom with { A = bottom.A * asked.A });
    }

    /// <summary>A thing's own colour in the light of the evening sky; dark stages take a little more of it.</summary>
    static (Color top, Color bottom) Lit(Color own, ItemTone tone)
    {
        float haze = tone == ItemTone.Stage ? 0.09f : 0.03f;
        return (Color.Lerp(Under(1.45f, 1.6f), Hex(0xC9D0DF), haze), Color.Lerp(Under(1.08f, 1.2f), Hex(0x59617C), haze));

        Color Under(float warm, float cold) => new(own.R * warm, own.G * warm, own.B * cold);
    }

    static (Color top, Color bottom) Of(ItemPart part, ItemTone tone) =>
        (part, tone) switch
        {
            (ItemPart.Shade, _) => Both(0x0B0D18, 0.3f),
            (ItemPart.Shine, _) => Both(0xFFFFFF, tone == ItemTone.Locked ? 0.06f : 0.22f),
            (ItemPart.Edge, ItemTone.Steel or ItemTone.Stage) => Both(0x11131D),
            (ItemPart.Tape, not ItemTone.Locked) => Both(0xFF6A2B),
            (ItemPart.Body, ItemTone.Steel) => (Hex(0x59617A), Hex(0x3B4157)),
            (ItemPart.Light, ItemTone.Steel) => Both(0xA9B0C4),
            (_, ItemTone.Steel) => Both(0x1D202D),
            (ItemPart.Body, ItemTone.Stage) => (Hex(0x8A93AD), Hex(0x59617C)),
            (ItemPart.Light, ItemTone.Stage) => Both(0xC9D0DF),
            (_, ItemTone.Stage) => Both(0x2B3044),
            (ItemPart.Body, ItemTone.Bone) => (Hex(0xFFFBF2), Hex(0xD9CFBE)),
            (ItemPart.Light, ItemTone.Bone) => Both(0xFFFFFF),
            (ItemPart.Holes, ItemTone.Bone) => Both(0xA79F92),
            (_, ItemTone.Bone) => Both(0xDAD0BE),
            (ItemPart.Body, _) => (Hex(0x4B5370), Hex(0x3B4259)),
            (ItemPart.Light, _) => Both(0x5A6383),
            (ItemPart.Tape, _) => Both(0x464E69),
            _ => Both(0x363D54),
        };

    static (Color, Color) Both(int rgb, float cover = 1) => (Hex(rgb).WithAlpha(cover), Hex(rgb).WithAlpha(cover));

    static Color Hex(int rgb) => new((rgb >> 16) / 255f, (rgb >> 8 & 255) / 255f, (rgb & 255) / 255f);
}
