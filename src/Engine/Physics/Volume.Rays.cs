/*
 * Finds where a ray first meets a volume, and the outward normal there. Ray hands over to one
 * method per form, each working relative to the volume's centre, own axes or inner line. All three
 * turn down a start inside the volume and hits beyond max. Distance and normal count only when the
 * result is true, since a miss can leave a distance behind.
 */
namespace Duskline.Engine;

partial struct Volume
{
    /// <summary>Exact ray test; the direction has length 1. A start inside the volume gives no hit.</summary>
    public readonly bool Ray(
        Vector3 origin,
        Vector3 direction,
        float max,
        out float distance,
        out Vector3 normal
    ) =>
        Kind switch
        {
            VolumeKind.Sphere => RaySphere(origin, direction, max, out distance, out normal),
            VolumeKind.Box => RayBox(origin, direction, max, out distance, out normal),
            _ => RayCapsule(origin, direction, max, out distance, out normal),
        };

    readonly bool RaySphere(
        Vector3 origin,
        Vector3 direction,
        float max,
        out float distance,
        out Vector3 normal
    )
    {
        distance = 0;
        normal = default;
        var from = origin - Centre;
        float towards = Vector3.Dot(from, direction);
        float outside = from.LengthSquared() - Radius * Radius;
        // Outside the ball, a positive dot product means the ray is already moving away from the
        // centre.
        if (outside <= 0 || towards > 0)
            return false;
        float root = towards * towards - outside;
        if (root < 0)
            return false;
        // The smaller root is the entry point. From 5 in front of the centre with radius 1:
        // towards −5, outside 24, root 1, distance 4.
        distance = -towards - MathF.Sqrt(root);
        if (distance > max)
            return false;
        normal = (from + direction * distance) / Radius;
        return true;
    }

    readonly bool RayBox(Vector3 origin, Vector3 direction, float max, out float distance, out Vector3 normal)
    {
        distance = 0;
        normal = default;
        var back = Quaternion.Conjugate(Turn);
        var from = Vector3.Transform(origin - Centre, back);
        var along = Vector3.Transform(direction, back);
        float enter = float.NegativeInfinity;
        // Starting at max makes a box that begins farther away fail the enter > leave check.
        float leave = max;
        int side = -1;
        for (int i = 0; i < 3; i++)
        {
            if (MathF.Abs(along[i]) < 1e-9f)
            {
                // Parallel to this pair of faces, the ray can't cross them: it either misses or
                // gets no limit from this axis.
                if (MathF.Abs(from[i]) > Half[i])
                    return false;
                continue;
            }
            float a = (-Half[i] - from[i]) / along[i];
            float b = (Half[i] - from[i]) / along[i];
            if (a > b)
                (a, b) = (b, a);
            if (a > enter)
            {
                enter = a;
                side = i;
            }
            leave = Math.Min(leave, b);
            if (enter > leave)
                return false;
        }
        // A negative enter means that the start is inside the box or past its entry face.
        if (side < 0 || enter < 0)
            return false;
        distance = enter;
        var face = Vector3.Zero;
        face[side] = along[side] > 0 ? -1 : 1;
        normal = Vector3.Transform(face, Turn);
        return true;
    }

    readonly bool RayCapsule(
        Vector3 origin,
        Vector3 direction,
        float max,
        out float distance,
        out Vector3 normal
    )
    {
        distance = 0;
        normal = default;
        var arm = Arm;
        var line = 2 * arm;
        var from = origin - (Centre - arm);
        float lineSquared = Vector3.Dot(line, line);
        float lineAlong = Vector3.Dot(line, direction);
        float lineFrom = Vector3.Dot(line, from);
        var nearest = line * Math.Clamp(lineFrom / lineSquared, 0, 1);
        if ((from - nearest).LengthSquared() <= Radius * Radius)
            return false;

        // First the endless cylinder around the line: a·t² + 2b·t + c = 0.
        float a = lineSquared - lineAlong * lineAlong;
        // For a ray along the line: the start as seen from the centre of the round end it meets
        // first.
        var end = lineAlong > 0 ? from : from - line;
        if (a > 1e-9f)
        {
            // All terms are scaled by lineSquared, which spares normalising the line. With half
            // length 1, radius 0.5 and a ray along +x from 3 beside the centre: a 4, b −12, c 35,
            // root 4, distance 2.5.
            float b = lineSquared * Vector3.Dot(direction, from) - lineFrom * lineAlong;
            float c = lineSquared * (from.LengthSquared() - Radius * Radius) - lineFrom * lineFrom;
            float root = b * b - a * c;
            // The endless cylinder holds both round ends too, so missing it misses the whole
            // capsule.
            if (root < 0)
                return false;
            distance = (-b - MathF.Sqrt(root)) / a;
            // Position along the line, also scaled: 0 is the lower end, lineSquared the upper.
            float place = lineFrom + distance * lineAlong;
            if (place > 0 && place < lineSquared)
            {
                if (distance < 0 || distance > max)
                    return false;
                normal = (from + direction * distance - line * (place / lineSquared)) / Radius;
                return true;
            }
            end = place <= 0 ? from : from - line;
        }

        // It passes beside the cylinder's wall: then it can only meet the round end there.
        float towards = Vector3.Dot(direction, end);
        float rest = towards * towards - (end.LengthSquared() - Radius * Radius);
        if (rest < 0)
            return false;
        // The start is outside the capsule, so a negative distance here means that the entry lies
        // behind it.
        distance = -towards - MathF.Sqrt(rest);
        if (distance < 0 || distance > max)
            return false;
        normal = (end + direction * distance) / Radius;
        return true;
    }
}
