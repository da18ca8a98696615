namespace Duskline.Engine;

/// <summary>Fades a part of the canvas and decides whether it answers to taps.</summary>
public sealed class CanvasGroup : CanvasPart
{
    public float Alpha = 1;

    /// <summary>Off: taps are swallowed, nothing clicks.</summary>
    public bool Interactable = true;

    /// <summary>Off: taps fall through to what lies below.</summary>
    public bool Blocks = true;
}
