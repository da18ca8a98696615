/*
 * Tests the walkable grid in Nav and the PathFollower that walks on it, inside a small physics
 * yard. xUnit makes a new instance for each test, so the constructor lays the ground, scans it and
 * puts the soldier at (0, 0, 2) without a destination. Tests set a Destination and advance time
 * frame by frame, mostly through Until. New ground follows one order: boxes first, then Nav.Add,
 * then a scan, either at once by ScanAll or spread over the frames.
 */
namespace Duskline.Engine.Tests;

public sealed class NavTests : IDisposable
{
    /// <summary>
    /// Layer of walls and crates; the ground lies on layer 6.
    /// </summary>
    const int Obstacle = 7;
    /// <summary>
    /// Made by a field initializer, so the yard exists before the constructor places the first box
    /// in it.
    /// </summary>
    readonly Yard yard = new();

    public void Dispose() => yard.Dispose();
    readonly PathFollower soldier;
    int arrivals;

    /// <summary>24 × 40 m of ground; a wall across it at z = 15 has a gap at x = 6 to 9.</summary>
    public NavTests()
    {
        // Centred at -0.5 and 1 m high, so the top of the ground is at y = 0.
        Yard.Box(new(0, -0.5f, 20), new(24, 1, 40), layer: 6);
        // Centre -3 and width 18 cover x from -12 to 6; the next box covers 9 to 12, which leaves
        // the gap. Half the thickness puts the near face at z = 14.8.
        Yard.Box(new(-3, 1, 15), new(18, 2, 0.4f), Obstacle);
        Yard.Box(new(10.5f, 1, 15), new(3, 2, 0.4f), Obstacle);
        Yard.Box(new(-6, 0.6f, 25), new(3, 1.2f, 3), Obstacle);
        // Ground counts when it can be walked to from a marked place. That keeps the top of the
        // crate out although it is flat.
        Nav.MarkReachable(new(0, 0, 2));
        Nav.Add(new(-12, 0, 0), new(12, 0, 40));
        Nav.ScanAll();
        soldier = Walker(new(0, 0, 2));
        soldier.Reached += () => arrivals++;
    }

    static PathFollower Walker(Vector3 place) => Yard.At(place).Add<PathFollower>();

    /// <summary>
    /// Steps one frame at a time until the condition holds and returns the number of frames. The
    /// condition is asked first, so 0 comes back if it holds already. The default limit of 900
    /// frames is 15 s at 60 a second, after which the test fails with the soldier's position.
    /// </summary>
    int Until(Func<bool> done, int most = 900)
    {
        int frames = 0;
        for (; !done(); frames++)
        {
            Assert.True(frames < most, $"still waiting; at {soldier.Object.Position}");
            yard.Frames(1);
        }
        return frames;
    }

    [Fact]
    public void Ground_keeps_away_from_walls_and_off_crates()
    {
        // A reach of 0 still finds the ground straight below a point 5 m up: the reach is
        // sideways.
        Assert.Equal(new(3, 0, 3), Nav.Nearest(new(3, 5, 3), 0));
        Assert.Null(Nav.Nearest(new(0, 0, 15), 0.4f));
        // The face of the wall is at 14.8, so the nearest walkable spot keeps at least 0.3 m from
        // it.
        Assert.InRange(Nav.Nearest(new(0, 0, 14.9f), 2)!.Value.Z, 14, 14.5f);
        // The top of the crate is flat and wide enough, but nobody gets there.
        Assert.Null(Nav.Nearest(new(-6, 1.2f, 25), 0.5f));
        Nav.Clear(new(-12, 0, 0), new(12, 0, 40));
        Assert.Null(Nav.Nearest(new(3, 0, 3), 5));
    }

    [Fact]
    public void Soldier_walks_through_the_gap_and_arrives_on_the_spot()
    {
        // Without a destination the distance is infinite, not 0, so "nearly there" checks stay
        // false.
        Assert.True(float.IsPositiveInfinity(soldier.RemainingDistance));
        var goal = new Vector3(0, 0, 30);
        soldier.Destination = goal;
        // Setting a destination only asks for a path: the flags change at once, the path follows
        // within a few frames.
        Assert.True(soldier.PathPending && !soldier.ReachedDestination && !soldier.ReachedEndOfPath);
        Until(() => soldier.HasPath && !soldier.PathPending, 5);
        // Past the wall's end with half a metre to spare.
        float shortest = Vector3.Distance(new(0, 0, 2), new(6.5f, 0, 14.4f)) + Vector3.Distance(new(6.5f, 0, 15.6f), goal) + 1.2f;
        // 14.0 m to the gap, 1.2 m straight through it and 15.8 m to the goal make 31.0 m.
        Assert.Equal(shortest, soldier.RemainingDistance, 0.3f);
        int frames = Until(() => soldier.ReachedDestination);
        // 31 m at 4 m/s take 7.75 s; the rest allows for setting off, turning and slowing down.
        Assert.InRange(frames / 60f, shortest / 4, shortest / 4 + 0.8f);
        yard.Frames(30);
        Assert.InRange(Vector3.Distance(goal, soldier.Object.Position), 0, 0.01f);
        Assert.Equal((Vector3.Zero, 1), (soldier.Velocity, arrivals));
    }

