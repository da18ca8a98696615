using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Duskline.Engine;

/// <summary>
/// Triangles sorted into a tree of boxes, so that a ray tests few of them. A front is clockwise as its viewer
/// sees it.
/// </summary>
public sealed class CollisionMesh
{
    const int LeafSize = 4;

    /// <summary>
    /// A leaf when Count &gt; 0; then First is its first triangle, else the first of two child nodes.
    /// </summary>
    struct Node
    {
        public Vector3 Min;
        public Vector3 Max;
        public int First;
        public int Count;
    }

    readonly Node[] nodes;
    int used = 1;

    internal readonly Vector3[] Corners;
    internal readonly int[] Triangles;
    public Vector3 Min => nodes[0].Min;
    public Vector3 Max => nodes[0].Max;

    public CollisionMesh(Vector3[] corners, int[] triangles)
    {
        Corners = corners;
        int count = triangles.Length / 3;
        var order = new int[count];
        var middles = new Vector3[count];
        for (int i = 0; i < count; i++)
        {
            order[i] = i;
            middles[i] =
                (corners[triangles[3 * i]] + corners[triangles[3 * i + 1]] + corners[triangles[3 * i + 2]])
                / 3;
        }
        nodes = new Node[Math.Max(1, 2 * count)];
        if (count > 0)
            Build(0, 0, count);
        Triangles = new int[3 * count];
        for (int i = 0; i < count; i++)
            Array.Copy(triangles, 3 * order[i], Triangles, 3 * i, 3);

        void Build(int node, int from, int to)
        {
            Vector3 min = new(float.MaxValue);
            Vector3 max = new(float.MinValue);
            Vector3 firstMiddle = min;
            Vector3 lastMiddle = max;
            for (int i = from; i < to; i++)
            {
                for (int j = 0; j < 3; j++)
                {
                    var p = corners[triangles[3 * order[i] + j]];
                    min = Vector3.Min(min, p);
                    max = Vector3.Max(max, p);
                }
                firstMiddle = Vector3.Min(firstMiddle, middles[order[i]]);
                lastMiddle = Vector3.Max(lastMiddle, middles[order[i]]);
            }
            nodes[node].Min = min;
            nodes[node].Max = max;
            if (to - from <= LeafSize)
            {
                nodes[node].First = from;
                nodes[node].Count = to - from;
                return;
            }
            var spread = lastMiddle - firstMiddle;
            int axis =
                spread.X > spread.Y
                    ? spread.X > spread.Z
                        ? 0
                        : 2
                    : spread.Y > spread.Z
                        ? 1
                        : 2;
            // Equal places are told apart by number, or the tree would differ from run to run.
            Array.Sort(
                order,
                from,
                to - from,
                Comparer<int>.Create(
                    (p, q) =>
                    {
                        int c = middles[p][axis].CompareTo(middles[q][axis]);
                        return c != 0 ? c : p.CompareTo(q);
                    }
                )
            );
            int half = (from + to) / 2;
            int left = used;
            used += 2;
            nodes[node].First = left;
            Build(left, from, half);
            Build(left + 1, half, to);
        }
    }

    /// <summary>All meshes of a model, each where its node stands.</summary>
    public static CollisionMesh Of(Model model)
    {
        var corners = new List<Vector3>();
        var triangles = new List<int>();
        foreach (var part in model.Meshes)
        {
            var place = PlaceOf(model, part.Node);
            int first = corners.Count;
            foreach (var vertex in part.Mesh.Vertices)
                corners.Add(Vector3.Transform(vertex.Position, place));
            foreach (int i in part.Mesh.Indices)
                triangles.Add(first + (int)i);
        }
        return new([.. corners], [.. triangles]);

        static Matrix4x4 PlaceOf(Model model, int index)
        {
            var node = model.Nodes[index];
            var place = Matrix4x4.CreateScale(node.Scale) * Matrix4x4.CreateFromQuaternion(node.Rotation);
            place.Translation = node.Position;
            return node.Parent < 0 ? place : place * PlaceOf(model, node.Parent);
        }
    }

