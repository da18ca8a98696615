namespace Duskline.Engine;

/// <summary>A panel drawn from colours: two cut corners, a gradient, a border, a shadow and a glow.</summary>
public sealed class Box : Graphic
{
    /// <summary>At the lower edge. Not set: one colour all over.</summary>
    public Color Bottom = new(0, 0, 0, -1);

    /// <summary>The gradient runs from left to right.</summary>
    public bool Sideways;

    /// <summary>Size of the cut corners.</summary>
    public float Cut;
    public Corners Corners = Corners.Tag;

    /// <summary>The corners named above are round in place of cut.</summary>
    public bool Round;

    /// <summary>Width of the line round it.</summary>
    public float Border;
    public Color Line;
    public Soft Shadow = new();
    public Soft Glow = new();

    internal override void Draw(DrawList list, Rect rect, in Plane plane, float alpha)
    {
        if (tone.IsHidden)
            return;
        var box = rect.Box;
        if (!tone.IsOff)
        {
            Shadow.Draw(list, plane, box, Math.Max(Cut, 4), alpha);
            Glow.Draw(list, plane, box, Math.Max(Cut, 4), alpha * (1 + tone.Glow));
        }
        var bottom = Bottom.A < 0 ? Color : Bottom;
        if (Color.A > 0 || bottom.A > 0 || Border > 0)
            list.Box(
                plane,
                box,
                tone.Face(Color, true).Pack(alpha),
                tone.Face(bottom, false).Pack(alpha),
                Cut,
                Corners,
                Round,
                Border,
                tone.Print(Line).Pack(alpha),
                0,
                Sideways
            );
    }
}
