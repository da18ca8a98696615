namespace Duskline.Engine;

/// <summary>Values for the <c>{[names]}</c> in the label's text.</summary>
public sealed class TextParameters : Component
{
    [Authored, Main]
    Dictionary<string, string> values = [];

    /// <summary>Shown at once.</summary>
    public void Set(string name, string value)
    {
        values[name] = value;
        if (Get<TextBinding>() is { Term: not "" } binding)
            binding.Refresh();
        else if (Get<TextBase>() is { } label)
            label.Text = Apply(label.Text);
    }

    /// <summary>The text with all known names filled in.</summary>
    public string Apply(string text)
    {
        foreach (var (name, value) in values)
            text = Words.Fill(text, (name, value));
        return text;
    }
}