    internal bool Ray(Vector3 origin, Vector3 direction, float max, out float distance, out Vector3 normal)
    {
        distance = max;
        normal = default;
        bool hit = false;
        var inverse = new Vector3(Inverse(direction.X), Inverse(direction.Y), Inverse(direction.Z));
        Span<int> waiting = stackalloc int[64];
        int count = 0;
        waiting[count++] = 0;
        while (count > 0)
        {
            ref var node = ref nodes[waiting[--count]];
            var a = (node.Min - origin) * inverse;
            var b = (node.Max - origin) * inverse;
            var low = Vector3.Min(a, b);
            var high = Vector3.Max(a, b);
            float enter = Math.Max(Math.Max(low.X, low.Y), Math.Max(low.Z, 0));
            float leave = Math.Min(Math.Min(high.X, high.Y), Math.Min(high.Z, distance));
            if (enter > leave)
                continue;
            if (node.Count == 0 && used > 1)
            {
                waiting[count++] = node.First;
                waiting[count++] = node.First + 1;
                continue;
            }
            for (int i = node.First; i < node.First + node.Count; i++)
                if (RayTriangle(i, origin, direction, ref distance, ref normal))
                    hit = true;
        }
        return hit;

        static float Inverse(float x) => 1 / (MathF.Abs(x) < 1e-12f ? 1e-12f : x);
    }

    bool RayTriangle(int i, Vector3 origin, Vector3 direction, ref float distance, ref Vector3 normal)
    {
        var corner = Corners[Triangles[3 * i]];
        var edge1 = Corners[Triangles[3 * i + 1]] - corner;
        var edge2 = Corners[Triangles[3 * i + 2]] - corner;
        var front = Vector3.Cross(edge1, edge2);
        if (Vector3.Dot(front, direction) >= 0)
            return false;
        var p = Vector3.Cross(direction, edge2);
        float determinant = Vector3.Dot(edge1, p);
        if (MathF.Abs(determinant) < 1e-12f)
            return false;
        // A hair wider than the triangle: no ray may slip between two neighbours.
        const float edge = 1e-6f;
        var from = origin - corner;
        float u = Vector3.Dot(from, p) / determinant;
        if (u < -edge || u > 1 + edge)
            return false;
        var q = Vector3.Cross(from, edge1);
        float v = Vector3.Dot(direction, q) / determinant;
        if (v < -edge || u + v > 1 + edge)
            return false;
        float t = Vector3.Dot(edge2, q) / determinant;
        if (t < 0 || t > distance)
            return false;
        distance = t;
        normal = front;
        return true;
    }

    internal Vector3 ClosestPoint(Vector3 point)
    {
        float best = float.MaxValue;
        var result = point;
        for (int i = 0; i < Triangles.Length; i += 3)
        {
            var c = ClosestOnTriangle(
                point,
                Corners[Triangles[i]],
                Corners[Triangles[i + 1]],
                Corners[Triangles[i + 2]]
            );
            float d = Vector3.DistanceSquared(c, point);
            if (d < best)
            {
                best = d;
                result = c;
            }
        }
        return result;
    }

    struct Triangle : ISupportMappable
    {
        public JVector A;
        public JVector B;
        public JVector C;

        public readonly void SupportMap(in JVector direction, out JVector result)
        {
            float a = A * direction;
            float b = B * direction;
            float c = C * direction;
            result = a > b ? (a > c ? A : C) : (b > c ? B : C);
        }

        public readonly void GetCenter(out JVector point) => point = 1f / 3 * (A + B + C);
    }

