namespace Duskline.Engine;

/// <summary>
/// Asks the running game's colliders. Every change of a collider or its object counts at once.
/// </summary>
public static class Physics
{
    static PhysicsSystem System => World.Current.System<PhysicsSystem>();

    /// <summary>
    /// The nearest collider on the ray. One that contains the start is passed over; a length of 0 never hits.
    /// </summary>
    public static bool Raycast(
        Vector3 origin,
        Vector3 direction,
        float max,
        Layers mask,
        out Hit hit,
        bool triggers = true
    ) => System.Colliders.Nearest(origin, direction, max, mask.Bits, triggers, out hit);

    /// <summary>All colliders on the ray in order of their creation, until the buffer is full.</summary>
    public static int RaycastAll(
        Vector3 origin,
        Vector3 direction,
        float max,
        Layers mask,
        Span<Hit> hits,
        bool triggers = true
    ) => System.Colliders.AllOnRay(origin, direction, max, mask.Bits, triggers, hits);

    /// <summary>The nearest collider between two points.</summary>
    public static bool Linecast(Vector3 from, Vector3 to, Layers mask, out Hit hit, bool triggers = true) =>
        System.Colliders.Nearest(from, to - from, Vector3.Distance(from, to), mask.Bits, triggers, out hit);

    /// <summary>
    /// Colliders that touch the ball, in order of their creation, until the buffer is full.
    /// </summary>
    public static int OverlapSphere(
        Vector3 centre,
        float radius,
        Layers mask,
        Span<Collider?> found,
        bool triggers = true
    ) => System.Colliders.Overlapping(Volume.Sphere(centre, radius), mask.Bits, triggers, found);

    /// <summary>The same into a buffer that grows until nothing is left out.</summary>
    public static int OverlapSphere(Vector3 centre, float radius, Layers mask, ref Collider?[] found)
    {
        int count;
        while ((count = OverlapSphere(centre, radius, mask, found.AsSpan())) == found.Length)
            found = new Collider?[found.Length * 2];
        return count;
    }

    /// <summary>Colliders that touch the capsule around the line from a to b.</summary>
    public static int OverlapCapsule(
        Vector3 a,
        Vector3 b,
        float radius,
        Layers mask,
        Span<Collider?> found,
        bool triggers = true
    ) => System.Colliders.Overlapping(Volume.Capsule(a, b, radius), mask.Bits, triggers, found);

    /// <summary>These two neither touch nor trigger each other while this is on.</summary>
    public static void IgnoreCollision(Collider a, Collider b, bool on = true) => System.Ignore(a, b, on);

    /// <summary>Whether things on these two layers touch and trigger each other. All do at first.</summary>
    public static void SetLayerCollision(int a, int b, bool on) => System.SetLayerCollision(a, b, on);
}
