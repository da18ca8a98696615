namespace Duskline.Engine;

/// <summary>Shakes the player's gamepad. Without one nothing happens.</summary>
public static class Vibration
{
    static VibrationSystem System => World.Current.System<VibrationSystem>();

    /// <summary>A gamepad with motors is in use.</summary>
    public static bool HasVibrator => System.HasMotors;

    /// <summary>
    /// Plays a pattern in real time: milliseconds to wait, to shake, to rest, to shake and so on. A new one
    /// replaces the last. Strengths are 0 to 1, for the heavy and the light motor.
    /// </summary>
    public static void Play(ReadOnlySpan<long> pattern, float low, float high) =>
        System.Play(pattern, low, high);

    public static void Cancel() => System.Play([], 0, 0);
}

/// <summary>
/// The pattern that plays. The window asks for the strength once a frame and tells the device.
/// </summary>
public sealed class VibrationSystem : IWorldSystem
{
    Clock clock = null!;
    double[] turns = [];
    float low;
    float high;

    /// <summary>Set by the window.</summary>
    public bool HasMotors { get; set; }

    /// <summary>What the heavy and the light motor should do now.</summary>
    public (float Low, float High) Strength
    {
        get
        {
            var turn = 0;
            while (turn < turns.Length && turns[turn] <= clock.UnscaledNow)
                turn++;
            // Before the first turn it waits; then it shakes and rests by turns.
            return turn < turns.Length && turn % 2 == 1 ? (low, high) : default;
        }
    }

    public void Attach(World world) => clock = World.Clock;

    internal void Play(ReadOnlySpan<long> pattern, float low, float high)
    {
        (this.low, this.high) = (Math.Clamp(low, 0, 1), Math.Clamp(high, 0, 1));
        turns = new double[pattern.Length];
        var at = clock.UnscaledNow;
        for (var i = 0; i < pattern.Length; i++)
            turns[i] = at += pattern[i] / 1000.0;
    }
}
