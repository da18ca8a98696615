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
    public static void ScanAll()
    {
        System.Grid.ScanAll();
        foreach (var window in Graphs)
            window?.IsScanned = true;
    }

    /// <summary>The same in the middle of play, a little in each frame: something big has moved.</summary>
    public static void Rescan() => System.Grid.Rescan();

    /// <summary>The same for a part of the world.</summary>
    public static void Rescan(Vector3 min, Vector3 max) => System.Grid.Rescan(min, max);

    /// <summary>
    /// Works on added parts for about this long; true when none is left. Each frame does 1 ms by itself.
    /// </summary>
    public static bool Update(float ms) => System.Grid.Update(ms);

    /// <summary>The nearest place to stand, at most this far to the side.</summary>
    public static Vector3? Nearest(Vector3 point, float radius) => System.Grid.Nearest(point, radius);

    /// <summary>Windows that follow somebody; a place may be empty.</summary>
    public static List<NavWindow?> Graphs => System.Graphs;

    /// <summary>
    /// Has this called once a frame until it says that it is done; later work waits. When it is handed true, it has to
    /// finish within the call.
    /// </summary>
    public static void AddWork(Func<bool, bool> step) => System.Work.Enqueue(step);

    /// <summary>Finishes all such work at once.</summary>
    public static void Flush() => System.Continue(atOnce: true);
}
