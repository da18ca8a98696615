namespace Duskline.Game;

/// <summary>
/// A long wall of a factory hall: piers, steel columns, and windows as high as a house through which the sun
/// falls. Stands like a house: the object at the middle of the wall's foot, the inside towards −z.
/// </summary>
public sealed class HallWall : BuiltPiece
{
    public int Bays = 2;
    public Color Wall = new(0.796f, 0.694f, 0.576f);
    public Color Dado = new(0.561f, 0.655f, 0.612f);
    public Color Steel = new(0.43f, 0.52f, 0.53f);

    /// <summary>Share of the panes that are still in their frames.</summary>
    public float Panes = 0.3f;

    /// <summary>Light that the panes let through: warm on the sunny side.</summary>
    public Color Glow = new(1, 0.71f, 0.42f);

    /// <summary>Number of the bay whose wall has been shot away, −1 = none.</summary>
    public int Breach = -1;

    public const float Bay = 6,
        Eaves = 9;
    const float Sill = 1.9f,
        Lintel = 7.5f,
        Pier = 0.55f,
        Thick = 0.3f;

    protected override void Build(MeshBuilder b)
    {
        b.Place = Matrix4x4.CreateTranslation(-Bays * Bay / 2, 0, 0);
        for (int bay = 0; bay < Bays; bay++)
        {
            float x = bay * Bay;
            Foot(b, x, bay == Breach);
            Window(b, x, bay == Breach);
            Column(b, x);
        }
        float length = Bays * Bay;
        uint steel = Rgb(Steel);
        var ends = Sides.Left | Sides.Right;
        Solid(b, new(0, 7.65f, -0.67f), new(length, 8.07f, -0.43f));
        // The crane runs on it.
        b.Box(
            new(length / 2, 7.86f, -0.55f),
            new(length, 0.42f, 0.24f),
            0xC9A050,
            0.03f,
            0.02f,
            ends | Sides.Back
        );
        b.Box(
            new(length / 2, 8.12f, -0.55f),
            new(length, 0.09f, 0.1f),
            steel,
            0,
            0.02f,
            ends | Sides.Back | Sides.Top
        );
        foreach (float y in (ReadOnlySpan<float>)[1.32f, 1.5f])
            b.Bar(new(0, y, -0.14f), new(length, y, -0.14f), 0.05f, 0.05f, 5, 0xB9764F, false);
    }

    void Foot(MeshBuilder b, float x, bool breached)
    {
        var hidden = Sides.Bottom | Sides.Left | Sides.Right;
        float tall = breached ? 0.7f : Sill;
        b.Box(new(x + Bay / 2, tall / 2, Thick / 2), new(Bay, tall, Thick), Rgb(Dado), 0, 0.02f, hidden);
        Solid(b, new(x, 0, 0), new(x + Bay, tall, Thick));
        if (breached)
        {
            for (int i = 0; i < 9; i++)
                b.Rock(
                    new(x + b.Between(0.8f, 5.2f), 0.7f, b.Between(0, 0.3f)),
                    new(b.Between(0.4f, 1), b.Between(0.2f, 0.7f), 0.4f),
                    0xA8654D
                );
            return;
        }
        b.Box(
            new(x + Bay / 2, Sill, 0.02f),
            new(Bay, 0.14f, 0.44f),
            0xEFE2CC,
            0.03f,
            0.02f,
            hidden | Sides.Back
        );
        b.Box(
            new(x + Bay / 2, 0.1f, -0.02f),
            new(Bay, 0.2f, 0.06f),
            0x5E6468,
            0,
            0.03f,
            hidden | Sides.Back
        );
    }

