using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;

namespace Duskline.Engine;

partial class ColliderTable
{
    static Vector256<float> Eight(float[] values, int from) =>
        Vector256.LoadUnsafe(ref MemoryMarshal.GetArrayDataReference(values), (nuint)from);

    static uint OnLayers(uint[] layers, int from, Vector256<uint> mask) =>
        ~Vector256
            .Equals(
                Vector256.LoadUnsafe(ref MemoryMarshal.GetArrayDataReference(layers), (nuint)from) & mask,
                Vector256<uint>.Zero
            )
            .ExtractMostSignificantBits();

    public bool Nearest(
        Vector3 origin,
        Vector3 direction,
        float max,
        uint mask,
        bool triggers,
        out Hit hit
    ) => Cast(origin, direction, max, mask, triggers, default, out hit) > 0;

    public int AllOnRay(
        Vector3 origin,
        Vector3 direction,
        float max,
        uint mask,
        bool triggers,
        Span<Hit> hits
    ) => hits.IsEmpty ? 0 : Cast(origin, direction, max, mask, triggers, hits, out _);

    /// <summary>With an empty buffer it looks for the nearest hit only.</summary>
    int Cast(
        Vector3 origin, Vector3 direction, float max, uint mask, bool triggers, Span<Hit> all, out Hit nearest
    )
    {
        Sync();
        nearest = default;
        float length = direction.Length();
        if (length < 1e-12f || !(max > 0))
            return 0;
        direction /= length;
        bool onlyNearest = all.IsEmpty;
        int found = 0;

        var (x, y, z) = (Inverse(direction.X), Inverse(direction.Y), Inverse(direction.Z));
        var (nearX, farX) = x > 0 ? (minX, maxX) : (maxX, minX);
        var (nearY, farY) = y > 0 ? (minY, maxY) : (maxY, minY);
        var (nearZ, farZ) = z > 0 ? (minZ, maxZ) : (maxZ, minZ);
        var (fromX, fromY, fromZ) = (
            Vector256.Create(origin.X),
            Vector256.Create(origin.Y),
            Vector256.Create(origin.Z)
        );
        var (inverseX, inverseY, inverseZ) = (Vector256.Create(x), Vector256.Create(y), Vector256.Create(z));
        var masks = Vector256.Create(mask);
        var limit = Vector256.Create(max);

        for (int i = 0; i < count; i += 8)
        {
            var enter = Vector256.Max(
                Vector256.Max((Eight(nearX, i) - fromX) * inverseX, (Eight(nearY, i) - fromY) * inverseY),
                Vector256.Max((Eight(nearZ, i) - fromZ) * inverseZ, Vector256<float>.Zero)
            );
            var leave = Vector256.Min(
                Vector256.Min((Eight(farX, i) - fromX) * inverseX, (Eight(farY, i) - fromY) * inverseY),
                Vector256.Min((Eight(farZ, i) - fromZ) * inverseZ, limit)
            );
            uint candidates =
                Vector256.LessThanOrEqual(enter, leave).ExtractMostSignificantBits()
                & OnLayers(layers, i, masks);
            for (; candidates != 0; candidates &= candidates - 1)
            {
                var collider = colliders[i + BitOperations.TrailingZeroCount(candidates)]!;
                if (collider.IsTrigger && !triggers || !collider.Counts)
                    continue;
                if (!collider.Volume.Ray(origin, direction, max, out float distance, out var normal))
                    continue;
                var hit = new Hit
                {
                    Collider = collider,
                    Distance = distance,
                    Normal = normal,
                    Point = origin + direction * distance,
                };
                if (!onlyNearest)
                {
                    all[found++] = hit;
                    if (found == all.Length)
                        return found;
                }
                else if (found == 0 || distance < max)
                {
                    found = 1;
                    nearest = hit;
                    max = distance;
                    limit = Vector256.Create(distance);
                }
            }
        }
        return found;

        static float Inverse(float v) => 1 / (MathF.Abs(v) < 1e-12f ? (v < 0 ? -1e-12f : 1e-12f) : v);
    }