    /// <summary>
    /// Whether the other volume touches a triangle of this mesh, placed as <paramref name="self"/>.
    /// </summary>
    internal bool Overlaps(in Volume self, in Volume other)
    {
        var near = other;
        near.Enclose();
        var back = Quaternion.Conjugate(self.Turn);
        var middle = Vector3.Transform((near.Min + near.Max) / 2 - self.Centre, back) / self.MeshScale;
        var half = (near.Max - near.Min) / 2;
        var reach = Vector3.Abs(
            (
                Vector3.Abs(Vector3.Transform(new Vector3(half.X, 0, 0), back))
                + Vector3.Abs(Vector3.Transform(new Vector3(0, half.Y, 0), back))
                + Vector3.Abs(Vector3.Transform(new Vector3(0, 0, half.Z), back))
            ) / self.MeshScale
        );
        var (low, high) = (middle - reach, middle + reach);
        Span<int> waiting = stackalloc int[64];
        int count = 0;
        waiting[count++] = 0;
        while (count > 0)
        {
            ref var node = ref nodes[waiting[--count]];
            if (
                node.Min.X > high.X
                || node.Max.X < low.X
                || node.Min.Y > high.Y
                || node.Max.Y < low.Y
                || node.Min.Z > high.Z
                || node.Max.Z < low.Z
            )
                continue;
            if (node.Count == 0 && used > 1)
            {
                waiting[count++] = node.First;
                waiting[count++] = node.First + 1;
                continue;
            }
            for (int i = node.First; i < node.First + node.Count; i++)
                if (TriangleOverlaps(i, self, other))
                    return true;
        }
        return false;
    }

    bool TriangleOverlaps(int i, in Volume self, in Volume other)
    {
        var a = Corner(3 * i, self);
        var b = Corner(3 * i + 1, self);
        var c = Corner(3 * i + 2, self);
        if (other.Kind == VolumeKind.Sphere)
        {
            var nearest = ClosestOnTriangle(other.Centre, a, b, c);
            return Vector3.DistanceSquared(nearest, other.Centre) <= other.Radius * other.Radius;
        }
        // Relative to the other volume, or far from the middle of the world the test loses its digits.
        var triangle = new Triangle
        {
            A = (a - other.Centre).Package(),
            B = (b - other.Centre).Package(),
            C = (c - other.Centre).Package(),
        };
        var place = new Volume { Centre = other.Centre, Turn = Quaternion.Identity };
        return Volume.General(triangle, place, other);
    }

    Vector3 Corner(int i, in Volume self) =>
        self.Centre + Vector3.Transform(Corners[Triangles[i]] * self.MeshScale, self.Turn);

    static Vector3 ClosestOnTriangle(Vector3 p, Vector3 a, Vector3 b, Vector3 c)
    {
        var ab = b - a;
        var ac = c - a;
        var ap = p - a;
        float abA = Vector3.Dot(ab, ap);
        float acA = Vector3.Dot(ac, ap);
        if (abA <= 0 && acA <= 0)
            return a;
        var bp = p - b;
        float abB = Vector3.Dot(ab, bp);
        float acB = Vector3.Dot(ac, bp);
        if (abB >= 0 && acB <= abB)
            return b;
        float outsideAb = abA * acB - abB * acA;
        if (outsideAb <= 0 && abA >= 0 && abB <= 0)
            return a + ab * (abA / (abA - abB));
        var cp = p - c;
        float abC = Vector3.Dot(ab, cp);
        float acC = Vector3.Dot(ac, cp);
        if (acC >= 0 && abC <= acC)
            return c;
        float outsideAc = abC * acA - abA * acC;
        if (outsideAc <= 0 && acA >= 0 && acC <= 0)
            return a + ac * (acA / (acA - acC));
        float outsideBc = abB * acC - abC * acB;
        if (outsideBc <= 0 && acB - abB >= 0 && abC - acC >= 0)
            return b + (c - b) * ((acB - abB) / (acB - abB + abC - acC));
        float sum = outsideBc + outsideAc + outsideAb;
        return a + ab * (outsideAc / sum) + ac * (outsideAb / sum);
    }
}
