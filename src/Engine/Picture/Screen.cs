namespace Duskline.Engine;

/// <summary>
/// The window in canvas units, origin bottom left: 1080 high and at least 1600 wide, or 1080 wide and at
/// least 1800 high when upright. Fingers, canvases and cameras all speak these units; only the renderer knows
/// pixels.
/// </summary>
public static class Screen
{
    public static int Width { get; private set; } = 1920;
    public static int Height { get; private set; } = 1080;
    public static int PixelWidth { get; private set; } = 1920;
    public static int PixelHeight { get; private set; } = 1080;

    /// <summary>Canvas units for one pixel.</summary>
    public static float UnitsPerPixel => (float)Width / PixelWidth;

    /// <summary>The window (or a test) says how many pixels there are.</summary>
    public static void SetPixels(int width, int height)
    {
        (PixelWidth, PixelHeight) = (Math.Max(1, width), Math.Max(1, height));
        float units = PixelWidth >= PixelHeight
            ? Math.Max(1080f / PixelHeight, 1600f / PixelWidth)
            : Math.Max(1080f / PixelWidth, 1800f / PixelHeight);
        Width = (int)MathF.Round(PixelWidth * units);
        Height = (int)MathF.Round(PixelHeight * units);
    }
}
