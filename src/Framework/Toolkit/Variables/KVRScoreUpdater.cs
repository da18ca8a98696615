namespace Duskline.Framework;

/// <summary>Writes a shared number into labels when content asks.</summary>
public class KVRScoreUpdater : Component
{
    public KVRIntVariables? Score;
    public TextBase? Text1;
    public TextBase? Text2;
    public TextBase? Text3;

    public void UpdateText()
    {
        if (Score is null)
            return;
        var shown = NumberText.Of(Score.Value);
        Show(Text1, shown);
        Show(Text2, shown);
        Show(Text3, shown);
    }

    static void Show(TextBase? label, string text)
    {
        label.OrNull()?.Text = text;
    }
}
