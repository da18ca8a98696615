namespace Duskline.Engine;

/// <summary>
/// The rectangle of an object on a canvas: where it hangs in its parent's rectangle and how large it is, in
/// canvas units, y up. Whatever code reads here is right at once: pending layout is finished first.
/// </summary>
public sealed partial class Rect : CanvasPart
{
    static readonly Vector2 Unset = new(float.NaN);

    [Authored]
    Anchor anchor = Anchor.Center;

    [Authored]
    Vector2 anchorMin = Unset,
        anchorMax = Unset,
        pivot = Unset;

    [Authored]
    Vector2 at,
        size;

    /// <summary>Left, top, right, bottom: taken off the sides that stretch.</summary>
    [Authored]
    Vector4 margin;

    /// <summary>Sets both corners, and the pivot unless content or code has fixed it.</summary>
    public Anchor Anchor
    {
        get => anchor;
        set
        {
            anchor = value;
            anchorMin = anchorMax = Unset;
            Changed();
        }
    }

    /// <summary>Where the lower left corner hangs, 0..1 of the parent.</summary>
    public Vector2 AnchorMin
    {
        get => float.IsNaN(anchorMin.X) ? anchor.Span().min : anchorMin;
        set
        {
            if (float.IsNaN(anchorMax.X))
                anchorMax = AnchorMax;
            anchorMin = value;
            Changed();
        }
    }

    /// <summary>Where the upper right corner hangs, 0..1 of the parent.</summary>
    public Vector2 AnchorMax
    {
        get => float.IsNaN(anchorMax.X) ? anchor.Span().max : anchorMax;
        set
        {
            if (float.IsNaN(anchorMin.X))
                anchorMin = AnchorMin;
            anchorMax = value;
            Changed();
        }
    }

    /// <summary>The point that is placed, turned and scaled about, 0..1 of this rectangle.</summary>
    public Vector2 Pivot
    {
        get => float.IsNaN(pivot.X) ? anchor.Point() : pivot;
        set
        {
            pivot = value;
            Changed();
        }
    }

    /// <summary>The pivot's place, counted from where the rectangle hangs.</summary>
    public Vector2 At
    {
        get
        {
            FollowObject();
            return at;
        }
        set
        {
            FollowObject();
            if (at == value)
                return;
            at = value;
            Changed();
        }
    }

    /// <summary>Width and height; along a stretched side, what is added to the parent's.</summary>
    public Vector2 Size
    {
        get => size;
        set
        {
            if (size == value)
                return;
            size = value;
            Changed();
        }
    }

    public Vector4 Margin
    {
        get => margin;
        set
        {
            margin = value;
            Changed();
        }
    }

    /// <summary>Covers the parent exactly.</summary>
    public void Fill()
    {
        // Or a move that the layout hasn't seen yet would count from the new place.
        FollowObject();
        (at, size, margin, pivot) = (default, default, default, Unset);
        Anchor = Anchor.Fill;
    }

    // What the fields above come to; every walk of the layout asks for them.
    Vector2 hangsFrom,
        hangsTo,
        pin;

    void Resolve()
    {
        var (from, to) = anchor.Span();
        hangsFrom = float.IsNaN(anchorMin.X) ? from : anchorMin;
        hangsTo = float.IsNaN(anchorMax.X) ? to : anchorMax;
        pin = float.IsNaN(pivot.X) ? anchor.Point() : pivot;
    }

    void Changed()
    {
        Resolve();
        if (!on)
            return;
        World.System<CanvasSystem>().Relayout();
        PlaceNow(); // code may go on with the object's own place
    }

    /// <summary>Changes places with the values for upright windows when the window has turned.</summary>
    internal void Turn(bool upright)
    {
        if (Get<Upright>() is not { } other || other.swapped == upright)
            return;
        other.swapped = upright;
        (anchor, other.Anchor) = (other.Anchor, anchor);
        (at, other.At) = (other.At, at);
        (size, other.Size) = (other.Size, size);
        (margin, other.Margin) = (other.Margin, margin);
        Resolve();
    }
}
