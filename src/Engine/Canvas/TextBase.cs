namespace Duskline.Engine;

/// <summary>What texts on a canvas and texts in the world share.</summary>
public abstract class TextBase : Graphic
{
    [Authored, Main]
    string text = "";

    [Authored]
    float size = 24,
        minSize;

    [Authored]
    string face = "label";

    [Authored]
    Anchor align = Anchor.Left;

    [Authored]
    bool wrap,
        tab,
        plain;

    [Authored]
    float line = 1.38f;

    /// <summary>Grows with every change that moves letters.</summary>
    internal int version = 1;

    /// <summary>
    /// With tags: color, b, size, icon, link. Use <see cref="Escape"/> for what players typed.
    /// </summary>
    public string Text
    {
        get => text;
        set => Set(ref text, value ?? "");
    }

    /// <summary>Shows the text as it stands, tags and all.</summary>
    public bool Plain
    {
        get => plain;
        set => Set(ref plain, value);
    }

    /// <summary>Height of the letters' square in canvas units.</summary>
    public float Size
    {
        get => size;
        set => Set(ref size, value);
    }

    /// <summary>Shrinks down to this when the text is too long for its rectangle. 0 = never.</summary>
    public float MinSize
    {
        get => minSize;
        set => Set(ref minSize, value);
    }

    /// <summary>"display" for titles and numbers, "label" for buttons, "body" for sentences.</summary>
    public string Face
    {
        get => face;
        set => Set(ref face, value);
    }

    public Anchor Align
    {
        get => align;
        set => Set(ref align, value);
    }

    public bool Wrap
    {
        get => wrap;
        set => Set(ref wrap, value);
    }

    /// <summary>Digits of equal width, so that counting numbers stand still.</summary>
    public bool Tab
    {
        get => tab;
        set => Set(ref tab, value);
    }

    /// <summary>From line to line, as a multiple of the size.</summary>
    public float Line
    {
        get => line;
        set => Set(ref line, value);
    }

    FontFace? font;

    internal FontFace Font => font ??= FontFace.Find(face);

    void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        font = null;
        version++;
        World.System<CanvasSystem>().Relayout();
    }

    /// <summary>Makes a text print as it stands, whatever tags it holds.</summary>
    public static string Escape(string typed) => typed.Replace("<", "<\u200B");
}
