namespace Duskline.Engine;

/// <summary>A shadow below something, or a glow round it.</summary>
public record struct Soft()
{
    /// <summary>How far it fades out, in units. 0 = none.</summary>
    public float Blur = 0;

    /// <summary>Pushed down by this much.</summary>
    public float Down = 0;

    /// <summary>Larger than what it belongs to by this much on every side.</summary>
    public float Grow = 0;
    public Color Color = new(0.067f, 0.075f, 0.114f, 0.6f);

    internal readonly DrawList.Ink Ink(float alpha)
    {
        uint color = Color.Pack(alpha);
        return new()
        {
            Top = color,
            Bottom = color,
            Soft = Blur,
            Weight = Grow,
        };
    }

    /// <summary>Round a box with corners of this size.</summary>
    internal readonly void Draw(DrawList list, in Plane plane, Vector4 box, float cut, float alpha)
    {
        if (Blur <= 0 || Color.A <= 0)
            return;
        uint color = Color.Pack(alpha);
        box += new Vector4(-Grow, -Grow - Down, Grow, Grow - Down);
        list.Box(plane, box, color, color, cut, Corners.All, true, soft: Blur);
    }
}
