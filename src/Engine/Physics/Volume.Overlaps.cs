/*
 * Decides whether two volumes overlap. Overlap picks the test by form: the nearest point if either
 * is a sphere, the distance between inner lines for two capsules, and the package's NarrowPhase,
 * through General, for the other pairs. Nothing here reads Min or Max, so Enclose need not have
 * run before.
 */
using Jitter2.Collision;

namespace Duskline.Engine;

partial struct Volume
{
    public static bool Overlap(in Volume a, in Volume b)
    {
        if (a.Kind == VolumeKind.Sphere)
            return Vector3.DistanceSquared(b.ClosestPoint(a.Centre), a.Centre) <= a.Radius * a.Radius;
        if (b.Kind == VolumeKind.Sphere)
            return Vector3.DistanceSquared(a.ClosestPoint(b.Centre), b.Centre) <= b.Radius * b.Radius;
        if (a.Kind == VolumeKind.Capsule && b.Kind == VolumeKind.Capsule)
        {
            float reach = a.Radius + b.Radius;
            var (armA, armB) = (a.Arm, b.Arm);
            return LinesApartSquared(a.Centre - armA, 2 * armA, b.Centre - armB, 2 * armB) <= reach * reach;
        }
        if (a.Kind == VolumeKind.Box)
            return General(SupportPrimitives.CreateBox(a.Half.Package()), a, b);
        // Spheres and capsule pairs have returned above, so a is a capsule and b a box.
        return General(SupportPrimitives.CreateCapsule(a.Radius, a.HalfLength), a, b);
    }

    /// <summary>
    /// The simulation package's test for any two round-or-flat shapes; the first stands at a's place.
    /// </summary>
    static bool General<T>(in T shape, in Volume a, in Volume b)
        where T : ISupportMappable
    {
        var (turnA, turnB) = (a.Turn.Package(), b.Turn.Package());
        var (atA, atB) = (a.Centre.Package(), b.Centre.Package());
        if (b.Kind == VolumeKind.Box)
        {
            var box = SupportPrimitives.CreateBox(b.Half.Package());
            return NarrowPhase.Overlap(shape, box, turnA, turnB, atA, atB);
        }
        var capsule = SupportPrimitives.CreateCapsule(b.Radius, b.HalfLength);
        return NarrowPhase.Overlap(shape, capsule, turnA, turnB, atA, atB);
    }

    /// <summary>
    /// Squared distance between two segments, each given by its start and full span. Both spans
    /// need a length above zero, as a and e divide.
    /// </summary>
    static float LinesApartSquared(Vector3 startA, Vector3 lineA, Vector3 startB, Vector3 lineB)
    {
        var between = startA - startB;
        float a = lineA.LengthSquared();
        float b = Vector3.Dot(lineA, lineB);
        float c = Vector3.Dot(lineA, between);
        float e = lineB.LengthSquared();
        float f = Vector3.Dot(lineB, between);
        float slant = a * e - b * b;
        // Parallel lines give slant 0, so onA starts at 0 and the branches below slide it: spans
        // (0, 2, 0) from the origin and from (1, 1, 0) give onB −0.5, then onA 0.5 and a result of
        // 1.
        float onA = slant > 1e-9f ? Math.Clamp((b * f - c * e) / slant, 0, 1) : 0;
        float onB = (b * onA + f) / e;
        if (onB < 0)
        {
            onB = 0;
            onA = Math.Clamp(-c / a, 0, 1);
        }
        else if (onB > 1)
        {
            onB = 1;
            onA = Math.Clamp((b - c) / a, 0, 1);
        }
        return (startA + lineA * onA - startB - lineB * onB).LengthSquared();
    }
}
