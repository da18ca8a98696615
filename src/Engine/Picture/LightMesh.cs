namespace Duskline.Engine;

/// <summary>
/// Makes the light version of a mesh that stands in for it far away and casts its shadow. Corners slide onto
/// their neighbours, those first that change the shape least; bones, colours and gloss stay as they are.
/// </summary>
sealed class LightMesh
{
    readonly Vertex[] vertices;
    readonly uint[] indices;
    readonly int[] place; // vertex → the point it stands at; several vertices share one where colours or faces meet
    readonly Vector3[] points;
    readonly Quadric[] shape;
    readonly List<int>[] members; // and back
    readonly uint[] colours; // one of the colours at each point, and whether there are others
    readonly bool[] mixed;

    public static Mesh Of(Mesh mesh, int triangles) => new LightMesh(mesh).Reduce(mesh, triangles);

    LightMesh(Mesh mesh)
    {
        vertices = [.. mesh.Vertices];
        indices = [.. mesh.Indices];
        place = new int[vertices.Length];
        var known = new Dictionary<Vector3, int>(vertices.Length);
        for (int i = 0; i < vertices.Length; i++)
        {
            if (!known.TryGetValue(vertices[i].Position, out place[i]))
                known[vertices[i].Position] = place[i] = known.Count;
        }
        points = new Vector3[known.Count];
        foreach (var (point, number) in known)
            points[number] = point;
        shape = new Quadric[points.Length];
        members = new List<int>[points.Length];
        colours = new uint[points.Length];
        mixed = new bool[points.Length];
        for (int i = 0; i < vertices.Length; i++)
        {
            (members[place[i]] ??= []).Add(i);
            ref uint colour = ref colours[place[i]];
            uint own = Hue(vertices[i].Colour);
            mixed[place[i]] |= colour != 0 && colour != own;
            colour = own;
        }
        for (int t = 0; t < indices.Length; t += 3)
        {
            var (a, b, c) = (Point(t), Point(t + 1), Point(t + 2));
            var normal = Vector3.Cross(points[b] - points[a], points[c] - points[a]);
            float area = normal.Length();
            if (area < 1e-12f)
                continue;
            var plane = new Quadric(normal / area, points[a], area);
            shape[a] += plane;
            shape[b] += plane;
            shape[c] += plane;
        }
    }

    /// <summary>
    /// The colour without its brightness, which differs everywhere with the shade in the corners.
    /// </summary>
    static uint Hue(uint colour)
    {
        uint r = colour & 255,
            g = colour >> 8 & 255,
            b = colour >> 16 & 255;
        uint most = Math.Max(r, Math.Max(g, b));
        return most < 50 ? 1 : r * 6 / most << 8 | g * 6 / most << 4 | b * 6 / most;
    }

    int Point(int corner) => place[indices[corner]];

    Mesh Reduce(Mesh mesh, int wanted)
    {
        var costs = new List<(float Cost, int From, int To)>();
        var around = new List<int>[points.Length];
        var touched = new bool[points.Length];
        for (int round = 0; round < 40 && indices.Length / 3 > 0; round++)
        {
            int left = CountAndLink(around);
            if (left <= wanted)
                break;
            costs.Clear();
            for (int t = 0; t < indices.Length; t += 3)
            for (int k = 0; k < 3; k++)
            {
                int a = Point(t + k),
                    b = Point(t + (k + 1) % 3);
                if (
                    a == b
                    || Point(t) == Point(t + 1)
                    || Point(t + 1) == Point(t + 2)
                    || Point(t) == Point(t + 2)
                )
                    continue;
                costs.Add((Cost(a, b), a, b));
                costs.Add((Cost(b, a), b, a));
            }
            costs.Sort();
            Array.Clear(touched);
            int most = Math.Max(4, costs.Count / 10);
            for (int i = 0, done = 0; i < costs.Count && done < most && left > wanted; i++)
            {
                var (_, from, to) = costs[i];
                if (touched[from] || touched[to] || Flips(around[from], from, to))
                    continue;
                touched[from] = touched[to] = true;
                foreach (int t in around[from])
                    for (int k = 0; k < 3; k++)
                        touched[Point(t + k)] = true;
                left -= Slide(around[from], from, to);
                done++;
            }
        }
        return Pack(mesh);
    }

