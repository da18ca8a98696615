namespace Duskline.Engine;

/// <summary>A text that the player can read now, and the box that its letters fill, in canvas units.</summary>
public sealed class WrittenText
{
    readonly Text text;
    readonly Vector2 from,
        to;

    WrittenText(Text text, Rect place)
    {
        this.text = text;
        float size = text.ShownSize,
            scale = text.Object.Scale.Y,
            width = text.Wanted(0).X * size / text.Size,
            letters = text.Font.Capital * size,
            line = text.Line * size;
        Height = size * scale;
        (Vector2 min, Vector2 max) = (place.Bounds.Min.AsVector2(), place.Bounds.Max.AsVector2());
        var room = (max - min) / scale;
        // Places without a size are as large as their words.
        float over = text.Wrap ? text.Lines * line - line / 4 - room.Y : width - room.X;
        Beyond = (text.Wrap ? room.Y : room.X) < 12 ? 0 : Math.Max(0, over);
        var filled = new Vector2(text.Wrap ? Math.Min(width, room.X) : width, (text.Lines - 1) * line + letters);
        var align = text.Align.Point();
        var rest = room - filled;
        float above = (line - letters) / 2;
        from = min + new Vector2(rest.X * align.X, rest.Y * align.Y + above * (1 - 2 * align.Y)) * scale;
        to = from + filled * scale;
        for (var at = text.Object.Parent; at.Alive(); at = at.Parent)
            if (at.Get<ClipArea>() is not null && at.Get<Rect>() is { } view)
                (from, to) = (
                    Vector2.Max(from, view.Bounds.Min.AsVector2()),
                    Vector2.Min(to, view.Bounds.Max.AsVector2())
                );
    }

    public string Words => text.Text;

    public SceneObject Object => text.Object;

    /// <summary>Of its letters' square.</summary>
    public float Height { get; }

    /// <summary>So much of it doesn't fit into its place.</summary>
    public float Beyond { get; }

    /// <summary>Some of its letters lie beyond the window's edge.</summary>
    public bool LeavesWindow => from.X < -1 || from.Y < -1 || to.X > Screen.Width + 1 || to.Y > Screen.Height + 1;

    bool IsSeen => to.X - from.X > 1 && to.Y - from.Y > 1;

    /// <summary>Letters over letters. The same words twice are a button that changes its look.</summary>
    public bool LiesOver(WrittenText other)
    {
        var shared = Vector2.Min(to, other.to) - Vector2.Max(from, other.from);
        return shared is { X: > 3, Y: > 3 } && text.Text != other.text.Text;
    }

    public override string ToString() => $"'{text.Text}' ({text.Object})";

    /// <summary>All below this object.</summary>
    public static List<WrittenText> In(SceneObject window)
    {
        var all = new List<Text>();
        World.FindAll(all);
        return
        [
            .. from text in all
            where text.IsActiveAndEnabled && text.Text != "" && text.Color.A > 0 && IsShown(text.Object, window)
            select new WrittenText(text, text.Get<Rect>()!) into written
            where written.IsSeen
            select written,
        ];
    }

    static bool IsShown(SceneObject text, SceneObject window)
    {
        for (SceneObject? at = text; at.Alive(); at = at.Parent)
        {
            if (at.Get<CanvasGroup>() is { Alpha: < 0.2f })
                return false;
            if (at == window)
                return true;
        }
        return false;
    }
}
