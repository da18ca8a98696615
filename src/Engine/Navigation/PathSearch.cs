namespace Duskline.Engine;

/// <summary>
/// Finds the shortest way over the grid, in any direction and without zigzag. A long search can rest between
/// frames.
/// </summary>
sealed partial class PathSearch(NavGrid grid)
{
    /// <summary>Work is counted, not timed, so that a fight runs the same way on every computer.</summary>
    const int CellsPerMs = 1500;

    /// <summary>How far from walkable ground start and goal may lie to still count as on it.</summary>
    const float Snap = 2;

    /// <summary>
    /// For a goal on another island: the nearest place on this one, at most so far from the goal.
    /// </summary>
    const float Approach = 30;

    static readonly int[] dx = [1, -1, 0, 0, 1, 1, -1, -1];
    static readonly int[] dz = [0, 0, 1, -1, 1, -1, 1, -1];

    /// <summary>The two straight neighbours that a diagonal step passes between.</summary>
    static readonly int[] besideA = [0, 0, 0, 0, 0, 0, 1, 1];
    static readonly int[] besideB = [0, 0, 0, 0, 2, 3, 2, 3];

    /// <summary>
    /// Cells are those of the endless world, so that lengths stay right where the grid wraps.
    /// </summary>
    struct Node
    {
        public float Length;
        public int ParentX;
        public int ParentZ;

        /// <summary>Number of the search that touched it, doubled; odd = settled.</summary>
        public int Mark;
    }

    readonly Node[] nodes = new Node[NavGrid.Side * NavGrid.Side];
    readonly List<Vector2> corners = [];
    readonly List<Vector3> result = [];
    readonly PriorityQueue<(int X, int Z), float> open = new();
    int searches;
    Vector3 from;
    Vector3 to;
    Vector2 start;
    Vector2 end;
    bool goalReachable;

    public bool IsRunning { get; private set; }

    /// <summary>Corners from start to end; empty when there is no way.</summary>
    public List<Vector3> Result => result;

    public static int CellsIn(float ms) => (int)(ms * CellsPerMs);

    public void Start(Vector3 from, Vector3 to)
    {
        (this.from, this.to) = (from, to);
        result.Clear();
        corners.Clear();
        IsRunning = true;
        searches++;
        open.Clear();
        start = new(from.X, from.Z);
        end = new(to.X, to.Z);
        if (!grid.Nearest(ref start.X, ref start.Y, Snap))
        {
            IsRunning = false;
            return;
        }
        int island = grid.IslandAt(start.X, start.Y);
        goalReachable = grid.Nearest(ref end.X, ref end.Y, Snap, island);
        if (!goalReachable && !grid.Nearest(ref end.X, ref end.Y, Approach, island))
        {
            IsRunning = false;
            return;
        }
        var (x, z) = (NavGrid.Cell(start.X), NavGrid.Cell(start.Y));
        nodes[NavGrid.Index(x, z)] = new()
        {
            ParentX = x,
            ParentZ = z,
            Mark = searches * 2,
        };
        open.Enqueue((x, z), 0);
    }

    public void Stop() => IsRunning = false;

    /// <summary>Looks at no more than this many cells; true when the search has ended.</summary>
    public bool Continue(ref int cells)
    {
        if (!IsRunning)
            return true;
        cells -= 20;
        if (grid.Straight(start.X, start.Y, end.X, end.Y))
        {
            corners.Add(start);
            corners.Add(end);
            Finish();
            return true;
        }
        var (endX, endZ) = (NavGrid.Cell(end.X), NavGrid.Cell(end.Y));
        while (open.TryDequeue(out var cell, out _))
        {
            int i = NavGrid.Index(cell.X, cell.Z);
            if (nodes[i].Mark == searches * 2 + 1)
                continue;
            nodes[i].Mark = searches * 2 + 1;
            CorrectParent(i, cell.X, cell.Z);
            if (cell.X == endX && cell.Z == endZ)
            {
                Trace(cell.X, cell.Z);
                Finish();
                return true;
            }
            Visit(i, cell.X, cell.Z, endX, endZ);
            if (--cells <= 0)
                return false;
        }
        IsRunning = false;
        return true;
    }

    /// <summary>
    /// Cells are offered a far parent in good faith. If a wall is between, the best settled neighbour takes
    /// its place.
    /// </summary>
    void CorrectParent(int i, int x, int z)
    {
        ref var node = ref nodes[i];
        if (node.ParentX == x && node.ParentZ == z)
            return;
        if (
            grid.Straight(
                NavGrid.Middle(node.ParentX),
                NavGrid.Middle(node.ParentZ),
                NavGrid.Middle(x),
                NavGrid.Middle(z)
            )
        )
            return;
        float best = float.PositiveInfinity;
        for (int d = 0; d < 8; d++)
        {
            var (nextX, nextZ) = (x + dx[d], z + dz[d]);
            int next = NavGrid.Index(nextX, nextZ);
            if (nodes[next].Mark != searches * 2 + 1 || !CanStep(i, next))
                continue;
            if (d > 3 && !(CanStep(i, NavGrid.Index(nextX, z)) && CanStep(i, NavGrid.Index(x, nextZ))))
                continue;
            float length = nodes[next].Length + (d > 3 ? 1.41421356f : 1);
            if (length >= best)
                continue;
            best = length;
            (node.ParentX, node.ParentZ) = (nextX, nextZ);
        }
        node.Length = best;
    }

    void Visit(int i, int x, int z, int endX, int endZ)
    {
        var (parentX, parentZ) = (nodes[i].ParentX, nodes[i].ParentZ);
        float parentLength = nodes[NavGrid.Index(parentX, parentZ)].Length;
        int straightOpen = 0;
        for (int d = 0; d < 8; d++)
        {
            if (d > 3 && ((straightOpen >> besideA[d] & 1) == 0 || (straightOpen >> besideB[d] & 1) == 0))
                continue;
            var (nextX, nextZ) = (x + dx[d], z + dz[d]);
            int next = NavGrid.Index(nextX, nextZ);
            if (!CanStep(i, next))
                continue;
            if (d < 4)
                straightOpen |= 1 << d;
            ref var node = ref nodes[next];
            if (node.Mark == searches * 2 + 1)
                continue;
            float length = parentLength + Distance(nextX - parentX, nextZ - parentZ);
            if (node.Mark == searches * 2 && length >= node.Length - 1e-4f)
                continue;
            node = new()
            {
                Mark = searches * 2,
                Length = length,
                ParentX = parentX,
                ParentZ = parentZ,
            };
            open.Enqueue((nextX, nextZ), length + Distance(endX - nextX, endZ - nextZ));
        }
    }

    bool CanStep(int from, int to) => grid.CanStep(from, to, Ground.Walk);

    static float Distance(int x, int z) => MathF.Sqrt(x * x + z * z);
}
