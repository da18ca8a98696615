using System.Runtime.InteropServices;

namespace Duskline.Engine;

/// <summary>
/// One large grey picture with the outline distances of all letters and drawings in use. Small ones are baked
/// at exactly their size on the screen, which keeps them crisp; it fills up on first use and starts anew when
/// full.
/// </summary>
public sealed class GlyphAtlas
{
    public const int Side = 4096;

    /// <summary>
    /// A baked shape: its place, its offset from the pen, and how far its distances reach, in texels.
    /// </summary>
    public record struct Cell(
        int X,
        int Y,
        int Width,
        int Height,
        int OffsetX,
        int OffsetY,
        float TexelsPerUnit,
        float Reach
    );

    public readonly byte[] Pixels = new byte[Side * Side];
    readonly List<Cell> cells = [];

    /// <summary>Cells that have their place but no picture yet.</summary>
    readonly List<(Drawing drawing, Cell cell, float embolden)> waiting = [];

    /// <summary>By face, glyph and size.</summary>
    internal readonly Dictionary<long, int> Letters = [];
    int x = 1,
        y = 1,
        rowHeight;
    bool full;

    /// <summary>Rows that changed since the renderer last copied them.</summary>
    public int ChangedFrom { get; private set; } = Side;
    public int ChangedTo { get; private set; }

    /// <summary>Grows when everything is thrown away; kept cell numbers are void then.</summary>
    internal int Age { get; private set; } = 1;

    internal ref readonly Cell this[int cell] => ref CollectionsMarshal.AsSpan(cells)[cell];

    public void Copied() => (ChangedFrom, ChangedTo) = (Side, 0);

    /// <summary>
    /// Throws all away if the last frame found no room. Only between frames: a frame's corners point here.
    /// </summary>
    internal void BeginFrame()
    {
        if (!full)
            return;
        cells.Clear();
        Letters.Clear();
        (x, y, rowHeight, full) = (1, 1, 0, false);
        Age++;
    }

    /// <summary>The new cell's number, or -1 when there is no room until the next frame.</summary>
    internal int Bake(Drawing drawing, float texelsPerUnit, Vector4 box, float reach, float embolden)
    {
        int border = (int)MathF.Ceiling(reach),
            left = (int)MathF.Floor(box.X * texelsPerUnit) - border,
            top = (int)MathF.Floor(box.Y * texelsPerUnit) - border,
            width = (int)MathF.Ceiling(box.Z * texelsPerUnit) + border - left,
            height = (int)MathF.Ceiling(box.W * texelsPerUnit) + border - top;
        if (x + width + 1 > Side)
            (x, y, rowHeight) = (1, y + rowHeight + 1, 0);
        if (full || y + height + 1 > Side)
        {
            full = true;
            return -1;
        }
        var place = new Cell(x, y, width, height, left, top, texelsPerUnit, reach);
        waiting.Add((drawing, place, embolden));
        cells.Add(place);
        ChangedFrom = Math.Min(ChangedFrom, y);
        ChangedTo = Math.Max(ChangedTo, y + height);
        x += width + 1;
        rowHeight = Math.Max(rowHeight, height);
        return cells.Count - 1;
    }

    /// <summary>
    /// Draws what was placed since the last call, on all cores: a page that is opened for the first time
    /// needs hundreds of letters in one frame.
    /// </summary>
    internal void Finish()
    {
        const int worthwhile = 6;
        if (waiting.Count < worthwhile)
            foreach (var one in waiting)
                Draw(one);
        else
            Parallel.ForEach(waiting, Draw);
        waiting.Clear();
    }

    void Draw((Drawing drawing, Cell cell, float embolden) one)
    {
        var (drawing, cell, embolden) = one;
        DistanceField.Bake(drawing, cell, embolden, Pixels, Side);
    }
}
