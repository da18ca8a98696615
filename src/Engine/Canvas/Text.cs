/*
 * Turns a string into placed glyphs for its Rect and draws them, laying them out again only after
 * a change. Draw directly, and the queries through Prepare, reach Set, which fills the shared
 * TextBlock, shrinks the size if allowed and aligns the lines. Wanted borrows the same block to
 * measure at full size, so it voids the layout and the next Set starts over. The block counts y
 * down from the top left, and the queries convert to and from the rectangle's y-up space.
 */
using System.Runtime.InteropServices;

namespace Duskline.Engine;

/// <summary>A text on a canvas: set, shaped and baked once, then free until it changes.</summary>
public sealed class Text : TextBase
{
    /// <summary>Colour and width of a line round the letters.</summary>
    public Color OutlineColor = new(0.067f, 0.075f, 0.114f);
    public float Outline;
    public Soft Shadow = new();

    readonly TextBlock block = new();
    /// <summary>
    /// Versions of the last Set and the last Wanted. TextBase starts version at 1, so 0 means not
    /// laid out and forces a pass.
    /// </summary>
    int setVersion,
        wantedVersion,
        cellsAge,
        cellsFor;
    float setWidth,
        setHeight,
        setSize,
        wantedWidth;
    Vector2 wanted;
    int[] cells = [];

    /// <summary>The size that the letters have now; smaller than asked when the text had to shrink.</summary>
    public float ShownSize
    {
        get
        {
            Prepare();
            return setSize;
        }
    }

    /// <summary>How many lines it takes in its rectangle.</summary>
    public int Lines
    {
        get
        {
            Prepare();
            return block.Lines;
        }
    }

    /// <summary>The id of the link under a place on the screen, or none.</summary>
    public string? LinkAt(Vector2 point, Camera? camera = null)
    {
        if (Get<Rect>() is not { } rect || !rect.FromScreen(point, camera, out var local))
            return null;
        Prepare();
        return block.LinkAt(new(local.X - rect.Left, rect.Below + rect.Height - local.Y));
    }

    /// <summary>Where the caret before this character stands, counted from the pivot.</summary>
    internal Vector2 PlaceOf(int character)
    {
        Prepare();
        if (Get<Rect>() is not { } rect)
            return default;
        // Baseline for a caret with no letter before it, equal to what Align gives a first line at
        // the top or a single line in the middle.
        float middle = (rect.Height + Font.Capital * setSize) / 2,
            first = Align.Point().Y == 1 ? (Line * setSize + Font.Capital * setSize) / 2 : middle;
        var place = block.PlaceOf(character, setSize, new(0, first));
        return new(rect.Left + place.X, rect.Below + rect.Height - place.Y);
    }

    internal int CharacterAt(Vector2 point, Camera? camera)
    {
        if (Get<Rect>() is not { } rect || !rect.FromScreen(point, camera, out var local))
            return Text.Length;
        Prepare();
        var at = new Vector2(local.X - rect.Left, rect.Below + rect.Height - local.Y);
        return block.CharacterAt(at, Text.Length, Line * setSize);
    }

    /// <summary>
    /// Settle comes before Set, which depends on the rectangle's size. Without a Rect nothing is
    /// laid out, and callers read what the last pass left.
    /// </summary>
    void Prepare()
    {
        if (Get<Rect>() is not { } rect)
            return;
        World.System<CanvasSystem>().Settle();
        Set(rect);
    }

    internal override Vector2 Wanted(float width)
    {
        // Without Wrap the width has no bearing on the result, so only a new version calls for
        // measuring again.
        if (wantedVersion == version && (!Wrap || wantedWidth == width))
            return wanted;
        (wantedVersion, wantedWidth, setVersion) = (version, width, 0);
        block.Set(this, Text, Size, width);
        return wanted = new(MathF.Ceiling(block.Width), MathF.Ceiling(block.Height));
    }

    void Set(Rect rect)
    {
        if (setVersion == version && setWidth == rect.Width && setHeight == rect.Height)
            return;
        (setVersion, setWidth, setHeight, setSize) = (version, rect.Width, rect.Height, Size);
        block.Set(this, Text, setSize, setWidth);
        // Unwrapped, width follows size, so one division fits it: 24 at 1.5 times the width
        // becomes 24 * 0.999 / 1.5 = 15.98. Wrapped, new breaks change the height in jumps, so it
        // goes down 6% at a time. MinSize ends the loop even if the text still overflows.
        while (MinSize > 0 && setSize > MinSize && Overflow() is > 1 and var over)
        {
            setSize = Math.Max(MinSize, setSize * (Wrap ? 0.94f : 0.999f / over));
            block.Set(this, Text, setSize, setWidth);
        }
        block.Align(Font, setSize, Line, setWidth, setHeight, Align);
        cellsFor = 0;
    }

    float Overflow() =>
        Math.Max(block.Width / Math.Max(setWidth, 1), Wrap ? block.Height / Math.Max(setHeight, 1) : 0);

    internal override void Draw(DrawList list, Rect rect, in Plane plane, float alpha)
    {
        if (Text.Length == 0)
            return;
        Set(rect);
        var glyphs = CollectionsMarshal.AsSpan(block.Glyphs);
        FindCells(list.Atlas, glyphs, plane.Scale);
        float x = rect.Left,
            y = rect.Below + rect.Height;
        bool snap = plane.IsStraight && setSize * plane.Scale <= 40;
        if (Shadow.Blur > 0)
            list.Letters(
                plane, glyphs, cells, new(x, y - Shadow.Down), Shadow.Ink(alpha * Color.A), 0, false
            );
        var ink = new DrawList.Ink
        {
            Top = tone.Print(Color).Pack(alpha),
            Bottom = tone.Print(Color).Pack(alpha),
            Outline = OutlineColor.Pack(alpha * Color.A),
            OutlineWidth = Outline,
        };
        list.Letters(plane, glyphs, cells, new(x, y), ink, alpha * Color.A, snap);
    }

    void FindCells(GlyphAtlas atlas, Span<PlacedGlyph> glyphs, float scale)
    {
        int bucket = FontFace.Bucket(setSize * scale);
        // Cells go by the size on the screen and hold only for one Age of the atlas; Set clears
        // cellsFor because new glyphs need new cells.
        if (cellsFor == bucket && cellsAge == atlas.Age)
            return;
        (cellsFor, cellsAge) = (bucket, atlas.Age);
        if (cells.Length < glyphs.Length)
            cells = new int[Math.Max(16, glyphs.Length * 3 / 2)];
        for (int i = 0; i < glyphs.Length; i++)
        {
            ref var glyph = ref glyphs[i];
            // Each glyph counts with its own size, since a size tag can make it differ from
            // setSize.
            cells[i] = glyph.Icon is { } icon
                ? SpritePainter.Cell(atlas, icon, glyph.Size * scale / icon.Size.Y)
                : glyph.Face!.Cell(atlas, glyph.Glyph, FontFace.Bucket(glyph.Size * scale));
        }
    }
}
