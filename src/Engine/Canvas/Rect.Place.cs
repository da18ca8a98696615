namespace Duskline.Engine;

public sealed partial class Rect
{
    internal readonly List<Rect> children = [];
    internal readonly List<Graphic> graphics = [];
    internal Canvas? canvas;
    internal CanvasGroup? group;
    internal CanvasLayout? layout;
    internal FitContent? fit;
    internal LayoutItem? item;
    internal bool clips;
    internal int slot = -1;

    // ---- what layout found: lower left corner in the parent, size, and what it would like to be
    internal float x,
        y,
        width,
        height,
        wantedWidth,
        wantedHeight;

    /// <summary>Where layout has put the object; when it stands elsewhere, code has moved it.</summary>
    Vector2 placed = Unset;

    /// <summary>As laid out.</summary>
    public float Width
    {
        get
        {
            Settle();
            return width;
        }
    }

    public float Height
    {
        get
        {
            Settle();
            return height;
        }
    }

    /// <summary>Edges counted from the pivot, valid after layout.</summary>
    internal float Left => -pin.X * width;
    internal float Below => -pin.Y * height;

    /// <summary>Left, lower, right and upper edge, counted from the pivot.</summary>
    internal Vector4 Box
    {
        get
        {
            var pivot = pin;
            return new(-pivot.X * width, -pivot.Y * height, (1 - pivot.X) * width, (1 - pivot.Y) * height);
        }
    }

    /// <summary>Around the rectangle in the world: on an overlay canvas that is the screen.</summary>
    public Bounds Bounds
    {
        get
        {
            Settle();
            var box = Box;
            return Bounds
                .Empty.With(owner.ToWorld(new(box.X, box.Y, 0)))
                .With(owner.ToWorld(new(box.Z, box.Y, 0)))
                .With(owner.ToWorld(new(box.X, box.W, 0)))
                .With(owner.ToWorld(new(box.Z, box.W, 0)));
        }
    }

    /// <summary>The middle of the rectangle in the world.</summary>
    public Vector3 Centre => Bounds.Centre;

    /// <summary>
    /// From a place on the screen to this rectangle, counted from its pivot; false when it can't be told.
    /// </summary>
    public bool FromScreen(Vector2 point, Camera? camera, out Vector2 local)
    {
        Settle();
        return World
            .System<CanvasSystem>()
            .PlaneOf(this, camera)
            .Back(CanvasSystem.ToPixels(point), out local);
    }

    public bool Contains(Vector2 point, Camera? camera = null) =>
        FromScreen(point, camera, out var at) && Holds(at);

    internal bool Holds(Vector2 at)
    {
        var box = Box;
        return at.X >= box.X && at.X <= box.Z && at.Y >= box.Y && at.Y <= box.W;
    }

    void Settle()
    {
        if (on)
            World.System<CanvasSystem>().Settle();
        else
            PlaceNow(); // asleep, so no layout reaches it
    }

    protected internal override void OnEnable()
    {
        Turn(Screen.Height > Screen.Width);
        Resolve();
        World.System<CanvasSystem>().Add(this);
        PlaceNow(); // code that moves it right after waking needs a place to start from
    }

    protected internal override void OnDisable() => World.System<CanvasSystem>().Remove(this);

    [LiveOrNull]
    internal Rect? FindParent()
    {
        for (var o = owner.parent; o is not null; o = o.parent)
            if (o.Get<Rect>() is { } found)
                return found;
        return null;
    }

    /// <summary>
    /// The canvas that decides how this is drawn: the nearest one, or none for the screen itself.
    /// </summary>
    [LiveOrNull]
    internal Canvas? FindCanvas()
    {
        for (var o = owner; o is not null; o = o.parent)
            if (o.Get<Canvas>() is { Mode: not CanvasMode.Overlay } found)
                return found;
        return null;
    }

    internal void Forget()
    {
        children.Clear();
        graphics.Clear();
        (canvas, group, layout, fit, item, clips) = (null, null, null, null, null, false);
    }

