namespace Duskline.Engine;

/// <summary>Turns outlines into distances: 0.5 on the edge, more inside, less outside.</summary>
static class DistanceField
{
    [ThreadStatic]
    static float[]? nearest,
        field;

    [ThreadStatic]
    static List<(float x, int turn)>? crossings;

    static readonly Vector<float> steps = Vector<float>.Indices;

    /// <summary>Where a drawing lies in its cell, and how many texels the cell has.</summary>
    readonly record struct Frame(float Scale, float X, float Y, int Width, int Height)
    {
        public Vector2 At(float x, float y) => new(x * Scale + X, y * Scale + Y);
    }

    /// <summary>Texels; right and bottom are not part of it.</summary>
    readonly record struct Area(int Left, int Top, int Right, int Bottom);

    /// <summary>Writes the drawing into its cell of the target picture.</summary>
    public static void Bake(
        Drawing drawing,
        in GlyphAtlas.Cell cell,
        float embolden,
        byte[] target,
        int stride
    )
    {
        float reach = cell.Reach;
        int width = cell.Width,
            height = cell.Height;
        var frame = new Frame(cell.TexelsPerUnit, -cell.OffsetX, -cell.OffsetY, width, height);
        int count = width * height;
        if (nearest is null || nearest.Length < count)
            (nearest, field) = (new float[count], new float[count]);
        var squares = nearest.AsSpan(0, count);
        var result = field.AsSpan(0, count);
        result.Fill(-reach);
        foreach (var stroke in drawing.Strokes)
            Add(stroke, frame, reach, squares, result);
        for (int row = 0; row < height; row++)
        for (int i = 0; i < width; i++)
            target[(cell.Y + row) * stride + cell.X + i] = (byte)
                Math.Clamp((result[row * width + i] + embolden) / (2 * reach) * 255 + 127.5f, 0, 255);
    }

    static void Add(Stroke stroke, in Frame frame, float reach, Span<float> squares, Span<float> result)
    {
        float half = stroke.Width * frame.Scale / 2,
            far = reach + half + 1;
        var area = Around(stroke, frame, far);
        int width = area.Right - area.Left;
        for (int row = area.Top; row < area.Bottom; row++)
            squares.Slice(row * frame.Width + area.Left, width).Fill(far * far);
        foreach (var segment in stroke.Segments)
            Approach(segment, frame, far, squares);
        for (int row = area.Top; row < area.Bottom; row++)
        {
            var distances = squares.Slice(row * frame.Width + area.Left, width);
            var line = result.Slice(row * frame.Width + area.Left, width);
            if (stroke.Width > 0)
                for (int i = 0; i < width; i++)
                    Join(ref line[i], half - MathF.Sqrt(distances[i]), stroke.Cuts);
            else
                Fill(stroke, frame with { X = frame.X - area.Left, Y = frame.Y - row }, distances, line);
        }
    }

    /// <summary>The part of the cell that a stroke can change: a drawing may have dozens of small ones.</summary>
    static Area Around(Stroke stroke, in Frame frame, float far)
    {
        Vector2 low = new(float.MaxValue),
            high = new(float.MinValue);
        foreach (var s in stroke.Segments)
        {
            Vector2 a = frame.At(s.X0, s.Y0),
                b = frame.At(s.X1, s.Y1);
            low = Vector2.Min(low, Vector2.Min(a, b));
            high = Vector2.Max(high, Vector2.Max(a, b));
        }
        return stroke.Segments.Count == 0 ? default : Between(low, high, frame, far);
    }

    static Area Between(Vector2 low, Vector2 high, in Frame frame, float far)
    {
        int left = Math.Clamp((int)(low.X - far) - 1, 0, frame.Width),
            top = Math.Clamp((int)(low.Y - far) - 1, 0, frame.Height);
        return new(
            left,
            top,
            Math.Clamp((int)(high.X + far) + 2, left, frame.Width),
            Math.Clamp((int)(high.Y + far) + 2, top, frame.Height)
        );
    }

    /// <summary>Lowers the squared distances around one segment.</summary>
    static void Approach(Segment s, in Frame frame, float far, Span<float> squares)
    {
        var middle = new Vector2(0.5f); // of a texel
        Vector2 start = frame.At(s.X0, s.Y0) - middle,
            end = frame.At(s.X1, s.Y1) - middle,
            way = end - start;
        var area = Between(Vector2.Min(start, end), Vector2.Max(start, end), frame, far);
        float square = way.LengthSquared(),
            inverse = square > 1e-12f ? 1 / square : 0;
        // Only a short stretch of each row is near a line that slants.
        bool slants = MathF.Abs(way.Y) > 1e-3f;
        float across = slants ? far * MathF.Sqrt(square) / MathF.Abs(way.Y) : 0;
        for (int row = area.Top; row < area.Bottom; row++)
        {
            float y = row - start.Y;
            int from = area.Left,
                to = area.Right;
            if (slants)
            {
                float crossing = start.X + y * way.X / way.Y;
                from = Math.Max(from, (int)Math.Clamp(crossing - across - 1, 0, frame.Width));
                to = Math.Min(to, (int)Math.Clamp(crossing + across + 2, 0, frame.Width));
            }
            if (from < to)
                Approach(squares[(row * frame.Width + from)..(row * frame.Width + to)], from - start.X, y, way, inverse);
        }
    }

    /// <param name="row">Squared distances of neighbours.</param>
    /// <param name="x">From the segment's start to the first of them.</param>
    /// <param name="y">The same, downwards.</param>
    /// <param name="way">From the segment's start to its end.</param>
    /// <param name="inverse">1 / its squared length.</param>
    static void Approach(Span<float> row, float x, float y, Vector2 way, float inverse)
    {
        int i = 0;
        for (; i <= row.Length - Vector<float>.Count; i += Vector<float>.Count)
        {
            var px = steps + new Vector<float>(x + i);
            var along = Vector.Clamp(
                (px * way.X + new Vector<float>(y * way.Y)) * inverse,
                Vector<float>.Zero,
                Vector<float>.One
            );
            Vector<float> qx = px - along * way.X,
                qy = new Vector<float>(y) - along * way.Y;
            var part = row.Slice(i, Vector<float>.Count);
            Vector.Min(qx * qx + qy * qy, new Vector<float>(part)).CopyTo(part);
        }
        for (; i < row.Length; i++)
        {
            float px = x + i,
                along = Math.Clamp((px * way.X + y * way.Y) * inverse, 0f, 1f),
                qx = px - along * way.X,
                qy = y - along * way.Y;
            row[i] = MathF.Min(row[i], qx * qx + qy * qy);
        }
    }

    /// <summary>Inside is where the outline has been crossed more often one way than the other.</summary>
    static void Fill(Stroke stroke, in Frame frame, ReadOnlySpan<float> squares, Span<float> line)
    {
        var found = crossings ??= [];
        found.Clear();
        const float middle = 0.5f;
        foreach (var s in stroke.Segments)
        {
            Vector2 a = frame.At(s.X0, s.Y0),
                b = frame.At(s.X1, s.Y1);
            if (a.Y <= middle == b.Y <= middle)
                continue;
            found.Add((a.X + (middle - a.Y) / (b.Y - a.Y) * (b.X - a.X), b.Y > a.Y ? 1 : -1));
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
