namespace Duskline.Engine;

/// <summary>A corner of a band of light, as the graphics card reads it.</summary>
public readonly record struct RibbonCorner(Vector3 Position, uint Colour);

public sealed partial class PictureSystem
{
    /// <summary>Triangles of all trails and lines.</summary>
    public readonly List<RibbonCorner> RibbonCorners = new(1024);

    Sprite3[] sprites = new Sprite3[2048];
    float[] distances = new float[2048];

    /// <summary>One particle: three rows.</summary>
    struct Sprite3
    {
        public Vector4 PlaceSize,
            Colour,
            Shape;
    }

    void CollectSprites(View view)
    {
        int count = 0;
        foreach (var emitter in Emitters)
        {
            if ((1u << emitter.Object.Layer & view.Layers) == 0)
                continue;
            var start = emitter.Color.Linear() * emitter.Brightness;
            var end = emitter.EndColor.Linear() * emitter.Brightness;
            int step = Detail.Particles < 1 && emitter.count > 12 ? 2 : 1; // a few stay a few
            for (int i = 0; i < emitter.count; i += step)
            {
                ref var p = ref emitter.particles[i];
                var at = p.At - view.Origin;
                float depth = Vector3.Dot(at - view.Eye, view.Forward);
                if (depth < (emitter.Kind == ParticleKind.Glow ? 1 : 0.1f)) // a spark at the lens would look like a moon
                    continue;
                if (count == sprites.Length)
                {
                    Array.Resize(ref sprites, count * 2);
                    Array.Resize(ref distances, count * 2);
                }
                float age = p.Age / p.Life;
                float alpha = emitter.Color.A + (emitter.EndColor.A - emitter.Color.A) * age;
                if (emitter.Kind == ParticleKind.Puff)
                    alpha *= Math.Min(1, age * 8); // smoke grows out of nothing
                sprites[count] = new()
                {
                    PlaceSize = new(at, emitter.Size.X + (emitter.Size.Y - emitter.Size.X) * age),
                    Colour = new(Vector3.Lerp(start, end, age), alpha),
                    Shape = new(p.Turn, (int)emitter.Kind, emitter.Stretch, 0),
                };
                // Lights add up in any order; only smoke has to lie over smoke.
                distances[count++] = emitter.Kind == ParticleKind.Puff ? -depth : float.MaxValue;
            }
        }
        Array.Sort(distances, sprites, 0, count);
        view.FirstSprite = Room(count * 3);
        view.SpriteCount = count;
        view.PuffCount = distances.AsSpan(0, count).IndexOf(float.MaxValue) is >= 0 and var puffs ? puffs : count;
        for (int i = 0; i < count; i++)
        {
            Rows[RowCount++] = sprites[i].PlaceSize;
            Rows[RowCount++] = sprites[i].Colour;
            Rows[RowCount++] = sprites[i].Shape;
        }
    }

    void CollectRibbons(View view)
    {
        view.FirstRibbonCorner = RibbonCorners.Count;
        foreach (var trail in Trails)
        {
            if ((1u << trail.Object.Layer & view.Layers) == 0)
                continue;
            for (int i = 0; i + 1 < trail.Count; i++)
                Ribbon(view, trail.At(i + 1), trail.At(i), trail.Width, trail.Color, trail.Strength(i + 1), trail.Strength(i));
        }
        foreach (var line in Lines)
            if ((1u << line.Object.Layer & view.Layers) != 0)
                Ribbon(view, line.From, line.To, line.Width, line.Color, 1, 1);
        view.RibbonCornerCount = RibbonCorners.Count - view.FirstRibbonCorner;
    }