    float Cost(int from, int to)
    {
        float length = Vector3.DistanceSquared(points[from], points[to]);
        float bend = (shape[from] + shape[to]).Error(points[to]);
        // Colours tell friend from enemy: where two meet, the border stays where it is as long as possible.
        bool border = mixed[from] && !mixed[to];
        return bend
            + length * length * (border ? 0.3f : 0.01f)
            + (colours[from] != colours[to] ? length * 1e-4f : 0);
    }

    int CountAndLink(List<int>[] around)
    {
        foreach (var list in around)
            list?.Clear();
        int count = 0;
        for (int t = 0; t < indices.Length; t += 3)
        {
            int a = Point(t),
                b = Point(t + 1),
                c = Point(t + 2);
            if (a == b || b == c || a == c)
                continue;
            count++;
            (around[a] ??= []).Add(t);
            (around[b] ??= []).Add(t);
            (around[c] ??= []).Add(t);
        }
        return count;
    }

    bool Flips(List<int> triangles, int from, int to)
    {
        foreach (int t in triangles)
        {
            int a = Point(t),
                b = Point(t + 1),
                c = Point(t + 2);
            if (a == to || b == to || c == to)
                continue;
            var before = Vector3.Cross(points[b] - points[a], points[c] - points[a]);
            Vector3 p = points[a == from ? to : a],
                q = points[b == from ? to : b],
                r = points[c == from ? to : c];
            var after = Vector3.Cross(q - p, r - p);
            if (Vector3.Dot(before, after) < 0.3f * before.Length() * after.Length())
                return true;
        }
        return false;
    }

    /// <summary>
    /// Every corner at one point goes to the other, with its own colour and normal but the other's bones.
    /// </summary>
    int Slide(List<int> triangles, int from, int to)
    {
        int gone = 0;
        shape[to] += shape[from];
        var host = vertices[members[to][0]];
        foreach (int t in triangles)
            if (Point(t) == to || Point(t + 1) == to || Point(t + 2) == to)
                gone++;
        foreach (int i in members[from])
        {
            place[i] = to;
            ref var v = ref vertices[i];
            (v.Position, v.Bones, v.Weights) = (points[to], host.Bones, host.Weights);
        }
        members[to].AddRange(members[from]);
        members[from].Clear();
        return gone;
    }

    Mesh Pack(Mesh mesh)
    {
        var corners = new List<Vertex>();
        var order = new List<uint>();
        var known = new Dictionary<(int, uint, uint), uint>();
        for (int t = 0; t < indices.Length; t += 3)
        {
            if (Point(t) == Point(t + 1) || Point(t + 1) == Point(t + 2) || Point(t) == Point(t + 2))
                continue;
            for (int k = 0; k < 3; k++)
            {
                var v = vertices[indices[t + k]];
                var key = (Point(t + k), v.Normal, v.Colour);
                if (!known.TryGetValue(key, out uint number))
                {
                    known[key] = number = (uint)corners.Count;
                    corners.Add(v);
                }
                order.Add(number);
            }
        }
        return new Mesh([.. corners], [.. order], mesh.Binds);
    }

    /// <summary>How far a place lies from a set of planes, squared and weighted by their size.</summary>
    readonly record struct Quadric(
        float Xx, float Xy, float Xz, float Yy, float Yz, float Zz, Vector3 Linear, float Rest
    )
    {
        public Quadric(Vector3 n, Vector3 through, float weight)
            : this(
                n.X * n.X * weight,
                n.X * n.Y * weight,
                n.X * n.Z * weight,
                n.Y * n.Y * weight,
                n.Y * n.Z * weight,
                n.Z * n.Z * weight,
                n * (-Vector3.Dot(n, through) * weight),
                Vector3.Dot(n, through) * Vector3.Dot(n, through) * weight
            ) { }

        public static Quadric operator +(Quadric a, Quadric b) =>
            new(
                a.Xx + b.Xx, a.Xy + b.Xy, a.Xz + b.Xz, a.Yy + b.Yy, a.Yz + b.Yz, a.Zz + b.Zz,
                a.Linear + b.Linear, a.Rest + b.Rest
            );

        public float Error(Vector3 p) =>
            p.X * (p.X * Xx + 2 * (p.Y * Xy + p.Z * Xz))
            + p.Y * (p.Y * Yy + 2 * p.Z * Yz)
            + p.Z * p.Z * Zz
            + 2 * Vector3.Dot(p, Linear)
            + Rest;
    }
}
