namespace Duskline.Engine;

// Turns colliders into cells, 2 × 2 m at a time.
partial class NavGrid
{
    const int Block = 8;

    /// <summary>Room that people need: half their width, and a hand's breadth to the wall.</summary>
    const float WalkRadius = 0.45f;
    const float StandRadius = 0.12f;
    const float BodyHeight = 1.8f;
    const float SteepestNormal = 0.7f;
    const float Highest = 12;
    const float Lowest = -4;

    /// <summary>What is ground or in the way: the layers "Ground" and "Obstacle".</summary>
    const uint SceneryLayers = 1 << 6 | 1 << 7;

    /// <summary>
    /// Work is counted, not timed: otherwise a busy computer would find the ground later, and no fight would run
    /// twice the same way. Chosen so that the slowest machines we support need about the time that is named.
    /// </summary>
    const int WorkPerMs = 6_000;

    /// <summary>A part of the world, in cells; Max is the last one.</summary>
    readonly record struct Area(int MinX, int MinZ, int MaxX, int MaxZ)
    {
        public Vector3 Min => new(MinX * CellSize, 0, MinZ * CellSize);
        public Vector3 Max => new((MaxX + 1) * CellSize, 0, (MaxZ + 1) * CellSize);

        /// <summary>This cell lies in it, or in a place that shares its memory.</summary>
        public bool Uses(int x, int z) =>
            ((x - MinX) & Wrap) <= MaxX - MinX && ((z - MinZ) & Wrap) <= MaxZ - MinZ;

        public bool Holds(Area other) =>
            MinX <= other.MinX && MinZ <= other.MinZ && MaxX >= other.MaxX && MaxZ >= other.MaxZ;

        /// <summary>What both cover; with Max below Min if that is nothing.</summary>
        public Area Common(Area other) =>
            new(
                Math.Max(MinX, other.MinX),
                Math.Max(MinZ, other.MinZ),
                Math.Min(MaxX, other.MaxX),
                Math.Min(MaxZ, other.MaxZ)
            );

        /// <summary>Another place, so far away that the grid repeats there.</summary>
        public bool SharesMemory(Area other) =>
            (MinX > other.MaxX || other.MinX > MaxX || MinZ > other.MaxZ || other.MinZ > MaxZ)
            && Meet(MinX, MaxX, other.MinX, other.MaxX)
            && Meet(MinZ, MaxZ, other.MinZ, other.MaxZ);

        static bool Meet(int min, int max, int otherMin, int otherMax) =>
            ((otherMin - min) & Wrap) <= max - min || ((min - otherMin) & Wrap) <= otherMax - otherMin;
    }

    struct UprightBox
    {
        public float X;
        public float Z;
        public float Cos;
        public float Sin;
        public float HalfX;
        public float HalfZ;
        public float Bottom;
        public float Top;
    }

    readonly List<Area> live = [];
    readonly Queue<Area> toScan = new();

    /// <summary>Waits until all new ground can be walked on: somebody may be standing there.</summary>
    readonly List<Area> toScanAgain = [];
    int scanX = int.MinValue;
    int scanZ;
    Collider?[] near = new Collider?[64];
    UprightBox[] boxes = new UprightBox[64];
    int[] others = new int[64];
    float[] heights = new float[64];

    static Area Cover(Vector3 min, Vector3 max) =>
        new(
            Cell(min.X) & -Block,
            Cell(min.Z) & -Block,
            Cell(max.X - 1e-4f) | (Block - 1),
            Cell(max.Z - 1e-4f) | (Block - 1)
        );

    public void Add(Vector3 min, Vector3 max)
    {
        var area = Cover(min, max);
        for (int i = live.Count - 1; i >= 0; i--)
            if (live[i].SharesMemory(area))
                Clear(live[i].Min, live[i].Max);
        if (!live.Contains(area))
            live.Add(area);
        toScan.Enqueue(area);
    }

    public void Clear(Vector3 min, Vector3 max)
    {
        var area = Cover(min, max);
        live.Remove(area);
        // A place far ahead may have this memory already.
        var heirs = live.FindAll(area.SharesMemory);
        int last = Cell(max.X - 1e-4f);
        for (int z = Cell(min.Z); z <= Cell(max.Z - 1e-4f); z++)
        for (int x = Cell(min.X), end; x <= last; x = end + 1)
        {
            end = Math.Min(x | (Block - 1), last);
            if (!IsUsed(heirs, x, z))
                Array.Clear(Cells, Index(x, z), end - x + 1);
        }
        reachable.RemoveAll(p => p.X >= min.X && p.X <= max.X && p.Z >= min.Z && p.Z <= max.Z);
        findIslands = true;
    }

