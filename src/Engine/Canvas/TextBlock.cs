/*
 * Lays a tagged string out as glyphs and finds links and caret places in the result. Set clears
 * everything, then ReadTags cuts the text into runs of one face, size and colour; Shape hands each
 * run to the font, Place appends its glyphs at the pen, and Wrap moves the last word down once the
 * pen passes room. Until Align runs, the lines lie on top of each other near y 0, so the queries
 * need Set and then one Align, while Width and Height need only Set.
 */
using System.Globalization;
using System.Runtime.InteropServices;

namespace Duskline.Engine;

/// <summary>A letter at its place; without a face it is an icon.</summary>
struct PlacedGlyph
{
    public float X,
        Y,
        Size;
    public int Glyph;
    public FontFace? Face;
    public Sprite? Icon;

    /// <summary>0 = the text's own colour.</summary>
    public uint Color;

    /// <summary>Which character of the text it stands for, and how far the pen moved.</summary>
    public int Character;
    public float Width;
}

/// <summary>
/// A text with its tags read, letters shaped and lines broken: glyphs in units, y down from the top left.
/// </summary>
sealed class TextBlock
{
    /// <summary>
    /// Blanks and new lines get no glyph, only a gap in Character. The ranges in lines and links
    /// are indices into this list with an exclusive end, so inserting or removing a glyph would
    /// shift them.
    /// </summary>
    public readonly List<PlacedGlyph> Glyphs = [];
    readonly List<(int from, int to, float width)> lines = [];
    readonly List<(int from, int to, string id)> links = [];
    public float Width { get; private set; }
    public float Height { get; private set; }
    public int Lines => lines.Count;

    // While it is being set:
    string text = "";
    float pen,
        size,
        room;
    uint color;
    bool tab,
        asWritten;
    /// <summary>
    /// Both are indices into Glyphs. breakAt is the glyph that would open the next line, or -1 when
    /// the line has no place to break; breakWidth is the pen at that place, before the blank.
    /// </summary>
    int lineStart,
        breakAt;
    float breakWidth;

    public void Set(TextBase source, string words, float size, float room)
    {
        Glyphs.Clear();
        lines.Clear();
        links.Clear();
        text = words;
        (tab, asWritten) = (source.Tab, source.Plain);
        this.size = size;
        // Without wrapping the room is endless, so the pen never passes it and only '\n' starts a
        // line.
        this.room = source.Wrap && room > 0 ? room : float.MaxValue;
        (Width, pen, color, lineStart, breakAt, breakWidth) = (0, 0, 0, 0, -1, 0);
        ReadTags(source.Font, size);
        // The last line has no '\n' to end it, so it is closed here; an empty text therefore
        // counts as one line.
        EndLine(Glyphs.Count, pen);
        Height = lines.Count * source.Line * size;
        text = "";
    }

