/*
 * Measures two jobs of the navigation over a street of three segments: scanning ground in slices,
 * and clearing it.
 */
using Duskline.Engine;

namespace Duskline.Benchmarks;

sealed class GroundSlices : Figure
{
    public override string Name => "One slice of making a new segment walkable";
    public override double GoalMicroseconds => 1000;
    public override double GoalBytes => 0;

    public override void Prepare()
    {
        Street.Build(3);
        Nav.MarkReachable(new(0, 0, 2));
        for (int i = 0; i < 3; i++)
            Nav.Add(new(-12, 0, 60 * i), new(12, 0, 60 * i + 60));
        // Finishes the three segments at once, so that Run deals only with the one it adds itself.
        Nav.ScanAll();
    }

    public override void Run()
    {
        // Once Update returns true, the middle segment is added again, so that later calls have
        // work.
        if (Nav.Update(1))
            Nav.Add(new(-12, 0, 60), new(12, 0, 120));
    }
}

sealed class LeftGround : Figure
{
    public override string Name => "Forgetting the ground of a segment that he left";
    public override double GoalMicroseconds => 1000;
    public override double GoalBytes => 500;

    public override void Prepare()
    {
        Street.Build(3);
        Nav.Add(new(-12, 0, 256), new(12, 0, 316)); // its memory is that of the first one
    }

    /// <summary>
    /// Wider than the street's 24 m, and 10 m past the first segment's end at z 60.
    /// </summary>
    public override void Run() => Nav.Clear(new(-20, 0, 0), new(20, 0, 70));
}
