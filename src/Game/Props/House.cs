using static System.MathF;

namespace Duskline.Game;

/// <summary>
/// A house of the street, whole or shot to pieces. The object stands at the middle of the wall's foot; the
/// wall looks towards −z, x runs along it.
/// </summary>
public sealed partial class House : BuiltPiece
{
    public int Windows = 5;
    public int Floors = 3;
    public Color Wall = new(0.788f, 0.439f, 0.353f);
    public Color Trim = new(0.937f, 0.886f, 0.8f);

    /// <summary>0 = whole, 1 = roof gone here and there, 2 = a ruin.</summary>
    public float Damage = 0.8f;
    public float Depth = 7.5f;
    public bool Shops = true;

    const float Bay = 2.6f,
        Storey = 3.15f,
        Thick = 0.35f;
    const uint Floor = 0x6E6562,
        Brick = 0xA8654D,
        Iron = 0x2E2A30,
        BackWall = 0x7B6A62;

    uint wall,
        trim;

    /// <summary>There are many, and those far away stand in the haze.</summary>
    protected override void Lighten(Mesh mesh)
    {
        mesh.Far = mesh.Lighter(Detail.Simple.FarModels);
        mesh.Tiny = (mesh.Far ?? mesh).Lighter(Detail.Simple.DistantModels * 2);
    }

    /// <summary>How many half storeys still stand, bay by bay.</summary>
    int[] Heights(MeshBuilder b)
    {
        var heights = new int[Windows];
        float walk = 0;
        for (int i = 0; i < Windows; i++)
        {
            walk += b.Between(-1.2f, 1.2f);
            float lost = Damage * (1.5f + walk + 2 * Sin(i * 1.1f + Seed));
            heights[i] = (int)Math.Clamp(Floors * 2 - Max(0, lost), 2, Floors * 2);
        }
        return heights;
    }

    /// <summary>Front, back and roof: from beside a ruin one looks into what still stands.</summary>
    void Walls(MeshBuilder b, int[] heights)
    {
        for (int bay = 0, next; bay < Windows; bay = next)
        {
            for (next = bay + 1; next < Windows && heights[next] == heights[bay]; )
                next++;
            bool whole = heights[bay] == Floors * 2;
            float left = bay * Bay,
                right = next * Bay,
                top = heights[bay] / 2 * Storey;
            Solid(b, new(left, 0, 0), new(right, top + (whole ? 0.7f : 0), Thick));
            Solid(b, new(left, 0, Depth - 0.15f), new(right, Back(heights[bay]), Depth + 0.15f));
            if (whole)
                Solid(b, new(left, top - 0.1f, 0), new(right, top + 0.1f, Depth));
        }
    }

    protected override void Build(MeshBuilder b)
    {
        (wall, trim) = (Rgb(Wall), Rgb(Trim));
        b.Place = Matrix4x4.CreateTranslation(-Windows * Bay / 2, 0, 0);
        var heights = Heights(b);
        for (int bay = 0; bay < Windows; bay++)
        {
            for (int floor = 0; floor < Floors; floor++)
                if (floor * 2 + 2 <= heights[bay])
                {
                    WindowBay(b, bay * Bay, floor * Storey, floor == 0);
                    Ledge(b, new(bay * Bay + Bay / 2, (floor + 1) * Storey, -0.03f), new(Bay, 0.2f, 0.3f));
                }
                else if (floor * 2 + 1 <= heights[bay])
                    BrokenWall(b, bay * Bay, floor * Storey);
            Roof(b, bay, heights);
        }
        Walls(b, heights);
        Sidewalls(b, heights);
        if (heights[Windows / 2] == Floors * 2)
        {
            Chimney(b);
            var mast = new Vector3(Windows * Bay * 0.3f, Floors * Storey, Depth * 0.4f);
            b.Bar(mast, mast + new Vector3(0, 3.5f, 0), 0.04f, 0.02f, 4, 0x2A2830, false);
        }
        if (Shops)
            for (int bay = 0; bay < Windows; bay++)
                if (b.Between(0, 1) < 0.45f)
                    Awning(b, bay * Bay + Bay / 2);
    }

    /// <summary>
    /// A strip of cream stone: front, top and bottom, its upper edge chamfered and lighter.
    /// </summary>
    void Ledge(MeshBuilder b, Vector3 centre, Vector3 size) =>
        b.Box(centre, size, trim, 0.03f, 0.03f, Sides.Back);

    /// <summary>How high the wall at the back still is.</summary>
    float Back(int height) => Min(height + 1, Floors * 2) * Storey / 2;

    /// <summary>With the wall at the back; only those sides that one sees from the road, or that throw a shadow.</summary>
    void Roof(MeshBuilder b, int bay, int[] heights)
    {
        float x = bay * Bay + Bay / 2;
        float back = Back(heights[bay]);
        var hidden = Sides.Back | Sides.Bottom;
        if (bay > 0 && heights[bay - 1] >= heights[bay])
            hidden |= Sides.Left;
        if (bay + 1 < Windows && heights[bay + 1] >= heights[bay])
            hidden |= Sides.Right;
        b.Box(new(x, back / 2, Depth), new(Bay, back, 0.3f), BackWall, 0, 0.06f, hidden | Sides.Top);
        if (heights[bay] < Floors * 2)
            return;
        b.Box(new(x, Floors * Storey + 0.35f, 0.1f), new(Bay, 0.7f, 0.3f), wall, 0, 0.03f, hidden | Sides.Top);
        Ledge(b, new(x, Floors * Storey + 0.74f, 0.06f), new(Bay + 0.02f, 0.14f, 0.5f));
        b.Box(
            new(x, Floors * Storey, Depth / 2),
            new(Bay, 0.2f, Depth - 0.4f),
            Floor,
            0,
            0.05f,
            hidden | Sides.Front
        );
    }

    void Sidewalls(MeshBuilder b, int[] heights)
    {
        foreach (var (x, half) in new[] { (0.12f, heights[0]), (Windows * Bay - 0.12f, heights[^1]) })
        {
            float top = half * Storey / 2 - 0.1f;
            b.Box(
                new(x, top / 2, Depth / 2 + 0.3f),
                new(0.3f, top, Depth - 0.6f),
                wall,
                0,
                0.05f,
                Sides.Bottom | Sides.Back
            );
            Solid(b, new(x - 0.15f, 0, 0.6f), new(x + 0.15f, top, Depth));
        }
        float pipe = heights[0] * Storey / 2 - 0.4f;
        b.Bar(new(0.25f, 0, -0.1f), new(0.25f, pipe, -0.1f), 0.07f, 0.07f, 5, 0x5D6A66, false);
    }

    void Chimney(MeshBuilder b)
    {
        var middle = new Vector3(Windows * Bay / 2, Floors * Storey + 1.2f, Depth / 2);
        var size = new Vector3(1.2f, 2.2f, 1.2f);
        b.Box(middle, size, 0x8F5A48, 0.05f, 0.05f, Sides.Bottom);
        Solid(b, middle - size / 2, middle + size / 2);
    }
}
