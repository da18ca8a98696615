namespace Duskline.Engine;

/// <summary>What a picture may cost. The game picks one at its first start.</summary>
public enum Quality
{
    /// <summary>For machines without a graphics card: smaller inner picture, no glow, no rays.</summary>
    Low,

    /// <summary>Full size, edges smoothed by a filter.</summary>
    Medium,

    /// <summary>Full size, four samples a pixel.</summary>
    High,
}
