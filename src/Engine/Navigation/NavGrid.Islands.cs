namespace Duskline.Engine;

// Which ground hangs together: a goal that nobody can reach is known before the search, and crate tops are
// left out.
partial class NavGrid
{
    const int SmallestIsland = 64;

    enum Step
    {
        Idle,
        Flood,
        Apply,
    }

    ushort[] islands = new ushort[Side * Side];
    ushort[] newIslands = new ushort[Side * Side];
    readonly List<bool> keep = [];
    readonly List<Vector3> reachable = [];
    readonly List<Area> areas = [];
    int[] flood = new int[4096];
    int flooded;
    int toFlood;
    bool findIslands;
    Step step;
    int areaAt;
    int rowAt;

    public void MarkReachable(Vector3 point)
    {
        if (!reachable.Contains(point))
            reachable.Add(point);
        findIslands = true;
    }

    /// <summary>The island at a place; only meaningful on walkable ground.</summary>
    public int IslandAt(float x, float z) => islands[IndexAt(x, z)];

    /// <summary>True when all is done.</summary>
    bool FindIslands(ref double work)
    {
        while (step != Step.Idle || findIslands)
        {
            if (work <= 0)
                return false;
            if (step == Step.Idle)
                Begin();
            if (step == Step.Flood && ContinueFlood(ref work))
                (step, areaAt, rowAt) = (Step.Apply, 0, 0);
            if (step == Step.Apply && Apply(ref work))
            {
                step = Step.Idle;
                (islands, newIslands) = (newIslands, islands);
            }
        }
        return true;
    }

    void Begin()
    {
        findIslands = false;
        step = Step.Flood;
        areas.Clear();
        areas.AddRange(live);
        keep.Clear();
        keep.Add(false);
        (areaAt, rowAt, flooded, toFlood) = (0, 0, 0, 0);
        foreach (var area in areas)
            for (int z = area.MinZ; z <= area.MaxZ; z++)
            for (int x = area.MinX; x <= area.MaxX; x++)
                newIslands[Index(x, z)] = 0;
    }

    /// <summary>Numbers every patch of clear cells, a row of cells at a time.</summary>
    bool ContinueFlood(ref double work)
    {
        for (; areaAt < areas.Count; areaAt++, rowAt = 0)
        {
            var area = areas[areaAt];
            for (; area.MinZ + rowAt <= area.MaxZ; rowAt++)
            {
                for (int x = area.MinX; x <= area.MaxX; x++)
                {
                    if (!Spread(ref work))
                        return false;
                    int i = Index(x, area.MinZ + rowAt);
                    if ((Cells[i] & Ground.Clear) == 0 || newIslands[i] != 0 || keep.Count > ushort.MaxValue)
                        continue;
                    newIslands[i] = (ushort)keep.Count;
                    keep.Add(false);
                    flood[0] = i;
                    (flooded, toFlood) = (0, 1);
                }
                work -= (area.MaxX - area.MinX) * 0.1;
            }
        }
        return Spread(ref work);
    }

    /// <summary>Goes on from the cells that are waiting; true when this island is complete.</summary>
    bool Spread(ref double work)
    {
        if (toFlood == 0)
            return true;
        ushort island = (ushort)(keep.Count - 1);
        while (flooded < toFlood)
        {
            if (work <= 0)
                return false;
            work -= 0.6;
            int i = flood[flooded++];
            var (x, z) = (i & Wrap, i / Side);
            Reach(i, Index(x + 1, z), island);
            Reach(i, Index(x - 1, z), island);
            Reach(i, Index(x, z + 1), island);
            Reach(i, Index(x, z - 1), island);
        }
        keep[island] = reachable.Count > 0 ? IsReachable(island) : toFlood >= SmallestIsland;
        toFlood = 0;
        return true;
    }

    void Reach(int from, int to, ushort island)
    {
        if (newIslands[to] != 0 || !CanStep(from, to, Ground.Clear))
            return;
        newIslands[to] = island;
        if (toFlood == flood.Length)
            Array.Resize(ref flood, toFlood * 2);
        flood[toFlood++] = to;
    }

    /// <summary>The marked point may itself lie close to a wall: a metre around it counts, too.</summary>
    bool IsReachable(ushort island)
    {
        const int near = 4;
        foreach (var point in reachable)
            for (int dz = -near; dz <= near; dz++)
            for (int dx = -near; dx <= near; dx++)
                if (newIslands[Index(Cell(point.X) + dx, Cell(point.Z) + dz)] == island)
                    return true;
        return false;
    }

    bool Apply(ref double work)
    {
        for (; areaAt < areas.Count; areaAt++, rowAt = 0)
        {
            var area = areas[areaAt];
            for (; area.MinZ + rowAt <= area.MaxZ; rowAt++)
            {
                if (work <= 0)
                    return false;
                work -= (area.MaxX - area.MinX) * 0.1;
                for (int x = area.MinX; x <= area.MaxX; x++)
                {
                    int i = Index(x, area.MinZ + rowAt);
                    bool walk = (Cells[i] & Ground.Clear) != 0 && keep[newIslands[i]];
                    Cells[i] = walk ? Cells[i] | Ground.Walk : Cells[i] & ~Ground.Walk;
                }
            }
        }
        return true;
    }
}
