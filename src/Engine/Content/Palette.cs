namespace Duskline.Engine;

/// <summary>
/// The colours of the game by name; every colour in content may be one of them, also as "Ink 60%".
/// </summary>
public sealed class Palette : Asset
{
    public Dictionary<string, Color> Colours = [];

    /// <summary>None if the text doesn't name a colour of the palette.</summary>
    public Color? Find(string text)
    {
        int blank = text.IndexOf(' ');
        if (!Colours.TryGetValue(blank < 0 ? text : text[..blank], out var color))
            return null;
        if (blank < 0)
            return color;
        var share = text.AsSpan(blank + 1);
        return share.EndsWith("%") && int.TryParse(share[..^1], out int percent) && percent is >= 0 and <= 100
            ? color.WithAlpha(percent / 100f)
            : null;
    }
}
