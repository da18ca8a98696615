namespace Duskline.Engine;

/// <summary>
/// A face is a font made narrower and a little bolder. Titles in a squeezed bold are the look of this game,
/// and they cover all its languages.
/// </summary>
sealed class FontFace(string name, FontFile font, float width = 1, float embolden = 0)
{
    static readonly Lazy<List<FontFile>> fonts = new(() =>
        FontFile.ReadPack(Path.Combine(AppContext.BaseDirectory, "fonts/inter.pack"))
    );
    static readonly Dictionary<string, FontFace> faces = Make();
    static readonly List<FontFile> ofSystem = [];
    static readonly HashSet<int> nowhere = [];
    static int nextId;

    public readonly string Name = name;
    public readonly int Id = nextId++;
    public readonly FontFile Font = font;
    readonly Dictionary<FontFile, FontFace> relatives = [];

    public float Capital => Font.Capital;

    static Dictionary<string, FontFace> Make()
    {
        var list = new FontFace[]
        {
            new("display", Of(700), 0.74f, 0.016f),
            new("label", Of(700), 0.80f, 0.004f),
            new("body", Of(500)),
            new("bold", Of(700)),
        };
        return list.ToDictionary(f => f.Name, StringComparer.OrdinalIgnoreCase);
    }

    static FontFile Of(int weight) =>
        fonts.Value.Find(f => f.Weight == weight)
        ?? throw new IOException($"the game's font of weight {weight} is missing");

    /// <summary>The face of this name; the label face for an unknown one.</summary>
    public static FontFace Find(string name) => faces.TryGetValue(name, out var face) ? face : faces["label"];

    /// <summary>What b makes of it: sentences turn bold, the other faces are bold already.</summary>
    public FontFace Bold => Name == "body" ? faces["bold"] : this;

    /// <summary>The widest digit, so that all can stand in columns.</summary>
    public float DigitWidth => Width(Font.Digit);

    /// <summary>From font units to parts of the size.</summary>
    public float Width(int units) => units / Font.UnitsPerEm * width + 2 * embolden;

    public float Shift(int units) => units / Font.UnitsPerEm;

    /// <summary>
    /// This face with another font that has the character; itself when no font of this machine does.
    /// </summary>
    public FontFace For(int character)
    {
        if (Font.Has(character) || nowhere.Contains(character))
            return this;
        var found = ofSystem.Find(f => f.Has(character));
        if (found is null && SystemFonts.Find(character) is { } more)
            ofSystem.Add(found = more);
        if (found is null)
        {
            nowhere.Add(character);
            return this;
        }
        if (!relatives.TryGetValue(found, out var face))
            relatives[found] = face = new FontFace(Name, found, width, embolden);
        return face;
    }

    // ---- baked letters

    /// <summary>Small letters are baked at their very size, large ones share a few.</summary>
    public static int Bucket(float pixels) =>
        pixels <= 8 ? 8
        : pixels <= 40 ? (int)MathF.Round(pixels)
        : pixels <= 60 ? 60
        : pixels <= 96 ? 96
        : 144;

    /// <summary>The letter's place in the atlas at this size in pixels; -1 for blanks.</summary>
    public int Cell(GlyphAtlas atlas, int glyph, int pixels)
    {
        long key = (long)Id << 40 | (long)glyph << 16 | (uint)pixels;
        if (atlas.Letters.TryGetValue(key, out int cell))
            return cell;
        var outline = Font.Outline(glyph, width);
        var box = new Vector4(float.MaxValue, float.MaxValue, float.MinValue, float.MinValue);
        foreach (var s in outline.Strokes[0].Segments)
            box = new(
                Math.Min(box.X, s.X0),
                Math.Min(box.Y, s.Y0),
                Math.Max(box.Z, s.X0),
                Math.Max(box.W, s.Y0)
            );
        if (outline.Strokes[0].Segments.Count == 0)
            return atlas.Letters[key] = -1;
        cell = atlas.Bake(outline, pixels, box, Math.Clamp(pixels / 8f, 4, 12), embolden * pixels);
        if (cell >= 0)
            atlas.Letters[key] = cell;
        return cell;
    }
}
