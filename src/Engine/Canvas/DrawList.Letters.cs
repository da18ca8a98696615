namespace Duskline.Engine;

public sealed partial class DrawList
{
    /// <summary>
    /// A whole text, its upper left corner at a place in the rectangle's units. Most of what a page draws is
    /// letters, so they have a way of their own past everything that only turned or partly filled shapes
    /// need.
    /// </summary>
    /// <param name="tint">Cover of letters with a colour of their own; 0 = all take the ink's.</param>
    /// <param name="snap">Small letters: one texel a pixel, all on one row, or they blur and dance.</param>
    internal void Letters(
        in Plane plane,
        ReadOnlySpan<PlacedGlyph> glyphs,
        ReadOnlySpan<int> cells,
        Vector2 at,
        in Ink ink,
        float tint,
        bool snap
    )
    {
        if (!plane.IsStraight)
        {
            TurnedLetters(plane, glyphs, cells, at, ink, tint);
            return;
        }
        var origin = plane.At(at.X, at.Y);
        float scale = plane.Scale;
        for (int i = 0; i < glyphs.Length; i++)
        {
            if (cells[i] < 0)
                continue;
            ref readonly var glyph = ref glyphs[i];
            ref readonly var cell = ref Atlas[cells[i]];
            float x = origin.X + glyph.X * scale,
                y = origin.Y + (glyph.Y - Lift(glyph)) * scale,
                pixels = 1;
            if (snap && glyph.Icon is null)
                y = MathF.Round(y);
            else
                pixels = UnitsPerTexel(glyph, cell) * scale;
            uint color = tint > 0 && glyph.Color != 0 ? glyph.Color.Fade(tint) : ink.Top;
            float left = x + cell.OffsetX * pixels,
                top = y + cell.OffsetY * pixels,
                right = left + cell.Width * pixels,
                bottom = top + cell.Height * pixels;
            var inside = CellPart(cell);
            var numbers = FieldNumbers(cell.Reach * pixels, scale, ink);
            var corners = Take(null, CanvasProgram.All);
            Put(ref corners[0], new(left, top, 1), new(inside.X, inside.Y), color, ink.Outline, numbers);
            Put(ref corners[1], new(right, top, 1), new(inside.Z, inside.Y), color, ink.Outline, numbers);
            Put(ref corners[2], new(right, bottom, 1), new(inside.Z, inside.W), color, ink.Outline, numbers);
            Put(ref corners[3], new(left, bottom, 1), new(inside.X, inside.W), color, ink.Outline, numbers);
        }
    }

    static void Put(
        ref CanvasVertex vertex,
        Vector3 position,
        Vector2 inside,
        uint color,
        uint second,
        in Vector4 numbers
    )
    {
        vertex.Position = position;
        vertex.Inside = inside;
        vertex.Color = color;
        vertex.Second = second;
        vertex.Numbers = numbers;
        vertex.Shape = (uint)Shape.Field;
    }

    void TurnedLetters(
        in Plane plane,
        ReadOnlySpan<PlacedGlyph> glyphs,
        ReadOnlySpan<int> cells,
        Vector2 at,
        in Ink ink,
        float tint
    )
    {
        for (int i = 0; i < glyphs.Length; i++)
        {
            if (cells[i] < 0)
                continue;
            ref readonly var glyph = ref glyphs[i];
            ref readonly var cell = ref Atlas[cells[i]];
            var own = ink;
            if (tint > 0 && glyph.Color != 0)
                own.Top = own.Bottom = glyph.Color.Fade(tint);
            float y = at.Y - glyph.Y + Lift(glyph);
            Field(plane, at.X + glyph.X, y, UnitsPerTexel(glyph, cell), cell, own);
        }
    }

    /// <summary>Icons hang from their top, letters stand on the line.</summary>
    static float Lift(in PlacedGlyph glyph) => glyph.Icon is null ? 0 : glyph.Size * 0.86f;

    static float UnitsPerTexel(in PlacedGlyph glyph, in GlyphAtlas.Cell cell) =>
        glyph.Size / cell.TexelsPerUnit / (glyph.Icon?.Size.Y ?? 1);
}
