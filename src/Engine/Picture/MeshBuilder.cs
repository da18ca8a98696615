using static System.MathF;

namespace Duskline.Engine;

/// <summary>Sides of a box in the builder's own axes.</summary>
[Flags]
public enum Sides
{
    None = 0,
    Left = 1,
    Right = 2,
    Bottom = 4,
    Top = 8,
    Front = 16,
    Back = 32,
}

/// <summary>
/// Builds a mesh face by face. Sides are turned outwards by themselves; faces are flat, edges chamfered.
/// </summary>
public sealed class MeshBuilder(int seed = 1)
{
    public readonly List<Vertex> Vertices = [];
    public readonly List<uint> Indices = [];
    public Matrix4x4 Place = Matrix4x4.Identity;
    public float Gloss,
        Emission;

    // Only for small differences of tone and shape, the same on every start.
    readonly Random random = new(seed);

    public float Between(float low, float high) => low + random.NextSingle() * (high - low);

    public int Pick(int count) => random.Next(count);

    public Mesh Build(Matrix4x4[]? binds = null)
    {
        SmoothOutline();
        return new Mesh([.. Vertices], [.. Indices], binds);
    }

    uint Corner(Vector3 position, uint normal, uint colour)
    {
        Vertices.Add(
            new()
            {
                Position = position,
                Normal = normal,
                Colour = colour,
                Smooth = normal,
                Weights = 255,
            }
        );
        return (uint)Vertices.Count - 1;
    }

    /// <summary>
    /// The face looks towards <paramref name="outwards"/>, in whatever order the corners come.
    /// </summary>
    public void Triangle(Vector3 a, Vector3 b, Vector3 c, Vector3 outwards, uint colour)
    {
        var n = Vector3.Cross(b - a, c - a);
        if (n.LengthSquared() < 1e-12f)
            return;
        if (Vector3.Dot(n, outwards) < 0)
            (b, c) = (c, b);
        (a, b, c) = (Vector3.Transform(a, Place), Vector3.Transform(b, Place), Vector3.Transform(c, Place));
        uint normal = Vertex.PackNormal(Vector3.Cross(b - a, c - a), Gloss);
        uint first = Corner(a, normal, colour);
        Corner(b, normal, colour);
        Corner(c, normal, colour);
        Indices.AddRange([first, first + 1, first + 2]);
    }

