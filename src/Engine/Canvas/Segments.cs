namespace Duskline.Engine;

/// <summary>A bar of equal pieces: health, rounds in a magazine, levels, stops of a street.</summary>
public sealed class Segments : Graphic
{
    public int Count = 10;

    /// <summary>0..1 of it is filled.</summary>
    [Main]
    public float Value = 1;

    /// <summary>Up to here it was filled a moment ago, or will be.</summary>
    public float Second;
    public Color SecondColor = new(1, 0.29f, 0.25f);

    /// <summary>The lower end of the filled pieces' gradient. Not set: one colour.</summary>
    public Color Bottom = new(0, 0, 0, -1);

    /// <summary>Pieces that aren't filled.</summary>
    public Color Rest = new(0.067f, 0.075f, 0.114f, 0.62f);
    public float Gap = 4,
        Cut = 3;
    public Corners Corners = Corners.Tag;

    internal override void Draw(DrawList list, Rect rect, in Plane plane, float alpha)
    {
        if (Count <= 0)
            return;
        var box = rect.Box;
        float width = (rect.Width - Gap * (Count - 1)) / Count,
            value = Math.Clamp(Value, 0, 1) * Count,
            second = Math.Clamp(Second, 0, 1) * Count;
        var bottom = Bottom.A < 0 ? Color : Bottom;
        for (int i = 0; i < Count; i++)
        {
            float x = box.X + i * (width + Gap),
                filled = Math.Clamp(value - i, 0, 1),
                more = Math.Clamp(second - i, 0, 1);
            if (filled < 1)
                Piece(list, plane, new(x, box.Y, x + width, box.W), Rest, Rest, alpha);
            if (more > filled)
                Piece(list, plane, new(x, box.Y, x + width * more, box.W), SecondColor, SecondColor, alpha);
            if (filled > 0)
                Piece(list, plane, new(x, box.Y, x + width * filled, box.W), Color, bottom, alpha);
        }
    }

    void Piece(DrawList list, in Plane plane, Vector4 box, Color top, Color bottom, float alpha) =>
        list.Box(plane, box, top.Pack(alpha), bottom.Pack(alpha), Cut, Corners, false);
}
