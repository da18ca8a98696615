namespace Duskline.Desktop;

/// <summary>
/// The one picture that all surfaces share: uneven paint, clouds, smoke. It repeats without a seam.
/// </summary>
static unsafe class Noise
{
    const int Size = 256;

    public static uint Texture()
    {
        var random = new Random(3);
        var coarse = new float[Size * Size];
        var fine = new float[Size * Size];
        for (int octave = 0; octave < 5; octave++)
            Add(coarse, 6 << octave, 1f / (1 << octave), random);
        for (int octave = 0; octave < 3; octave++)
            Add(fine, 32 << octave, 1f / (1 << octave), random);
        var pixels = new byte[Size * Size * 4];
        Fill(pixels, 0, coarse);
        Fill(pixels, 1, fine);
        for (int i = 0; i < Size * Size; i++) // the fine one again, smaller: who reads both at once needs only one look
            pixels[i * 4 + 2] = pixels[(i / Size * 8 % Size * Size + i * 8 % Size) * 4 + 1];
        fixed (byte* start = pixels)
            return Gl.Texture(Size, Size, Gl.Rgba8, Gl.Rgba, Gl.Byte, start, repeat: true);
    }

    static void Add(float[] to, int cells, float strength, Random random)
    {
        var grid = new float[cells * cells];
        for (int i = 0; i < grid.Length; i++)
            grid[i] = random.NextSingle();
        for (int y = 0; y < Size; y++)
        for (int x = 0; x < Size; x++)
        {
            float u = x * cells / (float)Size,
                v = y * cells / (float)Size;
            int column = (int)u,
                row = (int)v;
            u = Ease(u - column);
            v = Ease(v - row);
            float top = At(column, row) * (1 - u) + At(column + 1, row) * u;
            float bottom = At(column, row + 1) * (1 - u) + At(column + 1, row + 1) * u;
            to[y * Size + x] += strength * (top * (1 - v) + bottom * v);
        }
        float At(int column, int row) => grid[row % cells * cells + column % cells];
        static float Ease(float t) => t * t * (3 - 2 * t);
    }

    static void Fill(byte[] pixels, int channel, float[] values)
    {
        float low = values.Min(),
            high = values.Max();
        for (int i = 0; i < values.Length; i++)
            pixels[i * 4 + channel] = (byte)(255 * (values[i] - low) / (high - low));
    }
}
