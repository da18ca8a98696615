namespace Duskline.Engine;

/// <summary>A place in a rectangle, or a way to stretch over it.</summary>
public enum Anchor
{
    TopLeft,
    Top,
    TopRight,
    Left,
    Center,
    Right,
    BottomLeft,
    Bottom,
    BottomRight,
    Fill,

    /// <summary>As wide as the parent, along this edge.</summary>
    AlongTop,
    AlongBottom,

    /// <summary>As high as the parent, along this edge.</summary>
    AlongLeft,
    AlongRight,
}

/// <summary>Where an anchor lies on the rectangle above.</summary>
static class Anchors
{
    /// <summary>0..1 from the bottom left; stretched ones count as the middle of what they cover.</summary>
    public static Vector2 Point(this Anchor anchor) =>
        anchor switch
        {
            <= Anchor.BottomRight => new((int)anchor % 3 / 2f, 1 - (int)anchor / 3 / 2f),
            Anchor.AlongTop => new(0.5f, 1),
            Anchor.AlongBottom => new(0.5f, 0),
            Anchor.AlongLeft => new(0, 0.5f),
            Anchor.AlongRight => new(1, 0.5f),
            _ => new(0.5f),
        };

    public static (Vector2 min, Vector2 max) Span(this Anchor anchor)
    {
        var point = anchor.Point();
        bool wide = anchor is Anchor.Fill or Anchor.AlongTop or Anchor.AlongBottom;
        bool high = anchor is Anchor.Fill or Anchor.AlongLeft or Anchor.AlongRight;
        return (new(wide ? 0 : point.X, high ? 0 : point.Y), new(wide ? 1 : point.X, high ? 1 : point.Y));
    }
}
