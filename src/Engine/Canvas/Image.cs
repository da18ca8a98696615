namespace Duskline.Engine;

/// <summary>From where a partly filled image fills up.</summary>
public enum FillMode
{
    /// <summary>From the left.</summary>
    Horizontal,

    /// <summary>From the bottom.</summary>
    Vertical,

    /// <summary>Clockwise from the top.</summary>
    Radial,
}

/// <summary>How an item picture is coloured.</summary>
public enum ItemTone
{
    /// <summary>Steel and ink, for bone-coloured cards.</summary>
    Steel,

    /// <summary>Lighter steel, large on a dark stage.</summary>
    Stage,

    /// <summary>Bone, over the world and on dark slots.</summary>
    Bone,

    /// <summary>Slate, for what isn't owned yet.</summary>
    Locked,
}

/// <summary>
/// A sprite, or a plain area in its colour when it has none. Drawings keep their proportions.
/// </summary>
public sealed class Image : Graphic
{
    [Main]
    public Sprite? Sprite;

    /// <summary>0..1 of it is drawn; more counts as all.</summary>
    public float Fill = 1;
    public FillMode FillMode;

    /// <summary>Size of a stretched sprite's borders; close to 0 keeps them thin.</summary>
    public float Border = 1;
    public ItemTone Tone;

    /// <summary>A soft copy behind it.</summary>
    public Soft Shadow = new();

    /// <summary>Light on the upper edges of an item picture, in units.</summary>
    public float Bevel = 1.2f;

    /// <summary>Makes the rectangle as large as the picture.</summary>
    public void SetNativeSize()
    {
        if (Sprite is not null && Get<Rect>() is { } rect)
            rect.Size = Sprite.Size;
    }

    internal override Vector2 Wanted(float width) => Sprite?.Size ?? default;

    internal override void Draw(DrawList list, Rect rect, in Plane plane, float alpha)
    {
        if (Fill < 1)
            list.Portion = (FillMode, Math.Max(0, Fill));
        if (Sprite is null || Sprite is { Layers.Length: 0, Texture: null })
        {
            Shadow.Draw(list, plane, rect.Box, 2, alpha * Color.A);
            list.Box(plane, rect.Box, Color.Pack(alpha), Color.Pack(alpha), 0, Corners.None, false);
        }
        else if (Sprite.Layers.Length > 0)
            SpritePainter.Paint(list, plane, Sprite, rect.Box, new(Color, alpha, Tone, tone, Bevel, Shadow));
        else if (Sprite.Border != default)
            list.Sliced(Sprite.Texture!, plane, rect.Box, Sprite.Border, Border, Color.Pack(alpha));
        else
            list.Picture(Sprite.Texture!, plane, rect.Box, new(0, 0, 1, 1), Color.Pack(alpha));
        list.Portion = (FillMode.Horizontal, 1);
    }
}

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