    /// <summary>
    /// Walks the text once, with from marking the start of the run not yet shaped. Sizes are a
    /// percentage of normal, not of the size around them: at 24, size=150 gives 36, even inside
    /// another size tag.
    /// </summary>
    void ReadTags(FontFace face, float normal)
    {
        Span<uint> colors = stackalloc uint[8];
        int depth = 0,
            from = 0,
            linkFrom = -1;
        var plain = face;
        string link = "";
        for (int i = 0; i < text.Length; i++)
        {
            if (text[i] == '\n')
            {
                Shape(from, i, face);
                EndLine(Glyphs.Count, pen);
                (pen, lineStart, breakAt, from) = (0, Glyphs.Count, -1, i + 1);
                continue;
            }
            if (text[i] != '<' || asWritten)
                continue;
            int end = text.IndexOf('>', i);
            // With no '>' left there can be no more tags, so the rest is shaped as text after the
            // loop. New lines further on are then part of that run.
            if (end < 0)
                break;
            var tag = text.AsSpan(i + 1, end - i - 1);
            // An unknown tag leaves from alone and the search goes on just behind its '<'. In "a <
            // b <b>c" the first '<' finds the tag " b <b", which prints, and the second still
            // turns on bold.
            if (!IsKnown(tag, out uint tint, out float share, out var icon))
                continue; // prints as text
            // Letters before the tag must be shaped first, while the old face, size and colour
            // still hold.
            Shape(from, i, face);
            if (icon is not null)
                Add(icon);
            else if (tint != 0)
            {
                // Saves the colour outside, so that /color can bring it back: in
                // "<color=red>a<color=blue>b</color>c" the c is red again. With nothing saved it
                // returns to 0, the text's own colour.
                if (depth < colors.Length)
                    colors[depth++] = color;
                color = tint;
            }
            else if (tag is "/color")
                color = depth > 0 ? colors[--depth] : 0;
            else if (tag is "b" or "/b")
                face = tag is "b" ? plain.Bold : plain;
            else if (share > 0)
                size = normal * share / 100;
            else if (tag is "/size")
                size = normal;
            else if (tag.StartsWith("link="))
                (linkFrom, link) = (Glyphs.Count, tag[5..].Trim('"').ToString());
            else if (tag is "/link" && linkFrom >= 0)
            {
                // Recorded only on closing, so a link left open gives no range. Opening another
                // before that replaces the first.
                links.Add((linkFrom, Glyphs.Count, link));
                linkFrom = -1;
            }
            i = end;
            from = end + 1;
        }
        Shape(from, text.Length, face);
        size = normal;
    }

    static bool IsKnown(ReadOnlySpan<char> tag, out uint tint, out float share, out Sprite? icon)
    {
        (tint, share, icon) = (0, 0, null);
        // A tag with a bad colour, number or missing icon is not known and so prints as text,
        // which makes the mistake visible.
        return tag is "b" or "/b" or "/color" or "/size" or "/link"
            || tag.StartsWith("color=") && Tint(tag[6..], out tint)
            || tag.StartsWith("size=")
                && float.TryParse(tag[5..].TrimEnd('%'), CultureInfo.InvariantCulture, out share)
            || tag.StartsWith("link=")
            || tag.StartsWith("icon=") && (icon = Assets.Load<Sprite>($"ui/icons/{tag[5..]}")) is not null;
    }

    static bool Tint(ReadOnlySpan<char> name, out uint tint)
    {
        // Takes '#' with 6 or 8 hex digits, or a name. A result of 0 counts as failure, because 0
        // already means the text's own colour.
        name = name.Trim('"');
        if (name.Length is 7 or 9 && name[0] == '#')
            return uint.TryParse(
                    name[1..],
                    NumberStyles.AllowHexSpecifier,
                    CultureInfo.InvariantCulture,
                    out tint
                )
                && (tint = Colors.FromHex(tint, name.Length == 9)) != 0;
        tint = name switch
        {
            "red" => 0xff404aff,
            "green" => 0xff5fd2a5,
            "blue" => 0xffd9c752,
            "yellow" => 0xff4dc2ff,
            "orange" => 0xff2b6aff,
            "white" => 0xffffffff,
            "grey" or "gray" => 0xffbda9a3,
            "black" => 0xff1d1311,
            _ => 0,
        };
        return tint != 0;
    }

    /// <summary>Sets the letters from..to, with other fonts where this one lacks a character.</summary>
    void Shape(int from, int to, FontFace face)
    {
        if (to <= from)
            return;
        var words = text.AsSpan(from, to - from);
        if (tab && IsNumber(words))
        {
            // Counting numbers change every frame, and digits of equal width need no shaping.
            foreach (char digit in words)
                Place(face, from++, face.Font.Digits[digit - '0'], default);
            return;
        }
        // After shaping, Codepoint holds the glyph's index in the font, and 0 means the font lacks
        // it. The whole run is checked before anything is placed, so ShapeMixed can start over
        // without doubling letters.
        face.Font.Shape(words, out var glyphs, out var steps);
        foreach (var glyph in glyphs)
            if (glyph.Codepoint == 0)
            {
                ShapeMixed(from, to, face);
                return;
            }
        // Cluster counts from the start of the run; adding from turns it into an index into the
        // whole text.
        for (int i = 0; i < glyphs.Length; i++)
            Place(face, from + (int)glyphs[i].Cluster, (int)glyphs[i].Codepoint, steps[i]);
    }

