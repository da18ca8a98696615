namespace Duskline.Engine;

/// <summary>What a camera has drawn, or any other texture.</summary>
public sealed class RawImage : Graphic
{
    [State]
    public Texture? Texture;

    /// <summary>0..1 of it is drawn, clockwise from the top.</summary>
    public float Fill = 1;

    /// <summary>Keeps the picture's proportions and crops what doesn't fit.</summary>
    public bool Covers;

    /// <summary>Keeps the picture's proportions and shows all of it, in the middle.</summary>
    public bool Fits;

    internal override void Draw(DrawList list, Rect rect, in Plane plane, float alpha)
    {
        if (Texture is null)
            return;
        var part = new Vector4(0, 0, 1, 1);
        var box = Fits ? Fitted(rect.Box, (float)Texture.Width / Texture.Height) : rect.Box;
        if (Covers)
        {
            float share = rect.Width / Math.Max(rect.Height, 1) * Texture.Height / Texture.Width;
            if (share < 1)
                (part.X, part.Z) = (0.5f - share / 2, 0.5f + share / 2);
            else
                (part.Y, part.W) = (0.5f - 0.5f / share, 0.5f + 0.5f / share);
        }
        if (Texture is RenderTarget) // the driver keeps these with the lowest row first
            (part.Y, part.W) = (1 - part.Y, 1 - part.W);
        if (Fill < 1)
            list.Portion = (FillMode.Radial, Math.Max(0, Fill));
        list.Picture(Texture, plane, box, part, Color.Pack(alpha));
        list.Portion = (FillMode.Horizontal, 1);
    }

    static Vector4 Fitted(Vector4 box, float ratio)
    {
        float width = box.Z - box.X,
            height = box.W - box.Y;
        float sides = Math.Max(0, width - height * ratio) / 2,
            ends = Math.Max(0, height - width / ratio) / 2;
        return new(box.X + sides, box.Y + ends, box.Z - sides, box.W - ends);
    }
}
