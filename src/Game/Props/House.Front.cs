using static System.MathF;

namespace Duskline.Game;

public sealed partial class House
{
    /// <summary>A piece of wall with a hole in it, and what is in the hole.</summary>
    void WindowBay(MeshBuilder b, float x, float y, bool ground)
    {
        bool door = ground && b.Between(0, 1) < 0.3f;
        float wide = door ? 1.2f : ground ? 1.7f : 1.15f;
        float tall = door ? 2.3f : ground ? 2.1f : 1.6f;
        float low = door ? 0 : ground ? 0.35f : 0.85f;
        float left = x + (Bay - wide) / 2,
            right = left + wide,
            bottom = y + low,
            top = bottom + tall;
        Hole(b, x, y, left, right, bottom, top);
        var middle = new Vector3(x + Bay / 2, (bottom + top) / 2, 0.26f);
        if (!door)
            Ledge(b, new(middle.X, bottom - 0.03f, 0), new(wide + 0.3f, 0.12f, 0.3f));
        Ledge(b, new(middle.X, top + 0.08f, 0.02f), new(wide + 0.34f, 0.18f, 0.18f));
        foreach (float side in (ReadOnlySpan<float>)[left - 0.04f, right + 0.04f])
            b.Box(
                new(side, middle.Y, 0),
                new(0.12f, tall, 0.08f),
                trim,
                0,
                0.03f,
                Sides.Back | Sides.Top | Sides.Bottom
            );
        float kind = b.Between(0, 1);
        Inside(b, middle, wide, tall, kind);
        if (!ground && kind is > 0.3f and < 0.5f)
            Shutters(b, middle, wide, tall);
        if (!ground && kind is > 0.5f and < 0.62f)
            Balcony(b, x, y);
        if (!ground && b.Between(0, 1) < 0.10f)
            b.Box(
                new(x + Bay * 0.82f, y + 0.7f, -0.22f),
                new(0.7f, 0.5f, 0.42f),
                0xB9B4A8,
                0.04f,
                0.05f,
                Sides.Back
            );
    }

    // Only what can be seen: four pieces of front and the four sides of the hole.
    void Hole(MeshBuilder b, float x, float y, float left, float right, float bottom, float top)
    {
        uint face = Vertex.PackColour(wall, b.Between(0.98f, 1.02f));
        uint side = Vertex.PackColour(wall, 0.92f);
        float end = x + Bay,
            roof = y + Storey;
        void Front(float x0, float y0, float x1, float y1)
        {
            if (x1 - x0 > 0.01f && y1 - y0 > 0.01f)
                b.Quad(new(x0, y0, 0), new(x1, y0, 0), new(x1, y1, 0), new(x0, y1, 0), -Vector3.UnitZ, face);
        }
        Front(x, y, left, roof);
        Front(right, y, end, roof);
        Front(left, y, right, bottom);
        Front(left, top, right, roof);
        var inwards = new Vector3(0, 0, Thick);
        Vector3 a = new(left, bottom, 0),
            c = new(right, bottom, 0),
            d = new(right, top, 0),
            e = new(left, top, 0);
        b.Quad(a, e, e + inwards, a + inwards, Vector3.UnitX, side);
        b.Quad(c, d, d + inwards, c + inwards, -Vector3.UnitX, side);
        b.Quad(e, d, d + inwards, e + inwards, -Vector3.UnitY, side);
        b.Quad(a, c, c + inwards, a + inwards, Vector3.UnitY, side);
    }

    void Inside(MeshBuilder b, Vector3 middle, float wide, float tall, float kind)
    {
        void Sheet(uint rgb, float z)
        {
            var half = new Vector3(wide / 2, tall / 2, 0);
            var at = middle + new Vector3(0, 0, z);
            var across = new Vector3(wide / 2, -tall / 2, 0);
            uint colour = Vertex.PackColour(rgb, 1, b.Emission);
            b.Quad(at - half, at + across, at + half, at - across, -Vector3.UnitZ, colour);
        }
        if (kind < 0.14f) // somebody is at home
        {
            b.Emission = 0.3f;
            Sheet(0xFFB45E, 0);
            b.Emission = 0;
        }
        else if (kind < 0.62f)
        {
            b.Gloss = 0.9f;
            Sheet(0x2B3A4A, 0);
            b.Gloss = 0;
        }
        else if (kind < 0.76f)
        {
            Sheet(0x1A1A20, 0);
            for (int i = 0; i < 4; i++)
                b.Turned(
                    middle + new Vector3(0, tall * (i * 0.25f - 0.36f), -0.2f),
                    0,
                    0,
                    b.Between(-0.15f, 0.15f),
                    () => b.Box(default, new(wide + 0.2f, 0.2f, 0.05f), 0x8A6A48, 0.01f, 0.15f, Sides.Back)
                );
        }
        else
            Sheet(0x1C1A20, 0.08f); // blown out
        if (kind >= 0.62f)
            return;
        var open = Sides.Back | Sides.Top | Sides.Bottom;
        b.Box(middle - new Vector3(0, 0, 0.03f), new(0.06f, tall, 0.06f), trim, 0, 0.05f, open);
        b.Box(
            middle + new Vector3(0, tall * 0.15f, -0.03f),
            new(wide, 0.06f, 0.06f),
            trim,
            0,
            0.05f,
            Sides.Back
        );
    }

