namespace Duskline.Engine;

/// <summary>Where the rectangle hangs instead while the window is higher than wide.</summary>
public sealed class Upright : Component
{
    public Anchor Anchor = Anchor.Center;
    public Vector2 At,
        Size;
    public Vector4 Margin;

    /// <summary>These values have changed places with the rectangle's.</summary>
    [Authored]
    internal bool swapped;
}
