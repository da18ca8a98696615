using Parameters = System.Collections.Generic.IReadOnlyDictionary<string, object?>;

namespace Duskline.Framework;

/// <summary>Events about adverts: what happened with which kind, and what it earned.</summary>
public sealed partial class KVR_Analytics
{
    public void SendAdEvent(
        AdAction adAction,
        AdType type,
        string sdkName,
        string placement,
        Parameters? customFields = null
    ) => SendToAllProviders(to => to.SendAdEvent(adAction, type, sdkName, placement, customFields));

    public void SendAdEvent(
        AdAction adAction,
        AdType type,
        string sdkName,
        string placement,
        AdError noAdReason,
        Parameters? customFields = null
    ) =>
        SendToAllProviders(to =>
            to.SendAdEvent(adAction, type, sdkName, placement, noAdReason, customFields)
        );

    public void SendAdImpressionEvent(
        double revenue,
        string networkName,
        string adUnitId,
        string adFormat,
        string sdkName,
        Parameters? extraParameters = null
    ) =>
        SendToAllProviders(to =>
            to.SendAdImpression(revenue, networkName, adUnitId, adFormat, sdkName, extraParameters)
        );

    public void SendAdShownEvent(AdType adType, string sdkName, string placement) =>
        SendAdEvent(AdAction.Show, adType, sdkName, placement);

    public void SendAdRewardReceivedEvent(AdType adType, string sdkName, string placement) =>
        SendAdEvent(AdAction.RewardReceived, adType, sdkName, placement);

    public void SendAdClickedEvent(AdType adType, string sdkName, string placement) =>
        SendAdEvent(AdAction.Clicked, adType, sdkName, placement);

    public void SendAdFailedShowEvent(AdType adType, string sdkName, string placement, AdError adError) =>
        SendAdEvent(AdAction.FailedShow, adType, sdkName, placement, adError);

    public void SendBannerShownEvent(string sdkName, string placement) =>
        SendAdShownEvent(AdType.Banner, sdkName, placement);

    public void SendBannerClickedEvent(string sdkName, string placement) =>
        SendAdClickedEvent(AdType.Banner, sdkName, placement);

    public void SendBannerFailedShowEvent(string sdkName, string placement, AdError adError) =>
        SendAdFailedShowEvent(AdType.Banner, sdkName, placement, adError);

    public void SendInterstitialShownEvent(string sdkName, string placement) =>
        SendAdShownEvent(AdType.Interstitial, sdkName, placement);

    public void SendInterstitialClickedEvent(string sdkName, string placement) =>
        SendAdClickedEvent(AdType.Interstitial, sdkName, placement);

    public void SendInterstitialFailedShowEvent(string sdkName, string placement, AdError adError) =>
        SendAdFailedShowEvent(AdType.Interstitial, sdkName, placement, adError);

    public void SendRewardedVideoShownEvent(string sdkName, string placement) =>
        SendAdShownEvent(AdType.RewardedVideo, sdkName, placement);

    public void SendRewardedVideoRewardReceivedEvent(string sdkName, string placement) =>
        SendAdRewardReceivedEvent(AdType.RewardedVideo, sdkName, placement);

    public void SendRewardedVideoClickedEvent(string sdkName, string placement) =>
        SendAdClickedEvent(AdType.RewardedVideo, sdkName, placement);

    public void SendRewardedVideoFailedShowEvent(string sdkName, string placement, AdError adError) =>
        SendAdFailedShowEvent(AdType.RewardedVideo, sdkName, placement, adError);

    public void SendBannerRevenuePaidEvent(
        double revenue,
        string networkName,
        string adUnitId,
        string adFormat,
        string sdkName,
        Parameters? extraParameters = null
    ) => SendAdImpressionEvent(revenue, networkName, adUnitId, adFormat, sdkName, extraParameters);

    public void SendInterstitialRevenuePaidEvent(
        double revenue,
        string networkName,
        string adUnitId,
        string adFormat,
        string sdkName,
        Parameters? extraParameters = null
    ) => SendAdImpressionEvent(revenue, networkName, adUnitId, adFormat, sdkName, extraParameters);

    public void SendRewardedVideoRevenuePaidEvent(
        double revenue,
        string networkName,
        string adUnitId,
        string adFormat,
        string sdkName,
        Parameters? extraParameters = null
    ) => SendAdImpressionEvent(revenue, networkName, adUnitId, adFormat, sdkName, extraParameters);
}
