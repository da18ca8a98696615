namespace Duskline.Framework;

/// <summary>Takes away what speaks of adverts that are switched off. Nothing here ever brings it back.</summary>
public sealed class KVR_AdsObjectHider : Component
{
    public List<SceneObject> hideInters = [];

    /// <summary>Only goes when rewarded videos and adverts in general are both off.</summary>
    public List<SceneObject> hideRv = [];
    public List<SceneObject> hideBanner = [];
    public List<SceneObject> hideMrec = [];

    Routine? waiting;

    protected override void OnEnable() => UpdateVisibility();

    protected override void OnDisable() => waiting?.Stop();

    /// <summary>At once, or as soon as it is known which adverts there are.</summary>
    public void UpdateVisibility()
    {
        waiting?.Stop();
        waiting = Here.When(
            this,
            () => KVR_Ads.Instance.OrNull() is { IsInitializationCompleted: true } ads ? ads.Config : null,
            CheckAndHideObject
        );
    }

    void CheckAndHideObject(KVR_AdsConfig config)
    {
        if (!config.intersEnabled || !config.adsEnabled)
            hideInters.SetActive(false);
        if (!config.rvEnabled && !config.adsEnabled)
            hideRv.SetActive(false);
        if (!config.bannerEnabled || !config.adsEnabled)
            hideBanner.SetActive(false);
        if (!config.mrecEnabled || !config.adsEnabled)
            hideMrec.SetActive(false);
    }
}
