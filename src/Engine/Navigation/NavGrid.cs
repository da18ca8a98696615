using System.Runtime.CompilerServices;

namespace Duskline.Engine;

/// <summary>What is known of one cell of the grid.</summary>
[Flags]
enum Ground : byte
{
    None = 0,

    /// <summary>One can stand here, perhaps close to a wall.</summary>
    Free = 1,

    /// <summary>Far enough from all walls to walk past them.</summary>
    Clear = 2,

    /// <summary>Clear, and people get here.</summary>
    Walk = 4,
}

/// <summary>
/// Walkable cells of 25 cm. The grid repeats every 256 m: a place far ahead uses the memory of one far
/// behind, so the level can go on without end while nothing is ever copied.
/// </summary>
sealed partial class NavGrid(ColliderTable colliders)
{
    public const float CellSize = 0.25f;
    public const int Side = 1024;
    public const int Wrap = Side - 1;

    /// <summary>The highest step that people take.</summary>
    public const float StepHeight = 0.4f;

    internal readonly float[] Floors = new float[Side * Side];
    internal readonly Ground[] Cells = new Ground[Side * Side];

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static int Index(int x, int z) => (z & Wrap) * Side + (x & Wrap);

    public static int Cell(float metres) => (int)MathF.Floor(metres / CellSize);

    public static float Middle(int cell) => (cell + 0.5f) * CellSize;

    public static int IndexAt(float x, float z) => Index(Cell(x), Cell(z));

    public bool Is(Vector3 point, Ground kind) => (Cells[IndexAt(point.X, point.Z)] & kind) != 0;

    /// <summary>Height of the ground below or above this point; false where there is none.</summary>
    public bool Floor(Vector3 point, out float height)
    {
        int i = IndexAt(point.X, point.Z);
        height = Floors[i];
        return Cells[i] != Ground.None;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal bool CanStep(int from, int to, Ground kind) =>
        (Cells[to] & kind) != 0 && MathF.Abs(Floors[from] - Floors[to]) <= StepHeight;

    /// <summary>
    /// One can walk straight from a to b: all cells on the line are of the kind, with no high step.
    /// </summary>
    public bool Straight(float fromX, float fromZ, float toX, float toZ, Ground kind = Ground.Walk)
    {
        var (x, z) = (Cell(fromX), Cell(fromZ));
        int here = Index(x, z);
        if ((Cells[here] & kind) == 0)
            return false;
        var (dx, dz) = (toX - fromX, toZ - fromZ);
        var (stepX, stepZ) = (dx > 0 ? 1 : -1, dz > 0 ? 1 : -1);
        // How much of the line crosses one cell, and how much is left to the next border, on each axis.
        const float never = 1e9f;
        float acrossX = dx == 0 ? never : MathF.Abs(CellSize / dx);
        float acrossZ = dz == 0 ? never : MathF.Abs(CellSize / dz);
        float nextX = dx == 0 ? never : ToBorder(fromX, x, dx);
        float nextZ = dz == 0 ? never : ToBorder(fromZ, z, dz);
        for (int left = Math.Abs(Cell(toX) - x) + Math.Abs(Cell(toZ) - z); left > 0; )
        {
            if (MathF.Abs(nextX - nextZ) < 1e-5f && left > 1)
            {
                // Through a corner: neither neighbour may be a wall.
                if ((Cells[Index(x + stepX, z)] & kind) == 0 || (Cells[Index(x, z + stepZ)] & kind) == 0)
                    return false;
                x += stepX;
                z += stepZ;
                nextX += acrossX;
                nextZ += acrossZ;
                left -= 2;
            }
            else if (nextX < nextZ)
            {
                x += stepX;
                nextX += acrossX;
                left--;
            }
            else
            {
                z += stepZ;
                nextZ += acrossZ;
                left--;
            }
            int next = Index(x, z);
            if ((Cells[next] & kind) == 0 || MathF.Abs(Floors[here] - Floors[next]) > StepHeight * 1.5f)
                return false;
            here = next;
        }
        return true;

        static float ToBorder(float from, int cell, float way) =>
            (way > 0 ? (cell + 1) * CellSize - from : from - cell * CellSize) / MathF.Abs(way);
    }

    public Vector3? Nearest(Vector3 point, float radius)
    {
        if (!Nearest(ref point.X, ref point.Z, radius))
            return null;
        point.Y = Floors[IndexAt(point.X, point.Z)];
        return point;
    }

    /// <summary>Moves the point to the nearest walkable cell, if it is not on one; island 0 = any.</summary>
    public bool Nearest(ref float x, ref float z, float radius, int island = 0)
    {
        var (atX, atZ) = (Cell(x), Cell(z));
        if (Fits(Index(atX, atZ), island))
            return true;
        int rings = (int)(radius / CellSize);
        float best = float.PositiveInfinity;
        var (bestX, bestZ) = (0, 0);
        // A ring further out may still be nearer than a corner of this one.
        for (int ring = 1; ring <= rings && (ring - 1) * CellSize < MathF.Sqrt(best); ring++)
        for (int i = -ring; i <= ring; i++)
        {
            Try(atX + i, atZ - ring, x, z);
            Try(atX + i, atZ + ring, x, z);
            Try(atX - ring, atZ + i, x, z);
            Try(atX + ring, atZ + i, x, z);
        }
        if (float.IsInfinity(best))
            return false;
        (x, z) = (Middle(bestX), Middle(bestZ));
        return true;

        void Try(int cellX, int cellZ, float fromX, float fromZ)
        {
            if (!Fits(Index(cellX, cellZ), island))
                return;
            var (dx, dz) = (Middle(cellX) - fromX, Middle(cellZ) - fromZ);
            float distance = dx * dx + dz * dz;
            if (distance < best)
                (best, bestX, bestZ) = (distance, cellX, cellZ);
        }
    }

    bool Fits(int i, int island) => (Cells[i] & Ground.Walk) != 0 && (island == 0 || islands[i] == island);
}
