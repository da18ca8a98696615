namespace Duskline.Engine;

/// <summary>
/// Places the children of its rectangle in sibling order, inactive ones skipped. Switched off, it leaves them
/// where they are.
/// </summary>
public abstract class CanvasLayout : CanvasPart
{
    /// <summary>Left, top, right, bottom.</summary>
    public Vector4 Pad;

    /// <summary>Where the children stand when there is room left.</summary>
    public Anchor Align = Anchor.TopLeft;
}

/// <summary>Children side by side.</summary>
public sealed class Row : CanvasLayout
{
    public float Gap;

    /// <summary>Children are as high as the row.</summary>
    public bool Stretch;

    /// <summary>Children that grow share the room as if there were at least so many shares: one alone stays as it is.</summary>
    public float Shares;

    public Row() => Align = Anchor.Left;
}

/// <summary>Children below each other.</summary>
public sealed class Column : CanvasLayout
{
    public float Gap;

    /// <summary>Children are as wide as the column.</summary>
    public bool Stretch;

    /// <summary>The first child stands lowest.</summary>
    public bool FromBelow;
}

/// <summary>Children of one size, row after row.</summary>
public sealed class Grid : CanvasLayout
{
    public Vector2 Cell = new(100);
    public Vector2 Gap;

    /// <summary>Children share what is left of a row's width.</summary>
    public bool Stretch;

    /// <summary>So many stand in a row; 0: as many as fit.</summary>
    public int Across;

    /// <summary>
    /// They fill one column after the other, all equally high. What is left over shares a last row, which it fills.
    /// </summary>
    public bool Down;
}

/// <summary>Makes the rectangle as large as its text, or as its children if it has a layout.</summary>
public sealed class FitContent : CanvasPart
{
    public bool Width = true;
    public bool Height = true;

    /// <summary>Where a list scrolls: as high as this list inside, up to <see cref="Most"/>.</summary>
    public Rect? List;
    public float Most = float.PositiveInfinity;
}

/// <summary>What a child asks of the row, column or grid that it stands in.</summary>
public sealed class LayoutItem : CanvasPart
{
    /// <summary>Takes this share of the room that is left.</summary>
    public float Grow;

    /// <summary>Stays where its own anchors put it.</summary>
    public bool Ignore;
}
