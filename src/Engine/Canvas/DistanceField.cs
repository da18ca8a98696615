namespace Duskline.Engine;

/// <summary>Turns outlines into distances: 0.5 on the edge, more inside, less outside.</summary>
static class DistanceField
{
    [ThreadStatic]
    static float[]? nearest,
        field;

    [ThreadStatic]
    static List<(float x, int turn)>? crossings;

    /// <summary>Writes the drawing into its cell of the target picture.</summary>
    public static void Bake(
        Drawing drawing,
        in GlyphAtlas.Cell cell,
        float embolden,
        byte[] target,
        int stride
    )
    {
        float scale = cell.TexelsPerUnit,
            reach = cell.Reach,
            offsetX = -cell.OffsetX,
            offsetY = -cell.OffsetY;
        int width = cell.Width,
            height = cell.Height;
        int count = width * height;
        if (nearest is null || nearest.Length < count)
            (nearest, field) = (new float[count], new float[count]);
        var squares = nearest.AsSpan(0, count);
        var result = field.AsSpan(0, count);
        result.Fill(-reach);
        foreach (var stroke in drawing.Strokes)
        {
            float half = stroke.Width * scale / 2;
            Distances(stroke, scale, offsetX, offsetY, width, height, reach + half + 1, squares);
            for (int row = 0; row < height; row++)
            {
                var distances = squares.Slice(row * width, width);
                var line = result.Slice(row * width, width);
                if (stroke.Width > 0)
                    for (int i = 0; i < width; i++)
                        Join(ref line[i], half - MathF.Sqrt(distances[i]), stroke.Cuts);
                else
                    Fill(stroke, scale, offsetX, offsetY - row, distances, line);
            }
        }
        for (int row = 0; row < height; row++)
        for (int i = 0; i < width; i++)
            target[(cell.Y + row) * stride + cell.X + i] = (byte)
                Math.Clamp((result[row * width + i] + embolden) / (2 * reach) * 255 + 127.5f, 0, 255);
    }

    /// <summary>Squared distance to the nearest segment, looked at only within its reach.</summary>
    static void Distances(
        Stroke stroke,
        float scale,
        float offsetX,
        float offsetY,
        int width,
        int height,
        float reach,
        Span<float> squares
    )
    {
        squares.Fill(reach * reach);
        foreach (var s in stroke.Segments)
        {
            float x0 = s.X0 * scale + offsetX - 0.5f,
                y0 = s.Y0 * scale + offsetY - 0.5f,
                x1 = s.X1 * scale + offsetX - 0.5f,
                y1 = s.Y1 * scale + offsetY - 0.5f;
            int left = Math.Max(0, (int)(MathF.Min(x0, x1) - reach)),
                right = Math.Min(width - 1, (int)(MathF.Max(x0, x1) + reach) + 1),
                top = Math.Max(0, (int)(MathF.Min(y0, y1) - reach)),
                bottom = Math.Min(height - 1, (int)(MathF.Max(y0, y1) + reach) + 1);
            float dx = x1 - x0,
                dy = y1 - y0,
                square = dx * dx + dy * dy,
                inverse = square > 1e-12f ? 1 / square : 0;
            for (int j = top; j <= bottom; j++)
            {
                float py = j - y0;
                var row = squares.Slice(j * width, width);
                for (int i = left; i <= right; i++)
                {
                    float px = i - x0,
                        along = Math.Clamp((px * dx + py * dy) * inverse, 0f, 1f),
                        qx = px - along * dx,
                        qy = py - along * dy,
                        q = qx * qx + qy * qy;
                    if (q < row[i])
                        row[i] = q;
                }
            }
        }
    }

    /// <summary>Inside is where the outline has been crossed more often one way than the other.</summary>
    static void Fill(
        Stroke stroke,
        float scale,
        float offsetX,
        float rowOffset,
        ReadOnlySpan<float> squares,
        Span<float> line
    )
    {
        var found = crossings ??= [];
        found.Clear();
        const float middle = 0.5f;
        foreach (var s in stroke.Segments)
        {
            float y0 = s.Y0 * scale + rowOffset,
                y1 = s.Y1 * scale + rowOffset;
            if (y0 <= middle == y1 <= middle)
                continue;
            float x0 = s.X0 * scale + offsetX,
                x1 = s.X1 * scale + offsetX;
            found.Add((x0 + (middle - y0) / (y1 - y0) * (x1 - x0), y1 > y0 ? 1 : -1));
        }
        found.Sort(static (a, b) => a.x.CompareTo(b.x));
        int next = 0,
            turns = 0;
        for (int i = 0; i < line.Length; i++)
        {
            while (next < found.Count && found[next].x <= i + 0.5f)
                turns += found[next++].turn;
            float distance = MathF.Sqrt(squares[i]);
            Join(ref line[i], turns != 0 ? distance : -distance, stroke.Cuts);
        }
    }

    static void Join(ref float field, float distance, bool cuts) =>
        field = cuts ? MathF.Min(field, -distance) : MathF.Max(field, distance);
}