    public int Overlapping(Volume volume, uint mask, bool triggers, Span<Collider?> found)
    {
        volume.Enclose();
        int number = 0;
        var boxes = new BoxSearch(this, volume.Min, volume.Max, mask);
        while (number < found.Length && boxes.Next() is { } collider)
        {
            if (collider.IsTrigger && !triggers || !collider.Counts)
                continue;
            if (volume.Kind == VolumeKind.Capsule && Apart(volume, collider.Volume))
                continue;
            if (Volume.Overlap(volume, collider.Volume))
                found[number++] = collider;
        }
        return number;
    }

    /// <summary>
    /// What this trigger may notice: with the same body, or none on either side, nothing ever enters. That is asked
    /// before the exact test, or all the scenery of a street would take it in each step.
    /// </summary>
    public int Entering(Collider trigger, uint mask, Span<Collider?> found)
    {
        var body = trigger.Body;
        int number = 0;
        var boxes = new BoxSearch(this, trigger.Volume.Min, trigger.Volume.Max, mask);
        while (number < found.Length && boxes.Next() is { } collider)
            if (collider.Counts && collider.Body != body && Volume.Overlap(trigger.Volume, collider.Volume))
                found[number++] = collider;
        return number;
    }

    /// <summary>Solid colliders whose world box touches this one.</summary>
    public int InBox(Vector3 min, Vector3 max, uint mask, Span<Collider?> found)
    {
        int number = 0;
        var boxes = new BoxSearch(this, min, max, mask);
        while (number < found.Length && boxes.Next() is { } collider)
            if (!collider.IsTrigger && collider.Counts)
                found[number++] = collider;
        return number;
    }

    /// <summary>
    /// A quick test that spares the exact one for a long capsule and a box far from its line.
    /// </summary>
    static bool Apart(in Volume capsule, in Volume other)
    {
        if (other.Kind != VolumeKind.Box)
            return false;
        var arm = capsule.Arm;
        var between = other.Centre - capsule.Centre;
        float along = Math.Clamp(Vector3.Dot(between, arm) / arm.LengthSquared(), -1, 1);
        float reach = capsule.Radius + other.Half.Length();
        return (between - arm * along).LengthSquared() > reach * reach;
    }

    /// <summary>Walks over the colliders whose world box touches a given one, in order of creation.</summary>
    ref struct BoxSearch
    {
        readonly ColliderTable table;
        readonly Vector256<float> lowX;
        readonly Vector256<float> lowY;
        readonly Vector256<float> lowZ;
        readonly Vector256<float> highX;
        readonly Vector256<float> highY;
        readonly Vector256<float> highZ;
        readonly Vector256<uint> masks;
        int at = -8;
        uint candidates;

        public BoxSearch(ColliderTable table, Vector3 min, Vector3 max, uint mask)
        {
            table.Sync();
            this.table = table;
            (lowX, lowY, lowZ) = (Vector256.Create(min.X), Vector256.Create(min.Y), Vector256.Create(min.Z));
            (highX, highY, highZ) = (
                Vector256.Create(max.X),
                Vector256.Create(max.Y),
                Vector256.Create(max.Z)
            );
            masks = Vector256.Create(mask);
        }

        public Collider? Next()
        {
            while (candidates == 0)
            {
                at += 8;
                if (at >= table.count)
                    return null;
                var touching =
                    Vector256.LessThanOrEqual(Eight(table.minX, at), highX)
                    & Vector256.GreaterThanOrEqual(Eight(table.maxX, at), lowX)
                    & Vector256.LessThanOrEqual(Eight(table.minY, at), highY)
                    & Vector256.GreaterThanOrEqual(Eight(table.maxY, at), lowY)
                    & Vector256.LessThanOrEqual(Eight(table.minZ, at), highZ)
                    & Vector256.GreaterThanOrEqual(Eight(table.maxZ, at), lowZ);
                candidates = touching.ExtractMostSignificantBits() & OnLayers(table.layers, at, masks);
            }
            int slot = at + BitOperations.TrailingZeroCount(candidates);
            candidates &= candidates - 1;
            return table.colliders[slot];
        }
    }
}
