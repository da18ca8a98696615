namespace Duskline.Desktop;

/// <summary>
/// Decides how finely simple machines paint the world, by what the last frames took: as finely as sixty frames a second
/// allow.
/// </summary>
sealed class Sharpness
{
    /// <summary>Milliseconds for painting; the game and the window itself need the rest of a sixtieth of a second.</summary>
    const double Room = 15.5;

    /// <summary>Slower than this is felt at once. In between, an explosion may pass before it costs sharpness.</summary>
    const double Felt = 17.5;

    /// <summary>Frames: a slow picture is felt at once, a coarser one than necessary hardly seen.</summary>
    const int UntilCoarser = 30,
        UntilFiner = 240;

    /// <summary>Frames until it tries again what was too slow: by then he may fight somewhere else.</summary>
    const int UntilNewTry = 3600;

    /// <summary>Frames after which a finer picture has proved itself: if one gets slow later, the place is to blame.</summary>
    const int UntilProved = 600;

    // Parts of the window's width. Below half of it, faces far away are lost.
    static readonly float[] scales = [0.5f, 0.58f, 2 / 3f, 0.8f, 1];

    /// <summary>Where nobody has to hit anything, he looks at the picture itself.</summary>
    const int CoarsestAtHome = 2;

    readonly double[] times = new double[UntilFiner];
    int count,
        sinceTooSlow = UntilNewTry,
        sinceFiner = UntilProved;

    /// <summary>Tell it of each frame; null = go on with this scale.</summary>
    public float? Next(float scale, double milliseconds, bool isAtHome = false)
    {
        int now = Array.FindLastIndex(scales, one => one <= scale),
            coarsest = isAtHome ? CoarsestAtHome : 0;
        if (now < coarsest)
            return Take(coarsest);
        times[count++] = milliseconds;
        sinceTooSlow++;
        sinceFiner++;
        if (count % UntilCoarser != 0)
            return null;
        // Other programs disturb single frames.
        double last = Usual(times.AsSpan(count - UntilCoarser, UntilCoarser), 0.5);
        if (now > coarsest && (last > Felt || count == UntilFiner && Usual(times, 0.5) > Room))
        {
            // The first second after loading is slow at any size and says nothing about this one.
            if (sinceFiner < UntilProved)
                sinceTooSlow = 0;
            return Take(now - 1);
        }
        if (count < UntilFiner)
            return null;
        double slow = Usual(times, 0.9);
        count = 0;
        if (now == scales.Length - 1)
            return null;
        // About half of a frame grows with the pixels. After a try that failed, only what can't be too slow.
        float growth = scales[now + 1] / scale,
            pixels = growth * growth;
        if (slow * (sinceTooSlow < UntilNewTry ? pixels : (1 + pixels) / 2) >= Room)
            return null;
        sinceFiner = 0;
        return Take(now + 1);
    }

    float Take(int index)
    {
        count = 0;
        return scales[index];
    }

    static double Usual(ReadOnlySpan<double> times, double share)
    {
        var sorted = times.ToArray();
        Array.Sort(sorted);
        return sorted[(int)(sorted.Length * share)];
    }
}
