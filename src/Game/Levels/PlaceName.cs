namespace Duskline.Game;

/// <summary>Says where the next fight is: the name of the place and a sentence about it.</summary>
public sealed class PlaceName : Component
{
    public Text? title;
    public Text? words;

    protected override void OnEnable()
    {
        if (Here.Road?.Upcoming is not { } segment)
            return;
        string place = PlaceOf(segment);
        Say(title, $"Place_{place}", place.Replace('_', ' ').ToUpperInvariant());
        Say(words, $"Place_{place}_Description", segment.Desc);
    }

    /// <summary>A place has many segments: yard_1, yard_2.</summary>
    public static string PlaceOf(EnvironmentManager.EnvironmentData segment) =>
        segment.ID.TrimEnd('0', '1', '2', '3', '4', '5', '6', '7', '8', '9').TrimEnd('_');

    static void Say(Text? label, string term, string otherwise)
    {
        if (!label.Alive())
            return;
        label.Text = otherwise;
        label.Object.GetOrAdd<TextBinding>().Term = term;
    }
}
