namespace Duskline.Framework;

/// <summary>Banners and medium rectangles, which stand beside the game.</summary>
public sealed partial class KVR_Ads
{
    bool canShowBanner,
        canShowMrec;
    KVR_Timer bannerTimer = new(),
        mrecTimer = new();
    KVR_SettingsUI? settingsPanel;
    bool waitsForPanel;

    void StartDelay(KVR_Timer timer, int firstSession, int later, Action<bool> open)
    {
        int delay = isFirstSession ? firstSession : later;
        open(delay <= 0);
        if (delay > 0)
            timer.StartTimer(delay, () => open(true));
    }

    public void ShowBanner(string? adTag)
    {
        if (!Rules.bannerEnabled || !Rules.adsEnabled || !IsReady() || !canShowBanner)
            return;
        Hub?.SendBannerShownEvent(ProviderName, NormalizeAdTag(adTag));
        Ad_provider?.ShowBanner(adTag);
    }

    public void HideBanner(string? adTag = null)
    {
        if (Rules.bannerEnabled && Rules.adsEnabled && IsReady())
            Ad_provider?.HideBanner();
    }

    public void ShowMRec(string? adTag)
    {
        if (!Rules.mrecEnabled || !Rules.adsEnabled || !IsReady() || !canShowMrec)
            return;
        Hub?.SendCustomEvent(
            "mrec_shown",
            new Dictionary<string, object?> { ["provider"] = ProviderName, ["adTag"] = adTag ?? "default" }
        );
        Ad_provider?.ShowMRec(adTag);
    }

    public void HideMRec(string? adTag = null)
    {
        if (Rules.mrecEnabled && Rules.adsEnabled && IsReady())
            Ad_provider?.HideMRec();
    }

    // The settings panel has room for a medium rectangle.

    void FollowSettingsPanel()
    {
        if (waitsForPanel || settingsPanel.Alive())
            return;
        waitsForPanel = true;
        Run(WaitForPanel());
    }

    IEnumerator<Wait> WaitForPanel()
    {
        yield return Wait.Until(() => ShownPanel is not null);
        waitsForPanel = false;
        settingsPanel = ShownPanel;
        settingsPanel!.OnSettingsOpened += HandleSettingsOpened;
        settingsPanel.OnSettingsClosed += HandleSettingsClosed;
    }

    [LiveOrNull]
    static KVR_SettingsUI? ShownPanel => Here.Screens?.settingsManager.settingsUI.OrNull();

    void LeaveSettingsPanel()
    {
        if (!settingsPanel.Alive())
            return;
        settingsPanel.OnSettingsOpened -= HandleSettingsOpened;
        settingsPanel.OnSettingsClosed -= HandleSettingsClosed;
    }

    void HandleSettingsOpened()
    {
        bool shown = Rules is { mrecEnabled: true, SettingsMrec: true, adsEnabled: true };
        MakeRoom(shown);
        if (shown)
            ShowMRec(SettingsTag);
        else
            HideMRec();
    }

    void HandleSettingsClosed()
    {
        HideMRec();
        MakeRoom(false);
    }

    void MakeRoom(bool shown) =>
        settingsPanel.OrNull()?.MrectTransform.OrNull()?.Object.SetActive(shown);
}
