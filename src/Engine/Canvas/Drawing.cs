using System.Globalization;

namespace Duskline.Engine;

/// <summary>A straight piece of an outline.</summary>
readonly record struct Segment(float X0, float Y0, float X1, float Y1);

/// <summary>One filled or stroked shape; a cut takes away from those before it.</summary>
sealed class Stroke
{
    public readonly List<Segment> Segments = [];
    public float Width;
    public bool Cuts;
}

/// <summary>
/// Shapes on a small grid, y down: icons, item pictures, letters. As text, strokes are separated by ';': "F"
/// fills, "S1.5" draws a line of that width, '-' in front cuts out. Then M L H V Q C Z (small letters:
/// relative), "O x y r" circle, "R x y w h cut" box, "E x y r from to" arc in degrees, clockwise from the
/// top.
/// </summary>
public sealed class Drawing
{
    internal readonly List<Stroke> Strokes = [];
    public float Width { get; init; } = 24;
    public float Height { get; init; } = 24;

    Vector4? span;

    /// <summary>
    /// From its left to its right end and over the grid's whole height, which colours run down: a wide grid is mostly
    /// empty round a small thing.
    /// </summary>
    internal Vector4 Span => span ??= Reach();

    Vector4 Reach()
    {
        float left = Width,
            right = 0;
        foreach (var stroke in Strokes)
            foreach (var s in stroke.Segments)
            {
                left = Math.Min(left, Math.Min(s.X0, s.X1) - stroke.Width / 2);
                right = Math.Max(right, Math.Max(s.X0, s.X1) + stroke.Width / 2);
            }
        return new(Math.Clamp(left, 0, Width), 0, Math.Clamp(right, 0, Width), Height);
    }

    /// <exception cref="FormatException">Says what can't be read.</exception>
    public static Drawing Parse(string text, float width = 24, float height = 24)
    {
        var drawing = new Drawing { Width = width, Height = height };
        foreach (
            var part in text.Split(
                ';',
                StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries
            )
        )
            drawing.Strokes.Add(new Reader(part).Read());
        return drawing;
    }

    internal static void Curve(List<Segment> to, Vector2 a, Vector2 b, Vector2 c, Vector2 d, int steps)
    {
        var last = a;
        for (int i = 1; i <= steps; i++)
        {
            float t = i / (float)steps,
                u = 1 - t;
            var next = u * u * u * a + 3 * u * u * t * b + 3 * u * t * t * c + t * t * t * d;
            to.Add(new(last.X, last.Y, next.X, next.Y));
            last = next;
        }
    }

    internal static void Curve(List<Segment> to, Vector2 a, Vector2 b, Vector2 c, int steps) =>
        Curve(to, a, a + (b - a) * 2 / 3, c + (b - c) * 2 / 3, c, steps);

    /// <summary>Reads one stroke from left to right.</summary>
    sealed class Reader(string text)
    {
        readonly Stroke stroke = new();
        int next;
        Vector2 pen,
            start;

        public Stroke Read()
        {
            if (stroke.Cuts = Peek() == '-')
                next++;
            char kind = Peek();
            next++;
            if (kind == 'S')
                stroke.Width = Number();
            else if (kind != 'F')
                throw new FormatException($"'{text}' must begin with F (fill) or S (line)");
            char command = 'M';
            while (Peek() != '\0')
            {
                if (char.IsLetter(Peek()))
                    command = text[next++];
                Draw(command);
                command =
                    command == 'M' ? 'L'
                    : command == 'm' ? 'l'
                    : command;
            }
            return stroke;
        }

        void Draw(char command)
        {
            var from = char.IsLower(command) ? pen : default;
            switch (char.ToUpperInvariant(command))
            {
                case 'M':
                    pen = start = from + Point();
                    break;
                case 'L':
                    To(from + Point());
                    break;
                case 'H':
                    To(new(from.X + Number(), pen.Y));
                    break;
                case 'V':
                    To(new(pen.X, from.Y + Number()));
                    break;
                case 'Q':
                    {
                        Vector2 b = from + Point(),
                            c = from + Point();
                        Curve(stroke.Segments, pen, b, c, 10);
                        pen = c;
                        break;
                    }
                case 'C':
                    {
                        Vector2 b = from + Point(),
                            c = from + Point(),
                            d = from + Point();
                        Curve(stroke.Segments, pen, b, c, d, 12);
                        pen = d;
                        break;
                    }
                case 'Z':
                    To(start);
                    break;
                case 'O':
                    Arc(Point(), Number(), 0, 360);
                    break;
                case 'E':
                    Arc(Point(), Number(), Number(), Number());
                    break;
                case 'R':
                    Box(Point(), Point(), char.IsAsciiDigit(Peek()) ? Number() : 0);
                    break;
                default:
                    throw new FormatException($"'{command}' in '{text}' is no known command");
            }
        }

        void To(Vector2 point)
        {
            if (point != pen)
                stroke.Segments.Add(new(pen.X, pen.Y, point.X, point.Y));
            pen = point;
        }

        void Arc(Vector2 centre, float radius, float from, float to)
        {
            int steps = Math.Max(4, (int)(MathF.Abs(to - from) / 9));
            for (int i = 0; i <= steps; i++)
            {
                var (sin, cos) = MathF.SinCos((from + (to - from) * i / steps) * MathF.PI / 180);
                var point = centre + new Vector2(sin, -cos) * radius;
                if (i == 0)
                    pen = point;
                To(point);
            }
        }

        void Box(Vector2 at, Vector2 size, float cut)
        {
            Vector2 end = at + size;
            pen = new(at.X + cut, at.Y);
            To(new(end.X - cut, at.Y));
            To(new(end.X, at.Y + cut));
            To(new(end.X, end.Y - cut));
            To(new(end.X - cut, end.Y));
            To(new(at.X + cut, end.Y));
            To(new(at.X, end.Y - cut));
            To(new(at.X, at.Y + cut));
            To(new(at.X + cut, at.Y));
        }

        char Peek()
        {
            while (next < text.Length && (char.IsWhiteSpace(text[next]) || text[next] == ','))
                next++;
            return next < text.Length ? text[next] : '\0';
        }

        Vector2 Point() => new(Number(), Number());

        float Number()
        {
            Peek();
            int from = next;
            if (next < text.Length && text[next] == '-')
                next++;
            while (next < text.Length && (char.IsAsciiDigit(text[next]) || text[next] == '.'))
                next++;
            return float.TryParse(
                text.AsSpan(from, next - from),
                CultureInfo.InvariantCulture,
                out float number
            )
                ? number
                : throw new FormatException($"a number is missing at character {from + 1} of '{text}'");
        }
    }
}
