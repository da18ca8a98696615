namespace Duskline.Engine;

/// <summary>
/// Turns a chain of bones, all by the same share, until what hangs at its end looks at a point.
/// </summary>
static class BoneChain
{
    const int MostRounds = 8;

    /// <param name="bones">From the root to the tip; each one lies above the next.</param>
    /// <param name="eye">Where the look begins, and</param>
    /// <param name="look">where it goes now. Both move with the last bone.</param>
    /// <param name="point">What it shall meet.</param>
    /// <param name="weight">0 leaves the bones alone, 1 meets the point exactly.</param>
    /// <param name="mostDegrees">Joints don't turn further than this in all.</param>
    public static void Aim(
        ReadOnlySpan<SceneObject> bones,
        Vector3 eye,
        Vector3 look,
        Vector3 point,
        float weight,
        float mostDegrees
    )
    {
        Span<Vector3> places = stackalloc Vector3[bones.Length];
        Span<Quaternion> turns = stackalloc Quaternion[bones.Length];
        for (int i = 0; i < bones.Length; i++)
            (places[i], turns[i]) = (bones[i].Position, Quaternion.Identity);
        var first = look;
        for (int round = 0; round < MostRounds; round++)
        {
            var wanted = Within(first, Maths.Normalize(point - eye), mostDegrees);
            if (wanted == Vector3.Zero || Vector3.DistanceSquared(wanted, look) < 1e-9f)
                break;
            for (int i = 0; i < bones.Length; i++)
            {
                wanted = Within(first, Maths.Normalize(point - eye), mostDegrees);
                var whole = Maths.FromTo(look, wanted);
                var turn = Quaternion.Lerp(Quaternion.Identity, whole, 1f / (bones.Length - i));
                look = Vector3.Transform(look, turn);
                eye = places[i] + Vector3.Transform(eye - places[i], turn);
                for (int k = i; k < bones.Length; k++)
                {
                    turns[k] = turn * turns[k];
                    places[k] = places[i] + Vector3.Transform(places[k] - places[i], turn);
                }
            }
        }
        Write(bones, turns, weight);
    }

    // All new turns are worked out from the old pose first: a bone's world turn changes with its parent's.
    static void Write(ReadOnlySpan<SceneObject> bones, ReadOnlySpan<Quaternion> turns, float weight)
    {
        Span<Quaternion> local = stackalloc Quaternion[bones.Length];
        for (int i = 0; i < bones.Length; i++)
        {
            var above = bones[i].Parent.Alive() ? bones[i].Parent!.Rotation : Quaternion.Identity;
            if (i > 0)
                above = turns[i - 1] * above;
            var wanted = Quaternion.Conjugate(above) * turns[i] * bones[i].Rotation;
            local[i] = Quaternion.Lerp(bones[i].LocalRotation, wanted, weight);
        }
        for (int i = 0; i < bones.Length; i++)
            bones[i].LocalRotation = local[i];
    }

    static Vector3 Within(Vector3 from, Vector3 to, float mostDegrees)
    {
        if (Vector3.Dot(from, to) >= MathF.Cos(mostDegrees * Maths.DegreesToRadians))
            return to;
        float angle = Maths.Angle(from, to);
        var part = Quaternion.Slerp(Quaternion.Identity, Maths.FromTo(from, to), mostDegrees / angle);
        return Vector3.Transform(from, part);
    }
}
