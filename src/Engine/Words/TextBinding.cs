namespace Duskline.Engine;

/// <summary>Keeps a label in the player's language.</summary>
public sealed class TextBinding : Component
{
    [Authored, Main]
    string term = "";

    [Authored]
    string second = "Fonts";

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

    /// <summary>The term that names the face for each language.</summary>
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
        World.Current.System<WordsSystem>().Add(this);
        Refresh();
    }

    protected internal override void OnDisable() => World.Current.System<WordsSystem>().Remove(this);

    internal void Refresh() { }
}
