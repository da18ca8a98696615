namespace Duskline.Engine;

/// <summary>A mesh as one sees it in the evening sun, painted without a window: two tell how alike two meshes look.</summary>
public sealed class Sketch
{
    /// <summary>Of a picture on a machine without a graphics card.</summary>
    const int Width = 853,
        Height = 480;

    /// <summary>Degrees, from top to bottom.</summary>
    const float Fov = 50;

    /// <summary>0 to 1; colours that differ less look alike.</summary>
    const float Alike = 0.08f;
    static readonly Vector3 sun = Vector3.Normalize(new(0.28f, 0.31f, 0.9f));

    readonly Vector3[] colours = new Vector3[Width * Height];
    readonly float[] nearness = new float[Width * Height];

    public Sketch(Mesh mesh, Matrix4x4 place, Vector3 eye)
    {
        var look = Matrix4x4.CreateLookAtLeftHanded(eye, Vector3.Transform(mesh.Centre, place), Vector3.UnitY);
        float size = Height / 2 / MathF.Tan(Fov * MathF.PI / 360);
        var corners = Array.ConvertAll(
            mesh.Vertices,
            vertex =>
            {
                var at = Vector3.Transform(Vector3.Transform(vertex.Position, place), look);
                return new Vector3(Width / 2 + at.X / at.Z * size, Height / 2 - at.Y / at.Z * size, 1 / at.Z);
            }
        );
        for (int i = 0; i < mesh.Indices.Length; i += 3)
            Paint(
                corners[mesh.Indices[i]],
                corners[mesh.Indices[i + 1]],
                corners[mesh.Indices[i + 2]],
                Light(mesh.Vertices[mesh.Indices[i]], place)
            );
    }

    /// <summary>Part of the picture that looks different, seen as a whole: a line may lie a pixel further on.</summary>
    public static float Difference(Sketch one, Sketch other)
    {
        const int spot = 4; // pixels
        int count = 0;
        for (int y = 0; y < Height; y += spot)
        for (int x = 0; x < Width - spot; x += spot)
        {
            var apart = Vector3.Zero;
            for (int i = 0; i < spot * spot; i++)
            {
                int pixel = (y + i / spot) * Width + x + i % spot;
                apart += one.colours[pixel] - other.colours[pixel];
            }
            apart = Vector3.Abs(apart) / (spot * spot);
            if (Math.Max(apart.X, Math.Max(apart.Y, apart.Z)) > Alike)
                count++;
        }
        return count * spot * spot / (float)(Width * Height);
    }

    static Vector3 Light(in Vertex vertex, Matrix4x4 place)
    {
        var normal = Vector3.Normalize(Vector3.TransformNormal(Vertex.UnpackNormal(vertex.Normal), place));
        var colour = new Vector3(vertex.Colour & 255, vertex.Colour >> 8 & 255, vertex.Colour >> 16 & 255) / 255;
        float light = 0.45f + 0.1f * normal.Y + 0.45f * Math.Max(0, Vector3.Dot(normal, sun));
        return Vector3.Min(colour * light + new Vector3((vertex.Colour >> 24) / 255f), Vector3.One);
    }

    void Paint(Vector3 a, Vector3 b, Vector3 c, Vector3 colour)
    {
        float area = Area(a, b, c);
        if (area <= 0)
            return; // shows its back
        var low = Vector3.Clamp(Vector3.Min(a, Vector3.Min(b, c)), default, new(Width, Height, 0));
        var high = Vector3.Clamp(Vector3.Max(a, Vector3.Max(b, c)), default, new(Width, Height, 0));
        for (int y = (int)MathF.Ceiling(low.Y - 0.5f); y < high.Y - 0.5f; y++)
        for (int x = (int)MathF.Ceiling(low.X - 0.5f); x < high.X - 0.5f; x++)
        {
            var at = new Vector3(x + 0.5f, y + 0.5f, 0);
            float shareA = Area(at, b, c) / area,
                shareB = Area(a, at, c) / area,
                shareC = 1 - shareA - shareB,
                near = shareA * a.Z + shareB * b.Z + shareC * c.Z;
            int pixel = y * Width + x;
            if (shareA >= 0 && shareB >= 0 && shareC >= 0 && near > nearness[pixel])
                (nearness[pixel], colours[pixel]) = (near, colour);
        }
    }

    static float Area(Vector3 a, Vector3 b, Vector3 c) => (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
}