    /// <summary>Whole blocks are used or not. It is asked thousands of times in one frame: a lambda would make megabytes.</summary>
    static bool IsUsed(List<Area> areas, int x, int z)
    {
        foreach (var area in areas)
            if (area.Uses(x, z))
                return true;
        return false;
    }

    public void ScanAll()
    {
        Rescan();
        Update(float.PositiveInfinity);
    }

    public void Rescan()
    {
        scanX = int.MinValue; // what has been done of it may be out of date, too
        toScanAgain.Clear();
        foreach (var area in live)
            if (!toScan.Contains(area))
                toScanAgain.Add(area);
    }

    /// <summary>Looks once more at what has been added of this place.</summary>
    public void Rescan(Vector3 min, Vector3 max)
    {
        var place = Cover(min, max);
        foreach (var area in live)
            if (area.Common(place) is var part && part.MinX <= part.MaxX && part.MinZ <= part.MaxZ)
                toScanAgain.Add(part);
    }

    /// <summary>It may have been cleared while it was waiting, and another place have its memory.</summary>
    bool IsLive(Area part)
    {
        foreach (var area in live)
            if (area.Holds(part))
                return true;
        return false;
    }

    /// <summary>True when nothing is left to do.</summary>
    public bool Update(float ms)
    {
        double work = (double)ms * WorkPerMs;
        while (Scan(ref work) && FindIslands(ref work))
        {
            if (toScanAgain.Count == 0)
                return true;
            foreach (var area in toScanAgain)
                toScan.Enqueue(area);
            toScanAgain.Clear();
        }
        return false;
    }

    bool Scan(ref double work)
    {
        while (toScan.TryPeek(out var area))
        {
            if (!IsLive(area))
            {
                toScan.Dequeue();
                scanX = int.MinValue;
                continue;
            }
            if (scanX == int.MinValue)
                (scanX, scanZ) = (area.MinX, area.MinZ);
            for (; scanZ <= area.MaxZ; scanZ += Block, scanX = area.MinX)
            for (; scanX <= area.MaxX; scanX += Block)
            {
                if (work <= 0)
                    return false;
                work -= ScanBlock(scanX, scanZ);
            }
            toScan.Dequeue();
            scanX = int.MinValue;
            findIslands = true;
        }
        return true;
    }

    /// <summary>Returns how much work it was.</summary>
    int ScanBlock(int blockX, int blockZ)
    {
        var min = new Vector3(blockX * CellSize - WalkRadius, Lowest, blockZ * CellSize - WalkRadius);
        var max = new Vector3(
            (blockX + Block) * CellSize + WalkRadius,
            Highest,
            (blockZ + Block) * CellSize + WalkRadius
        );
        int number = FindScenery(min, max);
        if (number == 1 && IsPlainFloor(near[0]!.Volume, min, max))
        {
            Fill(blockX, blockZ, Ground.Free | Ground.Clear, near[0]!.Volume.Max.Y);
            return Block;
        }
        if (number == 0)
        {
            Fill(blockX, blockZ, Ground.None, 0);
            return Block;
        }
        var (boxNumber, otherNumber) = Sort(number);
        for (int z = blockZ; z < blockZ + Block; z++)
        for (int x = blockX; x < blockX + Block; x++)
        {
            int i = Index(x, z);
            Know(i, Judge(Middle(x), Middle(z), boxNumber, otherNumber, out Floors[i]));
        }
        // One general shape costs as much as some twenty upright boxes.
        return Block * Block * (1 + boxNumber + 20 * otherNumber);
    }

    int FindScenery(Vector3 min, Vector3 max)
    {
        int number = colliders.InBox(min, max, SceneryLayers, near);
        while (number == near.Length)
        {
            near = new Collider?[near.Length * 2];
            boxes = new UprightBox[near.Length];
            others = new int[near.Length];
            number = colliders.InBox(min, max, SceneryLayers, near);
        }
        int still = 0;
        for (int i = 0; i < number; i++)
            if (!near[i]!.Body.Alive())
                near[still++] = near[i];
        return still;
    }

    void Fill(int blockX, int blockZ, Ground kind, float height)
    {
        for (int z = blockZ; z < blockZ + Block; z++)
        for (int x = blockX; x < blockX + Block; x++)
        {
            int i = Index(x, z);
            Know(i, kind);
            Floors[i] = height;
        }
    }

