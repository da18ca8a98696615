namespace Duskline.Framework;

/// <summary>An adapter whose interstitials can stand in for a rewarded video.</summary>
public interface IExtendedAdsProvider
{
    /// <param name="adTag">The place that asks.</param>
    /// <param name="onSuccess">It was shown and has closed.</param>
    /// <param name="onFail">None is ready, or it could not be shown.</param>
    void ShowInterstitialAd(string? adTag, Action<string?>? onSuccess, Action<string?>? onFail);
}
