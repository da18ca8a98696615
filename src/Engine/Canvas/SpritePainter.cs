namespace Duskline.Engine;

/// <summary>How a drawing is coloured this time.</summary>
readonly record struct SpriteLook(
    Color Color,
    float Alpha,
    ItemTone Item,
    Tone State,
    float Bevel,
    Soft Shadow
);

/// <summary>
/// Paints drawings from the atlas. Small ones are baked at their very size, large ones share a few.
/// </summary>
static class SpritePainter
{
    /// <summary>In the middle of the box (left, lower, right, upper edge), as large as fits.</summary>
    public static void Paint(DrawList list, in Plane plane, Sprite sprite, Vector4 box, in SpriteLook look)
    {
        var grid = sprite.Size;
        float width = box.Z - box.X,
            height = box.W - box.Y,
            scale = Math.Min(width / grid.X, height / grid.Y);
        if (scale <= 0)
            return;
        var at = new Vector2(box.X + (width - grid.X * scale) / 2, box.Y + (height + grid.Y * scale) / 2);
        float longest = Math.Max(grid.X, grid.Y),
            texels = Fit(longest * scale * plane.Scale) / longest,
            units = scale / texels;
        if (look.Shadow.Blur > 0)
        {
            var ink = look.Shadow.Ink(look.Alpha * look.Color.A);
            foreach (var layer in sprite.Layers)
                if (Casts(sprite, layer))
                    Paint(list, plane, layer, texels, units, at - new Vector2(0, look.Shadow.Down), ink);
        }
        foreach (var layer in sprite.Layers)
        {
            var (top, bottom) = ItemColors.Of(layer, look.Item, look.Color);
            var ink = new DrawList.Ink
            {
                Top = look.State.Print(top).Pack(look.Alpha),
                Bottom = look.State.Print(bottom).Pack(look.Alpha),
                Bevel = layer is { Own: null, Part: ItemPart.Body or ItemPart.Dark } ? look.Bevel : 0,
            };
            Paint(list, plane, layer, texels, units, at, ink);
        }
    }

    /// <summary>An edge goes round all of it; without one, its larger parts do.</summary>
    static bool Casts(Sprite sprite, SpriteLayer layer) =>
        sprite.Layers[0].Part == ItemPart.Edge
            ? layer.Part == ItemPart.Edge
            : layer.Part is ItemPart.Plain or ItemPart.Body or ItemPart.Dark;

    static void Paint(
        DrawList list,
        in Plane plane,
        SpriteLayer layer,
        float texels,
        float units,
        Vector2 at,
        in DrawList.Ink ink
    )
    {
        if (Cell(list.Atlas, layer, texels) is >= 0 and var cell)
            list.Field(plane, at.X, at.Y, units, list.Atlas[cell], ink);
    }

    /// <summary>The first layer, for pictures of about so many pixels a grid unit.</summary>
    public static int Cell(GlyphAtlas atlas, Sprite icon, float pixels)
    {
        float longest = Math.Max(icon.Size.X, icon.Size.Y);
        return Cell(atlas, icon.Layers[0], Fit(longest * pixels) / longest);
    }

    static float Fit(float pixels) =>
        pixels <= 64 ? Math.Max(4, MathF.Round(pixels))
        : pixels <= 100 ? 100
        : pixels <= 160 ? 160
        : pixels <= 260 ? 260
        : 440;

    static int Cell(GlyphAtlas atlas, SpriteLayer layer, float texelsPerUnit)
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
            drawing.Span,
            Math.Clamp(size / 20f, 4, 20),
            0
        );
        if (cell >= 0)
            layer.cells[size] = cell;
        return cell;
    }
}
