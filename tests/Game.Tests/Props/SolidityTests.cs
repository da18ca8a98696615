using System.Numerics;

namespace Duskline.Game.Tests;

/// <summary>
/// What stops a bullet is what one sees. A failure names the thing, from where its colliders and its model differ, and at
/// which place of it: mend the colliders in <c>content/props</c>.
/// </summary>
public class SolidityTests
{
    const float Cell = 0.05f;

    /// <summary>A hand's breadth, in cells, and one more for their size.</summary>
    const int Hand = 3;

    /// <summary>Half of what is thin: rails and legs may let bullets through.</summary>
    const int Thin = 2;

    /// <summary>What lies on the ground or hangs over all heads may, too.</summary>
    const float Shin = 0.45f,
        Overhead = 2.2f;

    // Without "Loot", where panes are: they break.
    static readonly Layers solid = Layers.Of("Default", "Ground", "Obstacle", "Prop");

    [Fact]
    public void Bullets_stop_where_something_is_seen_and_nowhere_else()
    {
        using var game = new TestHost();
        var faults = new List<string>();
        foreach (var template in Assets.All<Template>("props"))
        {
            var thing = World.Clone(template);
            var corners = Corners(thing);
            var colliders = new List<Collider>();
            thing.GetAllInChildren(colliders);
            if (corners.Count > 0 && colliders.Exists(one => !one.IsTrigger && solid.Has(one.Object.Layer)))
                for (int turn = 0; turn < 180; turn += 45)
                    if (Difference(corners, turn) is { } fault)
                        faults.Add($"{template.Key}, turned by {turn}: {fault}");
            World.Destroy(thing);
            game.Frames();
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>Of all triangles, but for those of panes.</summary>
    static List<Vector3> Corners(SceneObject thing)
    {
        var corners = new List<Vector3>();
        var views = new List<MeshView>();
        thing.GetAllInChildren(views);
        foreach (var view in views.Where(view => !view.Object.GetInParents<BreakableGlass>().Alive()))
        foreach (uint corner in view.Mesh!.Indices)
            corners.Add(view.Object.ToWorld(view.Mesh.Vertices[corner].Position));
        return corners;
    }

    /// <summary>Looks down on it as somebody does who aims at it from ten metres away.</summary>
    static string? Difference(List<Vector3> corners, float turn)
    {
        var look = Maths.FromEuler(new(6, turn, 0));
        var on = Vector3.Transform(Vector3.UnitZ, look);
        var seen = corners.ConvertAll(corner => Vector3.Transform(corner, Quaternion.Conjugate(look)));
        var (low, high) = Around(seen);
        var (left, right) = Around(corners);
        int wide = (int)((high.X - low.X) / Cell) + 20;
        int tall = (int)((high.Y - low.Y) / Cell) + 20;
        var start = low - new Vector3(10 * Cell, 10 * Cell, 1);
        var model = new float[wide, tall]; // metres to it, 0 = one looks past it
        for (int i = 0; i < seen.Count; i += 3)
            Draw(model, (seen[i] - start) / Cell, (seen[i + 1] - start) / Cell, (seen[i + 2] - start) / Cell);
        var stop = new float[wide, tall];
        for (int x = 0; x < wide; x++)
        for (int y = 0; y < tall; y++)
            if (Physics.Raycast(From(x, y), on, 100, solid, out var hit, triggers: false))
                stop[x, y] = hit.Distance;

        for (int x = Hand; x < wide - Hand; x++)
        for (int y = Hand; y < tall - Hand; y++)
        {
            if (stop[x, y] > 0 && !Any(model, x, y, Hand) && !EndsInGround(From(x, y), stop[x, y]))
                return $"air stops bullets at {From(x, y) + on * stop[x, y]:0.00}";
            var place = From(x, y) + on * model[x, y];
            if (place.Y is > Shin and < Overhead && All(model, x, y, Thin) && !Any(stop, x, y, Hand))
                return $"bullets pass through it at {place:0.00}";
        }
        return null;

        Vector3 From(int x, int y) =>
            Vector3.Transform(start + new Vector3((x + 0.5f) * Cell, (y + 0.5f) * Cell, 0), look);

        // Below a car one sees the ground: a bullet ends there, or has before it gets to the collider.
        bool EndsInGround(Vector3 from, float stopped)
        {
            float far = -from.Y / on.Y;
            var ground = from + on * far;
            return far < stopped
                || ground.X > left.X && ground.X < right.X && ground.Z > left.Z && ground.Z < right.Z;
        }
    }

    static (Vector3 Low, Vector3 High) Around(List<Vector3> points) =>
        (points.Aggregate(Vector3.Min), points.Aggregate(Vector3.Max));

    static void Draw(float[,] depth, Vector3 a, Vector3 b, Vector3 c)
    {
        float area = Twice(a, b, c);
        if (area == 0)
            return;
        var low = Vector3.Min(a, Vector3.Min(b, c));
        var high = Vector3.Max(a, Vector3.Max(b, c));
        for (int x = (int)low.X; x <= (int)high.X; x++)
        for (int y = (int)low.Y; y <= (int)high.Y; y++)
        {
            var p = new Vector3(x + 0.5f, y + 0.5f, 0);
            var (ofA, ofB, ofC) = (Twice(b, c, p) / area, Twice(c, a, p) / area, Twice(a, b, p) / area);
            if (ofA < 0 || ofB < 0 || ofC < 0)
                continue;
            float far = (a.Z * ofA + b.Z * ofB + c.Z * ofC) * Cell;
            if (depth[x, y] == 0 || far < depth[x, y])
                depth[x, y] = far;
        }

        static float Twice(Vector3 a, Vector3 b, Vector3 c) =>
            (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
    }

    static bool Any(float[,] depth, int x, int y, int reach) => Count(depth, x, y, reach, stopAt: true);

    static bool All(float[,] depth, int x, int y, int reach) => !Count(depth, x, y, reach, stopAt: false);

    /// <summary>Whether there is such a cell around this one.</summary>
    static bool Count(float[,] depth, int x, int y, int reach, bool stopAt)
    {
        for (int i = -reach; i <= reach; i++)
        for (int k = -reach; k <= reach; k++)
            if (i * i + k * k <= reach * reach && depth[x + i, y + k] > 0 == stopAt)
                return true;
        return false;
    }
}
