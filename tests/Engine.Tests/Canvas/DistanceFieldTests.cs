/*
 * Bakes small drawings into distance fields and compares each texel with a distance worked out the
 * slow way, over all segments of the outline.
 */
namespace Duskline.Engine.Tests;

public class DistanceFieldTests
{
    [Theory]
    [InlineData("S2 M3 20 L21 4 L12 4", 1)]
    [InlineData("F M2 2 L22 6 L9 21 Z", 0)]
    [InlineData("F M1 9 L23 9.5 L23 15 L1 12 Z", 0)]
    public void Every_texel_holds_its_distance_to_the_outline(string text, float half)
    {
        // Size and reach are in texels, the drawing is 24 units wide; dividing by scale turns
        // texels into units.
        const int size = 61,
            reach = 5;
        const float scale = size / 24f;
        var drawing = Drawing.Parse(text);
        var pixels = new byte[size * size];
        DistanceField.Bake(drawing, new(0, 0, size, size, 0, 0, scale, reach), 0, pixels, size);
        for (int y = 0; y < size; y++)
        for (int x = 0; x < size; x++)
        {
            var at = new Vector2(x + 0.5f, y + 0.5f) / scale;
            float nearest = drawing.Strokes[0].Segments.Min(s => Distance(at, new(s.X0, s.Y0), new(s.X1, s.Y1)));
            // Turns the byte back into units: 255 is 5 / 2.54 = 1.97 inside, 0 as far outside, the
            // middle is the edge.
            float drawn = (pixels[y * size + x] / 255f - 0.5f) * 2 * reach / scale;
            // Of a filled shape only the side differs.
            float wanted = half > 0 ? half - nearest : MathF.CopySign(nearest, drawn);
            Assert.Equal(Math.Clamp(wanted, -reach / scale, reach / scale), drawn, 0.03f);
        }
        // A filled shape borrows its sign from the result, so this makes sure that some texels do
        // lie inside.
        Assert.Contains(pixels, p => p > 150);
    }

    static float Distance(Vector2 p, Vector2 a, Vector2 b)
    {
        // Held between 0 and 1, so beyond an end the end itself counts. The two ends must differ,
        // or this divides by zero.
        float along = Math.Clamp(Vector2.Dot(p - a, b - a) / Vector2.DistanceSquared(a, b), 0, 1);
        return Vector2.Distance(p, Vector2.Lerp(a, b, along));
    }
}
