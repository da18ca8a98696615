/*
 * Turns a finished search into result. Trace follows the parents from the goal cell back to the
 * start; Finish then adds the exact end points, drops needless corners and gives each its floor
 * height. Continue calls Finish alone when the straight line is open.
 */
namespace Duskline.Engine;

partial class PathSearch
{
    void Trace(int x, int z)
    {
        while (true)
        {
            corners.Add(new(NavGrid.Middle(x), NavGrid.Middle(z)));
            ref var node = ref nodes[NavGrid.Index(x, z)];
            // Start made the first cell its own parent, which ends the walk.
            if (node.ParentX == x && node.ParentZ == z)
                break;
            (x, z) = (node.ParentX, node.ParentZ);
        }
        corners.Reverse();
        // Start and end in one cell still need two entries, or end would overwrite start below.
        if (corners.Count == 1)
            corners.Add(corners[0]);
        corners[0] = start;
        corners[^1] = end;
    }

    void Finish()
    {
        IsRunning = false;
        Straighten();
        // The last leg may lead closer to a wall than one would walk past it: cover points lie there.
        if (start != new Vector2(from.X, from.Z))
            corners.Insert(0, new(from.X, from.Z));
        if (
            goalReachable
            && end != new Vector2(to.X, to.Z)
            && grid.Straight(to.X, to.Z, end.X, end.Y, Ground.Free)
        )
            corners.Add(new(to.X, to.Z));
        Straighten();
        foreach (var corner in corners)
            result.Add(new(corner.X, grid.Floors[NavGrid.IndexAt(corner.X, corner.Y)], corner.Y));
    }

    /// <summary>Leaves out corners that are not needed.</summary>
    void Straighten()
    {
        for (int i = 0; i < corners.Count - 2; )
            if (grid.Straight(corners[i].X, corners[i].Y, corners[i + 2].X, corners[i + 2].Y))
            {
                corners.RemoveAt(i + 1);
                // The corner before now has a new next but one, so it is tried again.
                i = Math.Max(0, i - 1);
            }
            else
                i++;
    }
}