    internal void Take(CanvasPart part)
    {
        if (part is Canvas found)
            canvas = found; // also a switched-off one: it hides what is below
        else if (!part.on)
            return;
        else if (part is CanvasGroup g)
            group = g;
        else if (part is CanvasLayout l)
            layout = l;
        else if (part is FitContent f)
            fit = f;
        else if (part is LayoutItem i)
            item = i;
        else if (part is ClipArea)
            clips = true;
    }

    // ---- placing by anchors

    internal bool IsInScene => canvas is { Mode: CanvasMode.World };

    /// <summary>By its own anchors alone; layouts above and fitted contents come later.</summary>
    void PlaceNow()
    {
        Resolve();
        if (Get<Canvas>() is { Mode: CanvasMode.World })
        {
            (width, height) = (size.X, size.Y);
            return;
        }
        var parent = FindParent();
        if (parent is { on: false })
            parent.PlaceNow();
        if (parent is { layout.on: true } && item is not { Ignore: true } && !float.IsNaN(placed.X))
            return; // the layout decides
        Vector2 room = parent is null ? new(Screen.Width, Screen.Height) : new(parent.width, parent.height);
        FollowObject();
        AnchorAcross(room.X);
        AnchorDown(room.Y);
        Put(parent);
    }

    internal void AnchorAcross(float room)
    {
        float from = hangsFrom.X * room,
            to = hangsTo.X * room;
        if (to != from)
            (from, to) = (from + margin.X, to - margin.Z);
        width = fit is { Width: true } ? wantedWidth : Math.Max(0, to - from + size.X);
        x = from + (to - from) * pin.X + at.X - width * pin.X;
    }

    internal void AnchorDown(float room)
    {
        float from = hangsFrom.Y * room,
            to = hangsTo.Y * room;
        if (to != from)
            (from, to) = (from + margin.W, to - margin.Y);
        height = fit is { Height: true } ? wantedHeight : Math.Max(0, to - from + size.Y);
        y = from + (to - from) * pin.Y + at.Y - height * pin.Y;
    }

    /// <summary>Moves the object to where the rectangle now is.</summary>
    internal void Put(Rect? parent)
    {
        var pivot = new Vector2(x + pin.X * width, y + pin.Y * height);
        if (parent is not null)
            pivot -= new Vector2(parent.pin.X * parent.width, parent.pin.Y * parent.height);
        if (pivot == placed)
            return;
        placed = pivot;
        var old = owner.LocalPosition;
        if (parent is null && owner.parent is not null) // the screen's corner, whatever it hangs in
            owner.Position = new(pivot, owner.Position.Z);
        else if (old.X != pivot.X || old.Y != pivot.Y)
            owner.LocalPosition = new(pivot, old.Z);
        if (parent is null)
            placed = new(owner.LocalPosition.X, owner.LocalPosition.Y);
    }

    /// <summary>
    /// Code may move the object itself, as tweens and flights do; then the rectangle hangs from its new
    /// place.
    /// </summary>
    internal void FollowObject()
    {
        var now = new Vector2(owner.LocalPosition.X, owner.LocalPosition.Y);
        if (float.IsNaN(placed.X) || now == placed)
            return;
        var parent = FindParent();
        if (parent is { layout.on: true } && item is not { Ignore: true })
            return;
        Vector2 room,
            origin = default;
        if (parent is null)
        {
            room = new(Screen.Width, Screen.Height);
            now = new(owner.Position.X, owner.Position.Y);
        }
        else
        {
            room = new(parent.width, parent.height);
            origin = parent.pin * room;
        }
        Vector2 from = hangsFrom * room,
            to = hangsTo * room;
        if (to.X != from.X)
            (from.X, to.X) = (from.X + margin.X, to.X - margin.Z);
        if (to.Y != from.Y)
            (from.Y, to.Y) = (from.Y + margin.W, to.Y - margin.Y);
        at = now + origin - from - (to - from) * pin;
        placed = new(owner.LocalPosition.X, owner.LocalPosition.Y);
    }
}