    [Fact]
    public void Soldier_on_new_ground_sets_out_as_soon_as_it_is_known()
    {
        Yard.Box(new(0, -0.5f, 120), new(24, 1, 60), layer: 6);
        // This ground starts at z = 90 and does not touch the first, which ends at 40, so it needs
        // a marked place of its own.
        Nav.MarkReachable(new(0, 0, 91));
        Nav.Add(new(-12, 0, 90), new(12, 0, 150));
        var early = Walker(new(0, 0, 92));
        early.Destination = new(0, 0, 100);
        yard.Frames(1);
        // There is no ScanAll here, so the request must wait for the ground and not be given up.
        Assert.True(early.PathPending && !early.HasPath);
        Until(() => early.ReachedDestination);
    }

    [Fact]
    public void Arrival_is_judged_against_the_present_destination()
    {
        var here = soldier.Object.Position;
        soldier.Destination = here;
        // ReachedDestination compares positions and is true at once; ReachedEndOfPath needs a
        // frame in which the path is followed.
        Assert.True(soldier.ReachedDestination && !soldier.ReachedEndOfPath);
        yard.Frames(1);
        Assert.True(soldier.ReachedEndOfPath && arrivals == 1);
        // Setting the same place again counts as a new order: the end of the path is open once
        // more and Reached is raised a second time.
        soldier.Destination = here;
        Assert.False(soldier.ReachedEndOfPath);
        yard.Frames(1);
        Assert.Equal(2, arrivals);

        soldier.Destination = new(5, 0, 8);
        Assert.False(soldier.ReachedDestination);
        yard.Frames(20);
        // IsStopped brakes him but keeps the path. The 30 frames let him come to rest before his
        // place is noted.
        soldier.IsStopped = true;
        yard.Frames(30);
        var stopped = soldier.Object.Position;
        yard.Frames(5);
        Assert.True(soldier.HasPath && soldier.Object.Position == stopped);

        // A tween carries him there.
        soldier.CanMove = false;
        for (int i = 1; i <= 10; i++)
        {
            soldier.Object.Position = Vector3.Lerp(stopped, new(5, 0, 8), i / 10f);
            yard.Frames(1);
        }
        // He was moved from outside with CanMove off, and arrival is still noticed and raised.
        Assert.True(soldier.ReachedDestination && soldier.ReachedEndOfPath && arrivals == 3);
        soldier.Enabled = false;
        Assert.Equal(Vector3.Zero, soldier.Velocity);
    }

    [Fact]
    public void Cover_close_to_a_wall_is_reached_but_not_the_inside_of_one()
    {
        var cover = new Vector3(1, 0, 14.5f);
        soldier.Destination = cover;
        Until(() => soldier.ReachedDestination);
        yard.Frames(20);
        Assert.InRange(Vector3.Distance(cover, soldier.Object.Position), 0, 0.01f);
        // The middle of the crate cannot be entered, so the path ends beside it: end of path
        // reached, destination not.
        soldier.Destination = new(-6, 0, 25);
        Until(() => soldier.ReachedEndOfPath);
        Assert.False(soldier.ReachedDestination);
        Nav.Clear(new(-12, 0, 0), new(12, 0, 40));
        // Sent off with no ground left on the grid, he must keep his height.
        soldier.Destination = new(0, 0, 2);
        yard.Frames(60);
        Assert.Equal(0, soldier.Object.Position.Y);
    }

    [Fact]
    public void Whoever_backs_out_of_his_cover_turns_to_where_he_goes_and_not_once_round()
    {
        soldier.Teleport(new(3, 0, 14.6f));
        soldier.Destination = new(7.5f, 0, 25); // to his right, and through the gap
        float turned = 0;
        var before = soldier.Object.Forward;
        Until(() =>
        {
            var now = soldier.Object.Forward;
            // Adds up the angle between one frame's forward and the next. Min keeps rounding from
            // pushing the dot product above 1, where Acos gives NaN.
            turned += MathF.Acos(Math.Min(1, Vector3.Dot(before, now))) * 180 / MathF.PI;
            before = now;
            return soldier.ReachedDestination;
        });
        // A needless turn right round would add up to 360 degrees, well above the limit.
        Assert.InRange(turned, 90, 230);
    }

    [Fact]
    public void On_a_slow_machine_nobody_runs_past_a_corner_and_comes_back()
    {
        soldier.MaxSpeed = 7;
        foreach (var (from, to) in new[] { (-10f, 25f), (0f, 25f), (2f, 17f), (11f, 17f) })
        {
            soldier.Teleport(new(from, 0, 8));
            soldier.Destination = new(0, 0, to);
            // Time for the new path to be found, since the loop below goes by RemainingDistance.
            yard.Frames(3);
            float before = 0;
            for (int i = 0; soldier.RemainingDistance > 1.5f; i++)
            {
                Assert.True(i < 60);
                // One long step of 0.1 s moves him up to 0.7 m at speed 7, enough to overshoot a
                // corner. His Z may then fall back by no more than 5 cm.
                yard.Game.Stall(0.1f);
                Assert.True(soldier.Object.Position.Z > before - 0.05f, $"{from}, {to}: from {before} to {soldier.Object.Position}");
                before = soldier.Object.Position.Z;
            }
        }
    }

