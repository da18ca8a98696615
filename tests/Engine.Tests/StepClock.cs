/*
 * Drives a world by hand: time grows by one frame's length right before each World.Frame call, so
 * tests run without waiting.
 */
namespace Duskline.Engine.Tests;

/// <summary>Time that moves only when a test says so.</summary>
sealed class StepClock : TimeProvider
{
    long ticks;

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override long GetTimestamp() => ticks;

    public void Frames(World world, int count, double seconds = 1 / 60.0)
    {
        for (; count > 0; count--)
        {
            // The cast drops the fraction: 1/60 s adds 166666 ticks.
            ticks += (long)(seconds * TimeSpan.TicksPerSecond);
            world.Frame();
        }
    }
}
