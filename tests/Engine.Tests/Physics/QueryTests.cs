namespace Duskline.Engine.Tests;

public class QueryTests
{
    [Fact]
    public void Ray_finds_the_nearest_that_it_does_not_start_in()
    {
        using var yard = new Yard();
        var far = Yard.Ball(new(0, 0, 20));
        var near = Yard.Box(new(0, 0, 10), Vector3.One);
        var around = Yard.Ball(default, 2);
        Assert.True(
            Physics.Raycast(default, new(0, 0, 7), float.PositiveInfinity, Layers.Default, out var hit)
        );
        Assert.Equal((near, 9.5f, new Vector3(0, 0, -1)), (hit.Collider, hit.Distance, hit.Normal));
        Assert.Equal(new(0, 0, 9.5f), hit.Point);

        Assert.Null(Yard.Ahead(max: 0));
        Assert.Null(Yard.Ahead(max: 9.4f));
        Assert.True(
            Physics.Linecast(default, new(0, 0, 10), Layers.Default, out _),
            "a line that ends inside hits"
        );
        Assert.Same(far, Yard.Ahead(from: new(0, 0, 10)));

        var all = new Hit[3];
        Assert.Equal(2, Physics.RaycastAll(default, Vector3.UnitZ, 100, Layers.Default, all));
        Assert.Equal([far, near], all.Take(2).Select(h => h.Collider));
        var touching = new Collider?[2];
        Assert.Equal(2, Physics.OverlapSphere(new(0, 0, 5), 30, Layers.Default, touching));
        Assert.Equal([far, near], touching);
        Assert.Equal(1, Physics.OverlapCapsule(new(0, 3, 0), new(0, 9, 0), 1.2f, Layers.Default, touching));
        Assert.Same(around, touching[0]);
    }

    [Fact]
    public void Every_change_counts_for_the_next_ray()
    {
        using var yard = new Yard();
        var parent = Yard.At(default);
        var pane = Yard.At(new(0, 0, 5), parent).Add<BoxCollider>();
        var behind = Yard.Ball(new(0, 0, 20));

        void Gone(string how, Action change, Action back)
        {
            Assert.True(Yard.Ahead() == pane, "before: " + how);
            change();
            Assert.True(Yard.Ahead() == behind, how);
            back();
        }
        Gone("switched off", () => pane.Enabled = false, () => pane.Enabled = true);
        Gone("parent inactive", () => parent.SetActive(false), () => parent.SetActive(true));
        Gone("parent moved", () => parent.LocalPosition = new(9, 0, 0), () => parent.LocalPosition = default);
        Gone("layer that no ray hits", () => pane.Object.Layer = Layers.NoRays, () => pane.Object.Layer = 0);
        Gone("shrunk and aside", () => pane.Center = new(0, 3, 0), () => pane.Center = default);
        var other = Yard.At(new(0, 50, 0));
        Gone(
            "other parent",
            () => pane.Object.SetParent(other, false),
            () => pane.Object.SetParent(parent, false)
        );
        pane.IsTrigger = true;
        Assert.Same(pane, Yard.Ahead());
        Assert.Same(behind, Yard.Ahead(triggers: false));
        Gone("destroyed", () => World.Destroy(pane.Object), () => { });
    }

    [Fact]
    public void Older_colliders_come_first_even_if_they_woke_later()
    {
        using var yard = new Yard();
        var pooled = Yard.At(new(0, 0, 5));
        pooled.SetActive(false);
        var old = pooled.Add<SphereCollider>();
        var young = Yard.Ball(new(0, 0, 3));
        pooled.SetActive(true);
        var found = new Collider?[4];
        Assert.Equal(2, Physics.OverlapSphere(default, 50, Layers.Default, found));
        Assert.Equal([old, young], found.Take(2));
    }

    /// <summary>Random shapes: what a ray says must agree with walking along it in small steps.</summary>
    [Fact]
    public void Rays_agree_with_the_shapes()
    {
        using var yard = new Yard();
        var chance = new Random(5);
        Vector3 Point(float size) =>
            (new Vector3(chance.NextSingle(), chance.NextSingle(), chance.NextSingle()) - new Vector3(0.5f))
            * size;
        var hits = new int[3];
        for (int i = 0; i < 3000; i++)
        {
            var turn = Quaternion.CreateFromYawPitchRoll(chance.NextSingle() * 6, chance.NextSingle() * 6, 1);
            var size = Point(1) + new Vector3(1);
            var shape = (i % 3) switch
            {
                0 => Volume.Sphere(Point(2), 0.8f),
                1 => Volume.Box(Point(2), size, turn),
                _ => Volume.Capsule(Point(2), turn, size.X, 0.4f),
            };
            var from = Vector3.Normalize(Point(2)) * 6;
            var direction = Vector3.Normalize(Point(2) - from);
            bool Inside(float t)
            {
                var p = from + direction * t;
                return shape.ClosestPoint(p) == p;
            }
            bool hit = shape.Ray(from, direction, 20, out float distance, out var normal);
            hits[i % 3] += hit ? 1 : 0;
            for (float t = 0; t < (hit ? distance - 0.01f : 12); t += 0.05f)
                Assert.False(
                    Inside(t),
                    $"{shape.Kind} {i}: inside at {t} before the hit at {(hit ? distance : 99)}"
                );
            if (!hit)
                continue;
            Assert.True(Vector3.Dot(normal, direction) <= 0 && MathF.Abs(normal.Length() - 1) < 1e-3f);
            Assert.InRange(
                Vector3.Distance(
                    shape.ClosestPoint(from + direction * distance),
                    from + direction * distance
                ),
                0,
                2e-3f
            );
        }
        Assert.All(hits, number => Assert.InRange(number, 150, 1000));
    }

    [Fact]
    public void Overlaps_of_all_pairs_of_shapes()
    {
        using var yard = new Yard();
        // Each reaches 0.5 m up or down from its centre.
        Volume[] Shapes(Vector3 at) =>
            [
                Volume.Sphere(at, 0.5f),
                Volume.Box(at, new(0.5f), Quaternion.CreateFromYawPitchRoll(1, 0, 0)),
                Volume.Capsule(at - new Vector3(0.4f, 0, 0), at + new Vector3(0.4f, 0, 0), 0.5f),
            ];
        foreach (var low in Shapes(default))
        foreach (var (near, far) in Shapes(new(0, 0.98f, 0)).Zip(Shapes(new(0, 1.02f, 0))))
        {
            Assert.True(Volume.Overlap(low, near), $"{low.Kind} {near.Kind}");
            Assert.False(Volume.Overlap(low, far), $"{low.Kind} {far.Kind}");
        }
    }
}