    static bool IsNumber(ReadOnlySpan<char> words)
    {
        foreach (char letter in words)
            if (!char.IsAsciiDigit(letter))
                return false;
        return true;
    }

    void ShapeMixed(int from, int to, FontFace face)
    {
        while (from < to)
        {
            var used = FaceAt(from, face);
            int end = from;
            // Steps over a surrogate pair as one, so that a run never ends between its halves.
            while (end < to && FaceAt(end, face) == used)
                end += char.IsHighSurrogate(text[end]) && end + 1 < to ? 2 : 1;
            used.Font.Shape(text.AsSpan(from, end - from), out var glyphs, out var steps);
            for (int i = 0; i < glyphs.Length; i++)
                Place(used, from + (int)glyphs[i].Cluster, (int)glyphs[i].Codepoint, steps[i]);
            from = end;
        }
    }

    FontFace FaceAt(int i, FontFace face) =>
        face.For(char.IsSurrogatePair(text, i) ? char.ConvertToUtf32(text, i) : text[i]);

    void Place(FontFace face, int at, int glyph, in HarfBuzzSharp.GlyphPosition step)
    {
        char character = text[at];
        float width,
            shift = 0;
        if (tab && char.IsAsciiDigit(character))
        {
            width = face.DigitWidth;
            // Centres a narrow digit in the common width: with DigitWidth 0.6 and a digit 0.4
            // wide, it moves right by 0.1 of the size.
            shift = (width - face.Width(face.Font.DigitWidths[character - '0'])) / 2;
        }
        else
            width = face.Width(step.XAdvance);
        // Must come before the glyph is added, so that Glyphs.Count is the index of the next
        // letter and pen leaves the blank out of the line's width.
        if (character is ' ' or '\u200B')
            (breakAt, breakWidth) = (Glyphs.Count, pen);
        else if (character >= 0x2E80 && Glyphs.Count > lineStart) // no blanks between words there
            (breakAt, breakWidth) = (Glyphs.Count, pen);
        if (character != ' ' && character != '\u200B')
            Glyphs.Add(
                new()
                {
                    X = pen + (shift + face.Shift(step.XOffset)) * size,
                    Y = -face.Shift(step.YOffset) * size,
                    Size = size,
                    Glyph = glyph,
                    Face = face,
                    Color = color,
                    Character = at,
                    Width = width * size,
                }
            );
        // The zero-width space takes no room and only allows a break. A plain space moves the pen
        // but may hang over the edge, so it doesn't cause a wrap itself.
        if (character != '\u200B')
            pen += width * size;
        if (character != ' ' && pen > room)
            Wrap();
    }

    void Add(Sprite icon)
    {
        var grid = icon.Size;
        Glyphs.Add(
            new()
            {
                X = pen,
                Size = size * 0.95f,
                Icon = icon,
                Color = color,
            }
        );
        // The icon's width follows its proportions, plus a small gap: a square one at size 20
        // moves the pen by 19 + 2.4 = 21.4.
        pen += size * 0.95f * grid.X / grid.Y + size * 0.12f;
        if (pen > room)
            Wrap();
    }

    /// <summary>What follows the last blank moves to a new line.</summary>
    void Wrap()
    {
        // With no break place in this line, or nothing after it, the line stays too wide.
        if (breakAt <= lineStart || breakAt >= Glyphs.Count)
            return;
        EndLine(breakAt, breakWidth);
        // The first moved glyph lands at 0 and the pen goes back as far. With a blank at 60, the
        // next word at 66 and the pen at 104, the old line is 60 wide and the pen ends at 38.
        float shift = Glyphs[breakAt].X;
        var moved = CollectionsMarshal.AsSpan(Glyphs)[breakAt..];
        foreach (ref var glyph in moved)
            glyph.X -= shift;
        pen -= shift;
        (lineStart, breakAt) = (breakAt, -1);
    }

