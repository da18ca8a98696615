namespace Duskline.Framework;

/// <summary>Lets buttons and events of a scene ask for adverts. Nothing happens where there are none.</summary>
public sealed class KVR_AdsAccess : Component
{
    [LiveOrNull]
    static KVR_Ads? Ads => KVR_Ads.Instance.OrNull();

    public void ShowInterstitialAd(string? adTag) => Ads?.ShowInterstitialAd(adTag);

    public void ShowInterstitialAd() => ShowInterstitialAd(null);

    public void ShowRewardedAd(string? adTag, Action? onSuccess, Action? onFail) =>
        Ads?.ShowRewardedAd(adTag, onSuccess, onFail);

    public void ShowRewardedAd(string? adTag, Action? onSuccess) => ShowRewardedAd(adTag, onSuccess, null);

    public void ShowRewardedAd(string? adTag) => ShowRewardedAd(adTag, null, null);

    public void ShowBanner(string? adTag) => Ads?.ShowBanner(adTag);

    public void ShowBanner() => ShowBanner(null);

    public void HideBanner(string? adTag) => Ads?.HideBanner(adTag);

    public void HideBanner() => HideBanner(null);
}
