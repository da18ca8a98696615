/*
 * Pins down the numeric promises of Maths, Curve and Chance: limits and tolerances, the direction
 * of turns, damping, interpolation and random draws. The tests call them directly and need no
 * game. Rotations are checked by turning the +z axis and comparing the result through Near, which
 * allows for rounding.
 */
namespace Duskline.Engine.Tests;

public class MathsTests
{
    [Fact]
    public void Edges_are_fixed()
    {
        // A vector this short has no usable direction, so zero comes back instead of a unit
        // vector.
        Assert.Equal(Vector3.Zero, Maths.Normalize(new Vector3(1e-5f, 0, 0)));
        Assert.Equal(0, Maths.Angle(Vector3.UnitX, new Vector3(0, 1e-16f, 0)));
        Assert.True(Maths.Same(Vector3.Zero, new Vector3(0.9e-5f, 0, 0)));
        Assert.False(Maths.Same(Vector3.Zero, new Vector3(1.1e-5f, 0, 0)));
        // The tolerance grows with the numbers: half a unit passes at a million, while a billionth
        // beside 0 does not.
        Assert.True(Maths.Near(1_000_000, 1_000_000.5f));
        Assert.False(Maths.Near(0, 1e-9f));
        // A full step would reach 3.1; it stops at the target.
        Assert.Equal(3, Maths.MoveTowards(2.9f, 3, 0.2f));
        Assert.Equal(
            new Vector3(0, 3, 0),
            Maths.MoveTowards(new Vector3(0, 2.9f, 0), new Vector3(0, 3, 0), 0.2f)
        );
        // The shorter way from 10 to 350 is 20 backwards. 540 is the same as 180, and a half turn
        // comes out positive.
        Assert.Equal(-20, Maths.DeltaAngle(10, 350));
        Assert.Equal(180, Maths.DeltaAngle(0, 540));
        // Lerp holds 7 down to 1, but Remap goes on past its range: 3 is 1.5 times the way from 0
        // to 2, which gives 10 + 1.5 * 10 = 25.
        Assert.Equal((1, 25), (Maths.Lerp(0, 1, 7), Maths.Remap(3, 0, 2, 10, 20)));
        // 2.5 goes up to 2 and 0.5 back, which gives 1.5; below zero the value is mirrored.
        Assert.Equal((1.5f, 0.5f), (Maths.PingPong(2.5f, 2), Maths.PingPong(-0.5f, 2)));
    }

    /// <summary>
    /// Pitches of 90 and 270 look straight down and up, where yaw and roll turn about the same
    /// line. These cases have no roll, so the yaw must come back whole.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(30, 200, 45)]
    [InlineData(330, 10, 350)]
    [InlineData(90, 70, 0)]
    [InlineData(270, 310, 0)]
    public void Angles_come_back_as_they_were_set(float pitch, float yaw, float roll)
    {
        var angles = Maths.ToEuler(Maths.FromEuler(pitch, yaw, roll));
        // Compared as a difference of angles, so that 359.99 counts as close to 0.
        Assert.Equal(0, Maths.DeltaAngle(pitch, angles.X), 0.05f);
        Assert.Equal(0, Maths.DeltaAngle(yaw, angles.Y), 0.05f);
        Assert.Equal(0, Maths.DeltaAngle(roll, angles.Z), 0.05f);
        Assert.InRange(Math.Min(angles.X, Math.Min(angles.Y, angles.Z)), 0, 360);
    }

    [Fact]
    public void Turns_are_left_handed()
    {
        // Yaw goes from +z towards +x, positive pitch looks down.
        Near(Vector3.UnitX, Vector3.Transform(Vector3.UnitZ, Maths.FromEuler(0, 90, 0)));
        Near(-Vector3.UnitY, Vector3.Transform(Vector3.UnitZ, Maths.FromEuler(90, 0, 0)));
        // Straight up and down leave no sideways direction to build on, and straight back can be
        // reached about many axes. A simple cross product gives zero in these cases.
        foreach (var way in new[] { Vector3.UnitY, -Vector3.UnitY, -Vector3.UnitZ, new Vector3(1, 2, 3) })
        {
            Near(Vector3.Normalize(way), Vector3.Transform(Vector3.UnitZ, Maths.LookRotation(way)));
            Near(Vector3.Normalize(way), Vector3.Transform(Vector3.UnitZ, Maths.FromTo(Vector3.UnitZ, way)));
        }
    }

    [Fact]
    public void A_damped_value_follows_without_swinging_over()
    {
        float velocity = 0;
        float value = 0;
        // One step by the formula: x = 0.5, decay = 1 / (1 + x + 0.48x² + 0.235x³).
        value = Maths.SmoothDamp(value, 10, ref velocity, 0.4f, 0.1f);
        // x is 2 / 0.4 * 0.1 = 0.5, so the divisor is 1 + 0.5 + 0.12 + 0.029375 = 1.649375 and the
        // first value is about 0.906.
        Assert.Equal(10 - 10 * 1.5f / 1.649375f, value, 4);
        for (int i = 0; i < 60; i++)
        {
            float next = Maths.SmoothDamp(value, 10, ref velocity, 0.4f, 0.1f);
            // Each value must lie between the last one and the target, so it neither turns back
            // nor overshoots.
            Assert.InRange(next, value, 10);
            value = next;
        }
        Assert.Equal(10, value, 3);
        // At this speed the step would shoot past 10. The value must stop on the target and the
        // velocity be cleared.
        velocity = 100;
        Assert.Equal(10, Maths.SmoothDamp(9.9f, 10, ref velocity, 0.4f, 0.1f));
        Assert.Equal(0, velocity);
    }

    [Fact]
    public void Curves_are_smooth_between_their_points_and_flat_outside()
    {
        // The points are given in the wrong order; the curve must still run from 2 at 0 to 4 at 1.
        var curve = new Curve(new(1, 4), new(0, 2));
        Assert.Equal((2, 3, 4), (curve.At(-5), curve.At(0.5f), curve.At(9)));
        // A straight line would be at 2.2 here; the lower value shows the gentle start.
        Assert.InRange(curve.At(0.1f), 2, 2.1f);
        Assert.Equal(0.3f, Curve.Line.At(0.3f), 4);
    }

    [Fact]
    public void Chance_includes_the_ends_it_promises_and_repeats_with_its_seed()
    {
        var chance = new Chance(7);
        // Lays down the next five draws. 0 and 1 give both ends of the float range; the next 0 and
        // 1 give 2 and 4, since a whole-number range leaves out its upper end; 0.5 gives the
        // middle, 0.
        chance.Next(0, 1, 0, 1, 0.5f);
        Assert.Equal((2f, 3f), (chance.Range(2f, 3f), chance.Range(2f, 3f)));
        Assert.Equal((2, 4), (chance.Range(2, 5), chance.Range(2, 5)));
        Assert.Equal(0, chance.Range(-1, 1));
        Assert.Equal(9, chance.Range(9, 9));
        var (a, b) = (new Chance(3), new Chance(3));
        for (int i = 0; i < 200; i++)
        {
            // Both must draw the same things in the same order to stay in step, which is why b's
            // other values are also read at the end of each round.
            Assert.Equal(a.Value, b.Value);
            Assert.InRange(a.InSphere.Length(), 0, 1.0001f);
            Assert.InRange(a.InCircle.Length(), 0, 1.0001f);
            Assert.Equal(1, a.Rotation.Length(), 4);
            (b.InSphere, b.InCircle, b.Rotation).ToString();
        }
    }

    static void Near(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-4f, $"{expected} expected, but it is {actual}");
}