    [Fact]
    public void Nobody_waits_for_ever_when_twelve_swap_places()
    {
        var walkers = new List<PathFollower>();
        for (int i = 0; i < 12; i++)
        {
            // Twelve places 30 degrees apart on a circle of 6 m. Each walker's goal is the
            // opposite place, so their straight ways all cross in the middle.
            var side = new Vector3(MathF.Sin(i * MathF.PI / 6), 0, MathF.Cos(i * MathF.PI / 6)) * 6;
            var walker = Walker(new Vector3(3, 0, 30) + side);
            walker.Object.Add<LocalAvoidance>();
            walker.Destination = new Vector3(3, 0, 30) - side;
            walkers.Add(walker);
        }
        // Larger than the 3.1 m between neighbours at the start, so the first measurement replaces
        // it.
        float closest = 9;
        Until(
            () =>
            {
                foreach (var a in walkers)
                foreach (var b in walkers)
                    if (a != b)
                        closest = Math.Min(closest, Vector3.Distance(a.Object.Position, b.Object.Position));
                return walkers.All(w => w.ReachedDestination);
            }
        );
        Assert.InRange(closest, 0.5f, 9);
    }

    [Fact]
    public void Ground_far_ahead_stays_when_the_ground_behind_goes()
    {
        // The grid repeats after 256 m: this is where it began.
        Yard.Box(new(0, -0.5f, 270), new(24, 1, 60), layer: 6);
        Nav.MarkReachable(new(0, 0, 270));
        Nav.Add(new(-12, 0, 240), new(12, 0, 300));
        Nav.ScanAll();
        Assert.NotNull(Nav.Nearest(new(0, 0, 290), 0));
        // The cells of z = 256 to 296 are those of z = 0 to 40 one repeat earlier, so clearing the
        // old ground must leave cells alone that now belong to the new.
        Nav.Clear(new(-12, 0, 0), new(12, 0, 40));
        soldier.Teleport(new(0, 0, 245));
        soldier.Destination = new(0, 0, 290);
        Until(() => soldier.ReachedDestination);
    }

    [Fact]
    public void New_ground_becomes_walkable_while_the_game_runs()
    {
        Yard.Box(new(0, -0.5f, 60), new(24, 1, 40), layer: 6);
        // Joins the first ground at z = 40 and can be reached from there, so no place is marked.
        Nav.Add(new(-12, 0, 40), new(12, 0, 80));
        Assert.Null(Nav.Nearest(new(0, 0, 70), 1));
        Until(() => Nav.Nearest(new(0, 0, 70), 1) is not null, 60);
        soldier.Destination = new(0, 0, 75);
        // About 75 m at 4 m/s take some 19 s, longer than the usual limit of 15 s.
        Until(() => soldier.ReachedDestination, 1800);
    }

    [Fact]
    public void Ground_that_is_looked_at_anew_stays_walkable_and_new_ground_comes_first()
    {
        Yard.Box(new(0, -0.5f, 60), new(24, 1, 40), layer: 6);
        // Stands on ground that was scanned before, so the grid learns of it only through Rescan.
        Yard.Box(new(0, 1, 9), new(4, 2, 4), Obstacle);
        Nav.Add(new(-12, 0, 40), new(12, 0, 80));
        Nav.Rescan();
        bool wasEarly = false;
        // Update works in slices and returns true when nothing is left. Between slices the old
        // ground must stay usable.
        while (!Nav.Update(0.1f))
        {
            Assert.NotNull(Nav.Nearest(new(8, 0, 30), 0));
            // Early means that the new ground is known while the spot under the new box still
            // counts as walkable, so the first look came before the second.
            wasEarly |= Nav.Nearest(new(0, 0, 70), 0) is not null && Nav.Nearest(new(0, 0, 9), 0) is not null;
        }
        Assert.True(wasEarly);
        Assert.Null(Nav.Nearest(new(0, 0, 9), 1));

        // What goes while it waits never wipes out the place that has its memory now.
        Nav.Rescan(new(-12, 0, 0), new(12, 0, 40));
        // Leaves the rescan just asked for without its ground. The ground added next falls on the
        // same cells 256 m further on, and ScanAll must not let the stale request empty them.
        Nav.Clear(new(-12, 0, 0), new(12, 0, 40));
        Yard.Box(new(0, -0.5f, 276), new(24, 1, 40), layer: 6);
        Nav.MarkReachable(new(0, 0, 276));
        Nav.Add(new(-12, 0, 256), new(12, 0, 296));
        Nav.ScanAll();
        Assert.NotNull(Nav.Nearest(new(0, 0, 276), 0));
    }
}