    static void Shutters(MeshBuilder b, Vector3 middle, float wide, float tall)
    {
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            var hinge = new Vector3(middle.X + side * (wide / 2 + 0.02f), middle.Y, -0.04f);
            b.Turned(hinge, side * 0.25f, 0, 0, () =>
                b.Box(new(side * 0.27f, 0, 0), new(0.52f, tall, 0.05f), 0x4D7A74, 0.012f, 0.06f, Sides.Back));
        }
    }

    void Balcony(MeshBuilder b, float x, float y)
    {
        Ledge(b, new(x + Bay / 2, y + 0.08f, -0.45f), new(Bay * 0.8f, 0.14f, 0.9f));
        Solid(b, new(x + Bay * 0.1f, y, -0.9f), new(x + Bay * 0.9f, y + 0.15f, 0));
        b.Box(new(x + Bay / 2, y + 1, -0.86f), new(Bay * 0.8f, 0.06f, 0.06f), Iron, 0, 0.05f);
        for (int i = 0; i <= 9; i++)
            b.Bar(
                new(x + Bay * (0.1f + i * 0.8f / 9), y + 0.1f, -0.86f),
                new(x + Bay * (0.1f + i * 0.8f / 9), y + 1, -0.86f),
                0.022f,
                0.022f,
                3,
                Iron,
                false
            );
    }

    /// <summary>Jagged remains: columns of falling height with bricks showing, and iron rods.</summary>
    void BrokenWall(MeshBuilder b, float x, float y)
    {
        const int columns = 6;
        float tall = Storey * b.Between(0.35f, 0.75f);
        for (int i = 0; i < columns; i++)
        {
            tall = Math.Clamp(tall + b.Between(-0.7f, 0.7f), 0.15f, Storey * 0.95f);
            float at = x + (i + 0.5f) * Bay / columns;
            b.Box(
                new(at, y + tall / 2, 0.17f),
                new(Bay / columns, tall, Thick),
                wall,
                0,
                0.02f,
                Sides.Bottom | Sides.Back
            );
            Solid(b, new(at - Bay / columns / 2, y, 0), new(at + Bay / columns / 2, y + tall, Thick));
            float width = Bay / columns * b.Between(0.6f, 1);
            b.Box(
                new(at, y + tall + 0.05f, 0.17f),
                new(width, 0.22f, 0.3f),
                Brick,
                0,
                0.1f,
                Sides.Bottom | Sides.Back
            );
        }
        float deep = Depth * b.Between(0.4f, 0.75f);
        b.Box(new(x + Bay / 2, y, deep / 2 + 0.3f), new(Bay, 0.2f, deep), Floor, 0);
        for (int i = 0; i < 3; i++)
        {
            var foot = new Vector3(x + b.Between(0.2f, Bay), y + 0.3f, 0.3f);
            var tip =
                foot + new Vector3(b.Between(-0.3f, 0.3f), b.Between(0.7f, 1.6f), b.Between(-0.4f, 0.2f));
            b.Bar(foot, tip, 0.025f, 0.02f, 3, 0x5A3A2C, false);
        }
    }

    static readonly uint[] cloths = [0xC2493A, 0x2F7F86, 0xD9A441, 0x44618C];

    /// <summary>Metres to each side.</summary>
    const float Cloth = Bay * 0.46f;

    /// <summary>Striped cloth above a shop, sagging.</summary>
    void Awning(MeshBuilder b, float x)
    {
        uint rgb = cloths[b.Pick(4)];
        float sag = b.Between(0.35f, 0.75f);
        b.Turned(new(x, 2.95f, 0), 0, 0, b.Between(-0.06f, 0.06f), () =>
        {
            Stripes(b, sag, rgb);
            Vector3 under = new(0, -0.02f, 0);
            b.Quad(
                new Vector3(-Cloth, 0, 0) + under,
                new Vector3(Cloth, 0, 0) + under,
                new Vector3(Cloth, -sag, -1.15f) + under,
                new Vector3(-Cloth, -sag, -1.15f) + under,
                new(0, -1, 1),
                Vertex.PackColour(rgb, 0.5f)
            );
        });
    }

    static void Stripes(MeshBuilder b, float sag, uint rgb)
    {
        for (int i = 0; i < 6; i++)
        {
            float x0 = -Cloth + i * Cloth / 3,
                x1 = x0 + Cloth / 3;
            uint colour = Vertex.PackColour(i % 2 == 0 ? rgb : 0xE8DCC4);
            Vector3 a = new(x0, 0, 0),
                c = new(x1, 0, 0),
                d = new(x1, -sag, -1.15f),
                e = new(x0, -sag, -1.15f),
                low = new(0, -0.22f, -0.01f);
            b.Quad(a, c, d, e, new(0, 1, -1), colour);
            b.Quad(e, d, d + low, e + low, -Vector3.UnitZ, colour);
        }
    }
}
