namespace Duskline.Engine;

/// <summary>How a movement speeds up and slows down. Saved data holds these numbers.</summary>
public enum Ease
{
    /// <summary>The usual one, <see cref="OutQuad"/>.</summary>
    Unset = 0,
    Linear = 1,
    InSine = 2,
    OutSine = 3,
    InOutSine = 4,
    InQuad = 5,
    OutQuad = 6,
    InOutQuad = 7,
    InCubic = 8,
    OutCubic = 9,
    InOutCubic = 10,
    InQuart = 11,
    OutQuart = 12,
    InOutQuart = 13,
    InQuint = 14,
    OutQuint = 15,
    InOutQuint = 16,
    InExpo = 17,
    OutExpo = 18,
    InOutExpo = 19,
    InCirc = 20,
    OutCirc = 21,
    InOutCirc = 22,
    InElastic = 23,
    OutElastic = 24,
    InOutElastic = 25,
    InBack = 26,
    OutBack = 27,
    InOutBack = 28,
    InBounce = 29,
    OutBounce = 30,
    InOutBounce = 31,
}

/// <summary>The curves behind <see cref="Ease"/>.</summary>
public static class Easing
{
    const float Overshoot = 1.70158f;

    /// <summary>The eased share of the way for a share of the time. Exactly 0 at 0 and 1 at 1.</summary>
    public static float At(this Ease ease, float time)
    {
        if (time <= 0)
            return 0;
        if (time >= 1)
            return 1;
        if (ease == Ease.Unset)
            ease = Ease.OutQuad;
        if (ease == Ease.Linear)
            return time;
        // From here on every shape has three forms in a row: in, out, in and out.
        int index = ease - Ease.InSine;
        int shape = index / 3;
        return (index % 3) switch
        {
            0 => In(shape, time),
            1 => 1 - In(shape, 1 - time),
            _ when time < 0.5f => In(shape, time * 2) / 2,
            _ => 1 - In(shape, 2 - time * 2) / 2,
        };
    }

    static float In(int shape, float time) =>
        shape switch
        {
            0 => 1 - MathF.Cos(time * MathF.PI / 2),
            1 => time * time,
            2 => time * time * time,
            3 => time * time * time * time,
            4 => time * time * time * time * time,
            5 => MathF.Pow(2, 10 * (time - 1)),
            6 => 1 - MathF.Sqrt(1 - time * time),
            7 => -MathF.Pow(2, 10 * (time - 1)) * MathF.Sin((time - 1.075f) * MathF.Tau / 0.3f),
            8 => time * time * ((Overshoot + 1) * time - Overshoot),
            9 => 1 - Bounce(1 - time),
            _ => time,
        };

    /// <summary>Four parabolas, each lower than the last.</summary>
    static float Bounce(float time)
    {
        const float steepness = 7.5625f;
        const float width = 2.75f;
        var (centre, floor) = time switch
        {
            < 1 / width => (0f, 0f),
            < 2 / width => (1.5f / width, 0.75f),
            < 2.5f / width => (2.25f / width, 0.9375f),
            _ => (2.625f / width, 0.984375f),
        };
        time -= centre;
        return steepness * time * time + floor;
    }
}
