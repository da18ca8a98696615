using System.Diagnostics;

namespace Duskline.Desktop;

/// <summary>Finds the level that suits this machine, for each size of window, and remembers it.</summary>
static class QualityChoice
{
    const float TooSlow = 14; // ms; leaves room for the game in a sixtieth of a second

    // Names that drivers give themselves when the processor does the drawing.
    static readonly string[] software = ["llvmpipe", "softpipe", "swiftshader", "software", "basic render"];

    public static bool IsSoftware(string driver) =>
        software.Any(name => driver.Contains(name, StringComparison.OrdinalIgnoreCase));

    /// <summary>
    /// Grows by one with twice the pixels; 0 up to 1280 x 720. What is fast there may be slow on a large
    /// display.
    /// </summary>
    public static int SizeOfWindow =>
        Math.Max(0, (int)Math.Round(Math.Log2(Screen.PixelWidth * Screen.PixelHeight / (1280 * 720.0))));

    /// <summary>
    /// Call it when the first view is there, behind the loading screen: it draws it some times.
    /// </summary>
    public static void Make(Renderer renderer, Quality? wanted)
    {
        if (wanted is { } quality)
        {
            renderer.Set(quality);
            return;
        }
        string driver = Gl.RendererName,
            size = $".{SizeOfWindow}";
        if (Prefs.GetText("PictureDriver" + size) != driver) // the first start, or a new graphics card
        {
            Prefs.SetInt("PictureQuality" + size, (int)Best(renderer, IsSoftware(driver)));
            Prefs.SetText("PictureDriver" + size, driver);
        }
        renderer.Set((Quality)Prefs.GetInt("PictureQuality" + size));
    }

    static Quality Best(Renderer renderer, bool software)
    {
        if (!software)
            foreach (var quality in (ReadOnlySpan<Quality>)[Quality.High, Quality.Medium])
                if (Milliseconds(renderer, quality) <= TooSlow)
                    return quality;
        return Quality.Low;
    }

    /// <summary>The second best of some frames: other programs disturb single ones.</summary>
    static unsafe double Milliseconds(Renderer renderer, Quality quality)
    {
        renderer.Set(quality);
        Span<double> times = stackalloc double[6];
        for (int i = -2; i < times.Length; i++) // the first ones still prepare shaders and caches
        {
            long start = Stopwatch.GetTimestamp();
            renderer.Draw(0);
            Gl.Finish();
            if (i >= 0)
                times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        times.Sort();
        return times[1];
    }
}
