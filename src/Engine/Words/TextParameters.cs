namespace Duskline.Engine;

/// <summary>Values for the <c>{[names]}</c> in the label's text.</summary>
public sealed class TextParameters : Component
{
    readonly Dictionary<string, string> values = [];

    /// <summary>Shown at once.</summary>
    public void Set(string name, string value)
    {
        values[name] = value;
        Get<TextBinding>()?.Refresh();
    }

    /// <summary>The text with all known names filled in.</summary>
    public string Apply(string text)
    {
        foreach (var (name, value) in values)
            text = text.Replace("{[" + name + "]}", value);
        return text;
    }
}
