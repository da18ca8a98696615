namespace Duskline.Framework;

/// <summary>Banners and medium rectangles.</summary>
public sealed partial class MediationAdsProvider
{
    readonly AdStand banners = new(AdFormat.Banner),
        rectangles = new(AdFormat.Mrec);

    public MediationAdsProvider()
    {
        banners.Clicked += tag => BannerClickedEvent.Raise(tag);
        banners.Shown += (clip, tag) =>
            Report(clip, tag, banners.Loader, "BANNER", BannerRevenuePaidEventEvent);
        rectangles.Clicked += tag => MrecClickedEvent.Raise(tag);
        rectangles.Shown += (clip, tag) =>
            Report(clip, tag, rectangles.Loader, "MREC", MrecRevenuePaidEventEvent);
    }

    public void ShowBanner(string? adTag) => banners.Show(adTag);

    public void HideBanner() => banners.Hide();

    public void ShowMRec(string? adTag) => rectangles.Show(adTag);

    public void HideMRec() => rectangles.Hide();
}
