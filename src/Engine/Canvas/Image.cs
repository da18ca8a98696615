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
