using static System.MathF;

namespace Duskline.Game;

/// <summary>
/// Towers, masts and a crane far away in the haze, all round, with a gap where the street ends.
/// </summary>
public sealed class Skyline : BuiltPiece
{
    public int Count = 110;

    protected override void Build(MeshBuilder b)
    {
        const uint near = 0x8A7A80,
            far = 0x6A5A60;
        for (int i = 0; i < Count; i++)
        {
            float angle = b.Between(-PI, PI),
                distance = b.Between(95, 170);
            if (angle is > 0.14f and < 0.46f) // the sun stands there
                continue;
            float wide = b.Between(7, 15),
                tall = b.Between(10, 30) + (i % 9 == 0 ? 16 : 0);
            var foot = new Vector3(Sin(angle) * distance, 0, Cos(angle) * distance);
            b.Box(foot + new Vector3(0, tall / 2, 0), new(wide, tall, wide), near, 0, 0.05f, Behind(foot));
            if (i % 3 == 0)
                b.Box(
                    foot + new Vector3(wide * 0.2f, tall + 2, 0),
                    new(wide * 0.4f, 5, wide / 2),
                    near,
                    0,
                    0.05f,
                    Behind(foot)
                );
            if (i % 4 == 0)
                b.Bar(
                    foot + new Vector3(0, tall, 0), foot + new Vector3(0, tall + 9, 0), 0.3f, 0.1f, 3, far,
                    false
                );
        }
        b.Bar(new(30, 0, 100), new(30, 42, 100), 1.1f, 0.9f, 4, far, false);
        b.Box(new(20, 41, 100), new(46, 1.2f, 1.2f), far);
        b.Box(new(40, 39, 100), new(4, 3, 2), far);
        b.Bar(new(2, 41, 100), new(2, 24, 100), 0.12f, 0.12f, 3, far, false);
        b.Quad(
            new(-200, -0.05f, -200),
            new(-200, -0.05f, 200),
            new(200, -0.05f, 200),
            new(200, -0.05f, -200),
            Vector3.UnitY,
            Vertex.PackColour(0x7D7169)
        );
    }

    /// <summary>What nobody sees of a tower: all look from far below its roof, and not from beside it.</summary>
    static Sides Behind(Vector3 foot)
    {
        const float aside = 20,
            ahead = 85; // the menu's camera stands so far from the middle
        var hidden = Sides.Bottom | Sides.Top;
        if (Abs(foot.X) > aside)
            hidden |= foot.X > 0 ? Sides.Right : Sides.Left;
        if (Abs(foot.Z) > ahead)
            hidden |= foot.Z > 0 ? Sides.Back : Sides.Front;
        return hidden;
    }
}
