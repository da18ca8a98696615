namespace Duskline.Framework;

/// <summary>Stands for a consent platform that this game doesn't ship: no adverts come of it.</summary>
public sealed class KVR_ConsentPlatformProvider : KVR_ConsentProviderBase
{
    const string NotEnabled = "The consent platform's ads SDK is not enabled.";

    public override string LogCategory => "DataUsage_Platform";
    public override bool CanRequestAds => false;
    public override bool IsConsentRequired => false;

    public override Task<bool> InitializeAsync(CancellationToken token)
    {
        Log("Starting the consent platform's flow.");
        LogError(NotEnabled);
        return Task.FromResult(false);
    }

    public override void ShowPrivacyOptions() => LogWarning(NotEnabled);
}