    void Ribbon(View view, Vector3 a, Vector3 b, float width, Color colour, float strengthA, float strengthB)
    {
        (a, b) = (a - view.Origin, b - view.Origin);
        var way = b - a;
        var side = Vector3.Cross(way, view.Eye - a);
        if (side.LengthSquared() < 1e-10f)
            return;
        side = Vector3.Normalize(side);
        var first = new RibbonEnd(view.Eye, a, side, width, colour, strengthA);
        var last = new RibbonEnd(view.Eye, b, side, width, colour, strengthB);
        float nearest = Vector3.Dot(view.Eye - a, way) / way.LengthSquared();
        if (nearest is > 0 and < 1)
        {
            // What flies past the eye would be as wide there as its far ends may be: a pale band across the picture.
            float strength = strengthA + (strengthB - strengthA) * nearest;
            var middle = new RibbonEnd(view.Eye, a + way * nearest, side, width, colour, strength);
            Band(first, middle);
            first = middle;
        }
        Band(first, last);
    }

    void Band(in RibbonEnd a, in RibbonEnd b)
    {
        RibbonCorners.Add(new(a.Left, a.Colour));
        RibbonCorners.Add(new(a.Right, a.Colour));
        RibbonCorners.Add(new(b.Right, b.Colour));
        RibbonCorners.Add(new(a.Left, a.Colour));
        RibbonCorners.Add(new(b.Right, b.Colour));
        RibbonCorners.Add(new(b.Left, b.Colour));
    }

    /// <summary>Never wider than a few pixels, and fading before the eye.</summary>
    readonly struct RibbonEnd
    {
        public readonly Vector3 Left,
            Right;
        public readonly uint Colour;

        public RibbonEnd(Vector3 eye, Vector3 at, Vector3 side, float width, Color colour, float strength)
        {
            float distance = Vector3.Distance(at, eye);
            side *= Math.Min(width, distance * 0.0016f);
            (Left, Right) = (at - side, at + side);
            float seen = colour.A * strength * Math.Clamp((distance - 0.4f) / 1.6f, 0, 1);
            Colour = Byte(colour.R) | Byte(colour.G) << 8 | Byte(colour.B) << 16 | Byte(seen) << 24;
            static uint Byte(float v) => (uint)(Math.Clamp(v, 0, 1) * 255);
        }
    }

    readonly int[] decalMeshes = [-1, -1, -1, -1, -1];

    void CollectDecals(View view)
    {
        view.Decals.Clear();
        if (Decals.Count == 0)
            return;
        var frustum = new Frustum(view.LookAndLens);
        for (int kind = 0; kind < decalMeshes.Length; kind++)
        {
            int first = Room(Decals.Count * 4);
            bool lamps = false;
            foreach (var decal in Decals)
            {
                if ((int)decal.Kind != kind || (1u << decal.Object.Layer & view.Layers) == 0)
                    continue;
                var place = decal.Object.Place();
                place.Translation -= view.Origin;
                float radius = Math.Max(decal.Size.X, decal.Size.Y) * 0.71f;
                var centre = new Vector4(place.Translation, 1);
                if (!frustum.Sees(centre, radius) || radius < Vector4.Dot(frustum.Depth, centre) * 0.003f)
                    continue;
                lamps |= IsLit(view, centre, radius);
                Write(Matrix4x4.CreateScale(decal.Size.X, 1, decal.Size.Y) * place);
                Rows[RowCount++] = new(decal.Color.Linear(), 0);
            }
            if (RowCount > first)
                view.Decals.Add(new(DecalMesh(kind), first / 4, (RowCount - first) / 4, SurfaceOf((DecalKind)kind), lamps));
        }
    }

    static Surface SurfaceOf(DecalKind kind) =>
        kind switch
        {
            DecalKind.Puddle => Surface.Puddle,
            DecalKind.Beam => Surface.Beam,
            _ => Surface.Mark,
        };

    // The colour's fourth byte tells the shader what to paint.
    int DecalMesh(int kind)
    {
        if (decalMeshes[kind] >= 0)
            return decalMeshes[kind];
        ReadOnlySpan<float> marks = [0, 0.2f, 0.5f, 0.8f, 1];
        var b = new MeshBuilder();
        b.Quad(
            new(-0.5f, 0, -0.5f),
            new(-0.5f, 0, 0.5f),
            new(0.5f, 0, 0.5f),
            new(0.5f, 0, -0.5f),
            Vector3.UnitY,
            Vertex.PackColour(0xFFFFFF, 1, marks[kind])
        );
        return decalMeshes[kind] = Number(b.Build());
    }
}
