namespace Duskline.Engine;

/// <summary>
/// Where people can walk. Ground is found among the scenery's colliders, in slices while the game runs.
/// </summary>
public static class Nav
{
    static NavSystem System => World.Current.System<NavSystem>();

    /// <summary>
    /// A part of the world has appeared or changed: its ground becomes walkable within some frames.
    /// </summary>
    public static void Add(Vector3 min, Vector3 max) => System.Grid.Add(min, max);

    /// <summary>The part of the world is gone.</summary>
    public static void Clear(Vector3 min, Vector3 max) => System.Grid.Clear(min, max);

    /// <summary>
    /// People get here (a segment's entry). Ground that joins no such point, like the top of a crate, is left
    /// out. Without any, only small patches are.
    /// </summary>
    public static void MarkReachable(Vector3 point) => System.Grid.MarkReachable(point);

    /// <summary>Looks at everything added so far once more, at once. For loading screens.</summary>
    public static void ScanAll() => System.Grid.ScanAll();

    /// <summary>The same in the middle of play, a little in each frame: something big has moved.</summary>
    public static void Rescan() => System.Grid.Rescan();

    /// <summary>
    /// Works on added parts for about this long; true when none is left. Each frame does 1 ms by itself.
    /// </summary>
    public static bool Update(float ms) => System.Grid.Update(ms);

    /// <summary>The nearest place to stand, at most this far to the side.</summary>
    public static Vector3? Nearest(Vector3 point, float radius) => System.Grid.Nearest(point, radius);
}