    /// <summary>Where people could walk, they still can until all that hangs together is found anew.</summary>
    void Know(int i, Ground kind) =>
        Cells[i] = (kind & Ground.Clear) != 0 ? kind | Cells[i] & Ground.Walk : kind;

    static bool IsUpright(in Volume v) =>
        v.Kind == VolumeKind.Box && MathF.Abs(v.Turn.X) < 1e-4f && MathF.Abs(v.Turn.Z) < 1e-4f;

    static bool IsPlainFloor(in Volume v, Vector3 min, Vector3 max) =>
        IsUpright(v)
        && MathF.Abs(v.Turn.Y) < 1e-4f
        && v.Min.X <= min.X
        && v.Max.X >= max.X
        && v.Min.Z <= min.Z
        && v.Max.Z >= max.Z;

    /// <summary>Nearly all scenery is upright boxes, which plain two-dimensional tests settle.</summary>
    (int Boxes, int Others) Sort(int number)
    {
        int boxNumber = 0;
        int otherNumber = 0;
        for (int i = 0; i < number; i++)
        {
            ref var v = ref near[i]!.Volume;
            if (!IsUpright(v))
            {
                others[otherNumber++] = i;
                continue;
            }
            var axis = Vector3.Transform(Vector3.UnitX, v.Turn);
            boxes[boxNumber++] = new()
            {
                X = v.Centre.X,
                Z = v.Centre.Z,
                Cos = axis.X,
                Sin = axis.Z,
                HalfX = v.Half.X,
                HalfZ = v.Half.Z,
                Bottom = v.Centre.Y - v.Half.Y,
                Top = v.Centre.Y + v.Half.Y,
            };
        }
        return (boxNumber, otherNumber);
    }

    static float DistanceSquared(in UprightBox box, float x, float z)
    {
        var (dx, dz) = (x - box.X, z - box.Z);
        float outX = MathF.Max(MathF.Abs(dx * box.Cos + dz * box.Sin) - box.HalfX, 0);
        float outZ = MathF.Max(MathF.Abs(dz * box.Cos - dx * box.Sin) - box.HalfZ, 0);
        return outX * outX + outZ * outZ;
    }

    /// <summary>The lowest surface with free room above counts.</summary>
    Ground Judge(float x, float z, int boxNumber, int otherNumber, out float floor)
    {
        int number = FindSurfaces(x, z, boxNumber, otherNumber);
        Array.Sort(heights, 0, number);
        for (int i = 0; i < number; i++)
        {
            floor = heights[i];
            // A low step hides the ground beneath it, else stairs would have a gap at their foot.
            bool hidden = i + 1 < number && heights[i + 1] - floor <= StepHeight;
            if (hidden || IsBlocked(x, z, floor, boxNumber, otherNumber, StandRadius))
                continue;
            return IsBlocked(x, z, floor, boxNumber, otherNumber, WalkRadius)
                ? Ground.Free
                : Ground.Free | Ground.Clear;
        }
        floor = 0;
        return Ground.None;
    }

    int FindSurfaces(float x, float z, int boxNumber, int otherNumber)
    {
        int number = 0;
        for (int i = 0; i < boxNumber; i++)
            if (DistanceSquared(boxes[i], x, z) == 0)
                Found(boxes[i].Top);
        for (int i = 0; i < otherNumber; i++)
        {
            ref var v = ref near[others[i]]!.Volume;
            float depth = Highest - Lowest;
            if (
                v.Ray(new(x, Highest, z), -Vector3.UnitY, depth, out float distance, out var normal)
                && normal.Y >= SteepestNormal
            )
                Found(Highest - distance);
        }
        return number;

        void Found(float height)
        {
            if (number == heights.Length)
                Array.Resize(ref heights, number * 2);
            heights[number++] = height;
        }
    }

    bool IsBlocked(float x, float z, float floor, int boxNumber, int otherNumber, float radius)
    {
        float knee = floor + StepHeight;
        float head = floor + BodyHeight;
        for (int i = 0; i < boxNumber; i++)
        {
            ref var box = ref boxes[i];
            if (box.Bottom < head && box.Top > knee && DistanceSquared(box, x, z) < radius * radius)
                return true;
        }
        if (otherNumber == 0)
            return false;
        float low = knee + radius;
        var body = Volume.Capsule(
            new(x, low, z),
            new Vector3(x, MathF.Max(head - radius, low + 0.01f), z),
            radius
        );
        for (int i = 0; i < otherNumber; i++)
            if (Volume.Overlap(body, near[others[i]]!.Volume))
                return true;
        return false;
    }
}
