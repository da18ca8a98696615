namespace Duskline.Framework;

/// <summary>
/// The name under which the ad network knows one format. A format without one is never shown.
/// </summary>
public class AdOptions
{
    public string androidAdUnitId = "";
    public string iosAdUnitId = "";

    public string GetAdUnitId() => androidAdUnitId;

    public bool IsIdValid() => !string.IsNullOrEmpty(androidAdUnitId);
}

/// <summary>The same for adverts that stand beside the game, with their place on the screen.</summary>
public sealed class BannerAdOptions : AdOptions
{
    public enum BannerPosition
    {
        TopLeft = 0,
        TopCenter = 1,
        TopRight = 2,
        Centered = 3,
        CenterLeft = 4,
        CenterRight = 5,
        BottomLeft = 6,
        BottomCenter = 7,
        BottomRight = 8,
    }

    public BannerPosition position = BannerPosition.BottomCenter;

    /// <summary>For authoring tools.</summary>
    public bool enableEditorVisualization = true;
    public bool customBackgroundColor;
    public Color backgroundColor = new(0, 0, 0);

    /// <summary>Numbers that name no place count as the given one.</summary>
    public BannerPosition PositionOr(BannerPosition usual) => Enum.IsDefined(position) ? position : usual;
}
