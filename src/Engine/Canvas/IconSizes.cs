namespace Duskline.Engine;

/// <summary>At which sizes drawings are baked: small ones exactly, large ones share a few.</summary>
static class IconSizes
{
    public static float Fit(float pixels) =>
        pixels <= 64 ? Math.Max(4, MathF.Round(pixels))
        : pixels <= 100 ? 100
        : pixels <= 160 ? 160
        : pixels <= 260 ? 260
        : 440;

    public static int Cell(GlyphAtlas atlas, SpriteLayer layer, float texelsPerUnit)
    {
        if (layer.age != atlas.Age)
        {
            layer.cells.Clear();
            layer.age = atlas.Age;
        }
        var drawing = layer.Drawing;
        int size = (int)MathF.Round(texelsPerUnit * Math.Max(drawing.Width, drawing.Height));
        if (layer.cells.TryGetValue(size, out int cell))
            return cell;
        cell = atlas.Bake(
            drawing,
            texelsPerUnit,
            new(0, 0, drawing.Width, drawing.Height),
            Math.Clamp(size / 10f, 4, 10),
            0
        );
        if (cell >= 0)
            layer.cells[size] = cell;
        return cell;
    }
}

/// <summary>The colours of an item picture's parts, at the top and at the bottom.</summary>
static class ItemColors
{
    static readonly Color Flare = Hex(0xFF6A2B);

    public static (Color top, Color bottom) Of(ItemPart part, ItemTone tone) =>
        (part, tone) switch
        {
            (ItemPart.Plain, _) => (new(1, 1, 1), new(1, 1, 1)),
            (ItemPart.Tape, not ItemTone.Locked) => (Flare, Flare),
            (ItemPart.Body, ItemTone.Steel) => (Hex(0x6A7390), Hex(0x454C65)),
            (ItemPart.Dark, ItemTone.Steel) => (Hex(0x2B3044), Hex(0x1D202D)),
            (ItemPart.Light, ItemTone.Steel) => (Hex(0xB4BBCE), Hex(0xB4BBCE)),
            (ItemPart.Holes, ItemTone.Steel) => (Hex(0x1D202D), Hex(0x1D202D)),
            (ItemPart.Body, ItemTone.Bone) => (Hex(0xFFFBF2), Hex(0xD9CFBE)),
            (ItemPart.Dark, ItemTone.Bone) => (Hex(0xE2D8C6), Hex(0xBDB3A2)),
            (ItemPart.Light, ItemTone.Bone) => (Hex(0xFFFFFF), Hex(0xFFFFFF)),
            (ItemPart.Holes, ItemTone.Bone) => (Hex(0x6B6458), Hex(0x6B6458)),
            (ItemPart.Body, _) => (Hex(0x4B5370), Hex(0x3B4259)),
            (ItemPart.Light, _) => (Hex(0x5A6383), Hex(0x5A6383)),
            (ItemPart.Tape, _) => (Hex(0x464E69), Hex(0x464E69)),
            (ItemPart.Holes, _) => (Hex(0x262B3D), Hex(0x262B3D)),
            _ => (Hex(0x363D54), Hex(0x363D54)),
        };

    static Color Hex(int rgb) => new((rgb >> 16) / 255f, (rgb >> 8 & 255) / 255f, (rgb & 255) / 255f);
}