    public void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 outwards, uint colour)
    {
        var n = Vector3.Cross(c - a, d - b);
        if (Vector3.Dot(n, outwards) < 0)
            (b, d) = (d, b);
        (a, b) = (Vector3.Transform(a, Place), Vector3.Transform(b, Place));
        (c, d) = (Vector3.Transform(c, Place), Vector3.Transform(d, Place));
        uint normal = Vertex.PackNormal(Vector3.Cross(c - a, d - b), Gloss);
        uint first = Corner(a, normal, colour);
        Corner(b, normal, colour);
        Corner(c, normal, colour);
        Corner(d, normal, colour);
        Indices.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
    }

    /// <summary>
    /// A box with chamfered, lighter edges; without a chamfer it costs a quarter of the triangles. Leave out
    /// sides that nobody can see: front is −z, as houses look at the street.
    /// </summary>
    public void Box(
        Vector3 centre,
        Vector3 size,
        uint rgb,
        float chamfer = 0,
        float toneJitter = 0.05f,
        Sides without = Sides.None
    )
    {
        var half = size / 2;
        float tone = 1 + Between(-toneJitter, toneJitter);
        chamfer = Min(chamfer, Min(half.X, Min(half.Y, half.Z)) * 0.98f);
        var flat = half - new Vector3(Max(chamfer, 0));
        uint face = Vertex.PackColour(rgb, tone, Emission);
        for (int axis = 0; axis < 3; axis++)
        for (int side = -1; side <= 1; side += 2)
        {
            if ((without & (Sides)(1 << axis * 2 + (side + 1) / 2)) != 0)
                continue;
            Vector3 n = default,
                u = default,
                v = default;
            n[axis] = side;
            u[(axis + 1) % 3] = flat[(axis + 1) % 3];
            v[(axis + 2) % 3] = flat[(axis + 2) % 3];
            var middle = centre + n * half;
            Quad(middle - u - v, middle + u - v, middle + u + v, middle - u + v, n, face);
        }
        if (chamfer > 0)
            Edges(centre, half, flat, Vertex.PackColour(rgb, tone * 1.12f, Emission), without);
    }

    void Edges(Vector3 centre, Vector3 half, Vector3 flat, uint colour, Sides without)
    {
        for (int axis = 0; axis < 3; axis++)
        for (int side = 0; side < 4; side++)
        {
            var meeting =
                (Sides)(1 << (axis + 1) % 3 * 2 + (side & 1))
                | (Sides)(1 << (axis + 2) % 3 * 2 + (side >> 1));
            if ((without & meeting) != 0)
                continue;
            Vector3 along = default,
                n1 = default,
                n2 = default;
            along[axis] = flat[axis];
            n1[(axis + 1) % 3] = (side & 1) * 2 - 1;
            n2[(axis + 2) % 3] = (side >> 1) * 2 - 1;
            Vector3 a = centre + n1 * half + n2 * flat,
                b = centre + n1 * flat + n2 * half;
            Quad(a - along, a + along, b + along, b - along, n1 + n2, colour);
        }
        for (int i = 0; i < 8 && without == Sides.None; i++)
        {
            var s = new Vector3((i & 1) * 2 - 1, (i >> 1 & 1) * 2 - 1, (i >> 2 & 1) * 2 - 1);
            Triangle(
                centre + s * new Vector3(half.X, flat.Y, flat.Z),
                centre + s * new Vector3(flat.X, half.Y, flat.Z),
                centre + s * new Vector3(flat.X, flat.Y, half.Z),
                s,
                colour
            );
        }
    }

    /// <summary>A round bar, or a cone with two different radii.</summary>
    public void Bar(Vector3 a, Vector3 b, float radiusA, float radiusB, int sides, uint rgb, bool caps = true)
    {
        var along = Vector3.Normalize(b - a);
        var u = Vector3.Normalize(Vector3.Cross(along, Abs(along.Y) > 0.9f ? Vector3.UnitX : Vector3.UnitY));
        var v = Vector3.Cross(along, u);
        uint colour = Vertex.PackColour(rgb, 1 + Between(-0.05f, 0.05f), Emission);
        for (int i = 0; i < sides; i++)
        {
            float t = i * Tau / sides,
                next = (i + 1) * Tau / sides;
            var p = u * Cos(t) + v * Sin(t);
            var q = u * Cos(next) + v * Sin(next);
            Quad(a + p * radiusA, a + q * radiusA, b + q * radiusB, b + p * radiusB, p + q, colour);
            if (!caps)
                continue;
            Triangle(a, a + p * radiusA, a + q * radiusA, -along, colour);
            Triangle(b, b + p * radiusB, b + q * radiusB, along, colour);
        }
    }

    /// <summary>A lump of stone: a box whose corners have moved.</summary>
    public void Rock(Vector3 centre, Vector3 size, uint rgb, float jitter = 0.3f)
    {
        Span<Vector3> p = stackalloc Vector3[8];
        for (int i = 0; i < 8; i++)
            p[i] =
                centre
                + size / 2
                    * new Vector3((i & 1) * 2 - 1, (i >> 1 & 1) * 2 - 1, (i >> 2 & 1) * 2 - 1)
                    * new Vector3(1 - Between(0, jitter), 1 - Between(0, jitter), 1 - Between(0, jitter));
        ReadOnlySpan<int> faces = [0, 1, 3, 2, 4, 5, 7, 6, 0, 1, 5, 4, 2, 3, 7, 6, 0, 2, 6, 4, 1, 3, 7, 5];
        for (int f = 0; f < faces.Length; f += 4)
        {
            var (a, b, c, d) = (p[faces[f]], p[faces[f + 1]], p[faces[f + 2]], p[faces[f + 3]]);
            var outwards = (a + b + c + d) / 4 - centre;
            uint colour = Vertex.PackColour(rgb, Between(0.92f, 1.08f), Emission);
            Triangle(a, b, c, outwards, colour);
            Triangle(a, c, d, outwards, colour);
        }
    }

    /// <summary>Draws a part in a turned place of its own; radians.</summary>
    public void Turned(Vector3 at, float yaw, float pitch, float roll, Action part)
    {
        var before = Place;
        Place = Matrix4x4.CreateFromYawPitchRoll(yaw, pitch, roll) * Matrix4x4.CreateTranslation(at) * before;
        part();
        Place = before;
    }

    /// <summary>
    /// Gives every corner the average normal of all faces that meet there, for the outline.
    /// </summary>
    void SmoothOutline()
    {
        var sums = new Dictionary<(int, int, int), Vector3>(Vertices.Count);
        foreach (var v in Vertices)
            sums[Key(v.Position)] = sums.GetValueOrDefault(Key(v.Position)) + Vertex.UnpackNormal(v.Normal);
        for (int i = 0; i < Vertices.Count; i++)
            Vertices[i] = Vertices[i] with { Smooth = Vertex.PackNormal(sums[Key(Vertices[i].Position)]) };
        static (int, int, int) Key(Vector3 p) =>
            ((int)Round(p.X * 2000), (int)Round(p.Y * 2000), (int)Round(p.Z * 2000));
    }
}