    void EndLine(int to, float width)
    {
        lines.Add((lineStart, to, width));
        Width = Math.Max(Width, width);
    }

    /// <summary>
    /// Moves the lines to their place. The middle goes by capital height, so that labels sit right in
    /// buttons.
    /// </summary>
    public void Align(FontFace face, float size, float line, float width, float height, Anchor align)
    {
        float capital = face.Capital * size,
            step = line * size,
            block = (lines.Count - 1) * step + capital;
        var point = align.Point();
        // Baseline of the first line. With capital 14, step 28 and height 50, one line gets 21 at
        // the top, 43 at the bottom and 32 in the middle. The loop adds to the glyphs' places, so
        // a second call without Set would move them twice.
        float y =
            point.Y == 1 ? capital + (step - capital) / 2
            : point.Y == 0 ? height - block + capital - (step - capital) / 2
            : (height - block) / 2 + capital;
        var glyphs = CollectionsMarshal.AsSpan(Glyphs);
        foreach (var (from, to, lineWidth) in lines)
        {
            float x = (width - lineWidth) * point.X;
            for (int i = from; i < to; i++)
            {
                glyphs[i].X += x;
                glyphs[i].Y += y;
            }
            y += step;
        }
    }

    /// <summary>The link at a place, counted from the top left with y down.</summary>
    public string? LinkAt(Vector2 at)
    {
        foreach (var (from, to, id) in links)
            for (int i = from; i < to; i++)
            {
                var g = Glyphs[i];
                // Reaches to the next glyph of the link on the same line, so blanks between its
                // words answer too; the last one on a line gets a guessed width.
                float end = i + 1 < to && Glyphs[i + 1].Y == g.Y ? Glyphs[i + 1].X : g.X + g.Size * 0.7f;
                if (
                    at.X >= g.X - 4
                    && at.X <= end + 4
                    && at.Y >= g.Y - g.Size
                    && at.Y <= g.Y + g.Size * 0.35f
                )
                    return id;
            }
        return null;
    }

    /// <summary>
    /// Where a caret before this character stands, on the line of letters; y down from the top left.
    /// </summary>
    public Vector2 PlaceOf(int character, float size, Vector2 start)
    {
        var place = start;
        int after = 0;
        foreach (var glyph in Glyphs)
        {
            // The first glyph at or after the character ends the search; place and after then
            // describe the last glyph before it.
            if (glyph.Character >= character)
            {
                if (after == glyph.Character) // no blank or new line in between
                    return after == 0 ? new(glyph.X, glyph.Y) : place;
                break;
            }
            place = new(glyph.X + glyph.Width, glyph.Y);
            after = glyph.Character + 1;
        }
        const float blank = 0.28f;
        // Characters without a glyph count 0.28 of the size each. In "ab  cd" at size 20, the
        // caret before character 3 stands 5.6 right of the b, as after is 2.
        return place + new Vector2((character - after) * blank * size, 0);
    }

    /// <summary>The character before which a caret belongs that is set at this place.</summary>
    public int CharacterAt(Vector2 at, int length, float lineHeight)
    {
        int best = length;
        float nearest = float.MaxValue;
        foreach (var glyph in Glyphs)
            for (int side = 0; side < 2; side++)
            {
                var edge = new Vector2(glyph.X + side * glyph.Width, glyph.Y);
                // Height weighs eight times as much as width, so the nearest line wins before the
                // nearest letter. The quarter line lifts the baseline towards the letters' middle.
                float distance = MathF.Abs(edge.X - at.X) + MathF.Abs(edge.Y - lineHeight / 4 - at.Y) * 8;
                // The right edge stands for the next character: a tap at 15 on a letter from 10 to
                // 18 puts the caret behind it. Without glyphs the answer stays length.
                if (distance < nearest)
                    (nearest, best) = (distance, glyph.Character + side);
            }
        return best;
    }
}