    void Window(MeshBuilder b, float x, bool breached)
    {
        uint wall = Rgb(Wall);
        float left = x + Pier,
            right = x + Bay - Pier,
            tall = Eaves - Sill;
        foreach (float side in (ReadOnlySpan<float>)[x + Pier / 2, x + Bay - Pier / 2])
            b.Box(
                new(side, Sill + tall / 2, Thick / 2),
                new(Pier, tall, Thick),
                wall,
                0,
                0.02f,
                Sides.Bottom | Sides.Top
            );
        b.Box(
            new(x + Bay / 2, (Lintel + Eaves) / 2, Thick / 2),
            new(right - left, Eaves - Lintel, Thick),
            wall,
            0,
            0.02f,
            Sides.Left | Sides.Right | Sides.Top
        );
        Solid(b, new(x, Sill, 0), new(left, Eaves, Thick));
        Solid(b, new(right, Sill, 0), new(x + Bay, Eaves, Thick));
        Solid(b, new(left, Lintel, 0), new(right, Eaves, Thick));
        // Cut upper corners: from afar they read as arches.
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            float corner = side < 0 ? left : right;
            foreach (float z in (ReadOnlySpan<float>)[0, Thick])
                b.Triangle(
                    new(corner, Lintel, z),
                    new(corner - side * 1.1f, Lintel, z),
                    new(corner, Lintel - 0.8f, z),
                    new(0, 0, z - 0.1f),
                    Vertex.PackColour(wall)
                );
            b.Quad(
                new(corner - side * 1.1f, Lintel, 0),
                new(corner - side * 1.1f, Lintel, Thick),
                new(corner, Lintel - 0.8f, Thick),
                new(corner, Lintel - 0.8f, 0),
                -Vector3.UnitY,
                Vertex.PackColour(wall, 0.95f)
            );
        }
        if (!breached)
            Frames(b, left, right);
    }

    void Frames(MeshBuilder b, float left, float right)
    {
        const uint iron = 0x3E4650;
        const int across = 4,
            rows = 5;
        float wide = (right - left) / across,
            tall = (Lintel - Sill) / rows;
        var thin = Sides.Top | Sides.Bottom | Sides.Back;
        for (int i = 1; i < across; i++)
            b.Box(
                new(left + i * wide, (Sill + Lintel) / 2, 0.14f),
                new(i == 2 ? 0.14f : 0.07f, Lintel - Sill, 0.06f),
                iron,
                0,
                0,
                thin
            );
        for (int i = 1; i < rows; i++)
            b.Box(
                new((left + right) / 2, Sill + i * tall, 0.14f),
                new(right - left, i == 3 ? 0.14f : 0.07f, 0.06f),
                iron,
                0,
                0,
                Sides.Left | Sides.Right | Sides.Back
            );
        uint glow = Rgb(Glow);
        for (int i = 0; i < across * rows; i++)
        {
            if (b.Between(0, 1) > Panes)
                continue;
            float x = left + (i % across) * wide,
                y = Sill + (i / across) * tall;
            uint colour = Vertex.PackColour(glow, b.Between(0.8f, 1), b.Between(0.05f, 0.1f));
            b.Quad(
                new(x, y, 0.16f),
                new(x + wide, y, 0.16f),
                new(x + wide, y + tall, 0.16f),
                new(x, y + tall, 0.16f),
                -Vector3.UnitZ,
                colour
            );
        }
    }

    void Column(MeshBuilder b, float x)
    {
        uint steel = Rgb(Steel);
        var ends = Sides.Top | Sides.Bottom;
        b.Box(
            new(x, Eaves / 2, -0.36f),
            new(0.16f, Eaves, 0.4f),
            steel,
            0,
            0.02f,
            ends | Sides.Front | Sides.Back
        );
        b.Box(new(x, Eaves / 2, -0.6f), new(0.46f, Eaves, 0.08f), steel, 0.02f, 0.02f, ends);
        Solid(b, new(x - 0.23f, 0, -0.64f), new(x + 0.23f, Eaves, 0));
        // Yellow and black, where the trucks used to turn.
        for (int i = 0; i < 4; i++)
            b.Box(
                new(x, 0.2f + i * 0.3f, -0.61f),
                new(0.5f, 0.3f, 0.1f),
                i % 2 == 0 ? 0xD8AE45u : 0x34363Cu,
                0,
                0.03f,
                ends | Sides.Back
            );
        b.Box(new(x, 7.5f, -0.6f), new(0.3f, 0.3f, 0.5f), steel, 0, 0.02f, Sides.Top | Sides.Back);
    }
}
