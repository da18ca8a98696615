namespace Duskline.Framework;

/// <summary>
/// The game's own window, for settings that name a form of an advert service that isn't in the game.
/// </summary>
public sealed class KVR_PopupConsentProvider(KVR_DataUsage gate) : KVR_ConsentProviderBase
{
    public override string LogCategory => "DataUsage_Popup";
    public override bool CanRequestAds => true;
    public override bool IsConsentRequired => KVR_DataUsage.GetUserConsent() == UserResponse.Unknown;

    public override async Task<bool> InitializeAsync(CancellationToken token)
    {
        if (!IsConsentRequired)
            return true;
        var closed = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        using var registration = token.Register(() => closed.TrySetCanceled(token));
        OnConsentUiDisplayed?.Invoke();
        gate.ShowDefaultUI(() => closed.TrySetResult());
        await closed.Task;
        OnConsentUiClosed?.Invoke();
        return true;
    }

    public override void ShowPrivacyOptions() => KVR_DataUsage.ShowConfirmedUI();
}
