namespace Duskline.Engine;

/// <summary>A ring that fills clockwise from the top.</summary>
public sealed class RadialDial : Graphic
{
    /// <summary>0..1; more counts as full.</summary>
    [Main]
    public float Value = 1;
    public float Thickness = 8;

    /// <summary>The part that isn't filled.</summary>
    public Color Rest = new(1, 1, 1, 0.2f);

    internal override void Draw(DrawList list, Rect rect, in Plane plane, float alpha) =>
        list.Ring(
            plane,
            rect.Left + rect.Width / 2,
            rect.Below + rect.Height / 2,
            Math.Min(rect.Width, rect.Height) / 2,
            Thickness,
            Math.Clamp(Value, 0, 1),
            Color.Pack(alpha),
            Rest.Pack(alpha)
        );
}
