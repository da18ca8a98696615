namespace Duskline.Framework;

/// <summary>
/// Leaves the question to a second ad network. Where that isn't in the game there are no adverts, and nobody is
/// asked.
/// </summary>
public sealed partial class KVR_SecondAdSdkConsentProvider : KVR_ConsentProviderBase
{
    public enum ConsentStatus
    {
        Unknown,
        Required,
        NotRequired,
        Obtained,
    }

    /// <summary>The network's consent manager, as whoever adds one must call it.</summary>
    const string UsualType = "Duskline.SecondAdSdk.ConsentManager";

    /// <summary>Tests bring their own.</summary>
    internal static string ManagerType = UsualType;

    bool _canRequestAds;

    [OnReset]
    static void Forget() => ManagerType = UsualType;

    public override string LogCategory => "DataUsage_SecondAdSdk";
    public override bool CanRequestAds => _canRequestAds;
    public override bool IsConsentRequired =>
        GetConsentManagerInstance() is { } manager
        && GetConsentStatus(manager) is ConsentStatus.Required or ConsentStatus.Obtained;

    static ISecondAdSdkConsentManager? GetConsentManagerInstance() =>
        Types.Find(ManagerType)?.GetProperty("Instance")?.GetValue(null) as ISecondAdSdkConsentManager;

    static ConsentStatus GetConsentStatus(ISecondAdSdkConsentManager manager) =>
        (ConsentStatus)manager.Status;

    public override async Task<bool> InitializeAsync(CancellationToken token)
    {
        Log("The second ad network asks.");
        var key = Config?.secondAdSdkAppKey ?? "";
        if (key == "")
            LogError("Its application key is missing in the consent settings.");
        else if (GetConsentManagerInstance() is not { } manager)
            LogError("The second ad network is not in this game.");
        else
            _canRequestAds = await new ConsentFlowRunner(manager, this).RunAsync(
                key,
                Config!.secondAdSdkIsUnderAgeToConsent,
                token
            );
        Log($"The second ad network has asked. Adverts: {_canRequestAds}");
        return _canRequestAds;
    }

    public override void ShowPrivacyOptions()
    {
        if (GetConsentManagerInstance() is { } manager)
            new PrivacyOptionsRunner(manager, this).Show();
        else
            LogWarning("The second ad network is not in this game: it has no options to show.");
    }
}
