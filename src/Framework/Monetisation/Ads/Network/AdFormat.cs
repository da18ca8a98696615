namespace Duskline.Framework;

/// <summary>The ways in which an advert can be shown.</summary>
public enum AdFormat
{
    /// <summary>A strip at the edge.</summary>
    Banner,

    /// <summary>A rectangle in a place kept free for it.</summary>
    Mrec,

    /// <summary>Over everything, at a natural break.</summary>
    Interstitial,

    /// <summary>Over everything, for a reward.</summary>
    Rewarded,
}
