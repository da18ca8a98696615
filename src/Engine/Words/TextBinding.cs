namespace Duskline.Engine;

/// <summary>Keeps the label on its object in the player's language.</summary>
public sealed class TextBinding : Component
{
    [Authored, Main, Term]
    string term = "";

    [Authored, Term]
    string second = "";

    string shownIn = "";
    int seen;

    /// <summary>What the label says. Setting it writes the label at once.</summary>
    public string Term
    {
        get => term;
        set
        {
            term = value;
            Refresh();
        }
    }

    /// <summary>
    /// The term that names a face for each language; without a text in it the label keeps its own.
    /// </summary>
    public string Second
    {
        get => second;
        set
        {
            second = value;
            Refresh();
        }
    }

    protected internal override void OnEnable()
    {
        World.System<WordsSystem>().Add(this);
        // What code wrote meanwhile stays, unless the language has changed.
        if (shownIn != Words.Language)
            Refresh();
    }

    protected internal override void OnDisable() => World.System<WordsSystem>().Remove(this);

    /// <summary>An unknown term leaves the label as it is.</summary>
    internal void Refresh()
    {
        shownIn = Words.Language;
        if (Get<TextBase>() is not { } label)
            return;
        if (second != "" && Words.Find(second) is { } face && face != second)
            label.Face = face;
        if (term != "" && Words.Find(term) is { } text)
            label.Text = Get<TextParameters>()?.Apply(text) ?? text;
    }

    /// <summary>
    /// Values for what still stands in brackets; free while the label's text stays the same.
    /// </summary>
    internal void FillIn()
    {
        if (Get<TextBase>() is not { } label || label.version == seen)
            return;
        if (label.Text.Contains("{[", StringComparison.Ordinal) && Get<TextParameters>() is { } values)
            label.Text = values.Apply(label.Text);
        seen = label.version;
    }
}
