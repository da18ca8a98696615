namespace Duskline.Game;

/// <summary>Says where the next fight is: the name of the place that the road goes on in, and a sentence about it.</summary>
public sealed class PlaceName : Component
{
    public Text? title;
    public Text? words;

    protected override void OnEnable()
    {
        if (EnvironmentManager.Instance.OrNull()?.Upcoming is not { } segment)
            return;
        // A place has many segments: yard_1, yard_2.
        string place = segment.ID.TrimEnd("0123456789".ToCharArray()).TrimEnd('_');
        Say(title, $"Place_{place}", place.Replace('_', ' ').ToUpperInvariant());
        Say(words, $"Place_{place}_Description", segment.Desc);
    }

    static void Say(Text? label, string term, string otherwise)
    {
        if (!label.Alive())
            return;
        label.Text = otherwise;
        label.Object.GetOrAdd<TextBinding>().Term = term;
    }
}
