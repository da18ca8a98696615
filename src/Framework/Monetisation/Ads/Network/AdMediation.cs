namespace Duskline.Framework;

/// <summary>What the consent gate sees of <see cref="MediationAdsProvider"/>. Its form is the game's own window.</summary>
sealed class AdMediation : IAdMediation
{
    public bool IsStarted => MediationAdsProvider.IsStarted;

    public bool HasUserConsent => KVR_DataUsage.MayIdentify;

    public bool IsGdprRegion => IsAskedFor;

    /// <summary>Everybody is asked, unless it is known that he needn't be.</summary>
    internal static bool IsAskedFor =>
        KVR_AdsConfig.Instance?.mediationDebugGeography switch
        {
            KVR_AdsConfig.MediationDebugGeography.EEA => true,
            KVR_AdsConfig.MediationDebugGeography.NotEEA => false,
            _ => KVR_DataUsage.CurrentRegion != Region.Safe || KVR_DataUsage.GeoLocationFetchingFailed,
        };

    public event Action<bool, bool>? Started
    {
        add => MediationAdsProvider.OnMediationSdkInitialized += value;
        remove => MediationAdsProvider.OnMediationSdkInitialized -= value;
    }

    /// <summary>Its button stores the answer: only a stored Yes counts.</summary>
    public void ShowForm(Action<string?> whenClosed)
    {
        if (KVR_DataUsage.Instance.OrNull() is { } gate)
            gate.ShowDefaultUI(() => whenClosed(null));
        else
            whenClosed("FormUnavailable");
    }
}
