namespace Duskline.Framework;

/// <summary>
/// Leaves the question to the ad network: waits until that has started, and has it show its form to whoever must
/// be asked and hasn't agreed.
/// </summary>
public sealed class KVR_MediationConsentProvider : KVR_ConsentProviderBase
{
    /// <summary>Set once the network has told how things stand; later starts only read that.</summary>
    const string CompletedKey = "KVR_DataUsage_MediationCompleted";
    const string NotInstalled = "the ad network is not installed";

    const string UsualType = "Duskline.Framework.AdMediation";

    /// <summary>Tests bring their own, or none.</summary>
    internal static string MediationType = UsualType;

    readonly IAdMediation? mediation = Types.Find(MediationType) is { } type
        ? Types.Make(type) as IAdMediation
        : null;

    int _isPrivacyOptionsInProgress;
    bool _isConsentRequired;
    bool? _lastKnownUserConsent;

    [OnReset]
    static void Forget() => MediationType = UsualType;

    public override string LogCategory => "DataUsage_Mediation";
    public override bool IsConsentRequired => _isConsentRequired;
    public override bool CanRequestAds =>
        !_isConsentRequired || (_lastKnownUserConsent ?? mediation is { HasUserConsent: true });

    public override async Task<bool> InitializeAsync(CancellationToken token)
    {
        Log("Waiting until the adverts have started the ad network.");
        if (PlayerPrefsKVR.HasKey(CompletedKey))
        {
            if (TryResolveCurrentSdkState("cached run state", isFirstRun: false))
                await EnsureCmpForGdprWithoutConsentAsync("cached run state", token);
            else
                LogWarning("The ad network's state cannot be read. Going on without it.");
            return true;
        }
        if (!await EnsureSdkInitializedAsync(token))
            return false;
        TryResolveCurrentSdkState("first run", isFirstRun: true);
        await EnsureCmpForGdprWithoutConsentAsync("first run", token);
        return true;
    }

    bool TryResolveCurrentSdkState(string source, bool isFirstRun)
    {
        if (mediation is not { IsStarted: true })
            return false;
        ApplyResolvedSdkState(mediation.HasUserConsent, mediation.IsGdprRegion, isFirstRun, source);
        return true;
    }

    void ApplyResolvedSdkState(bool hasConsent, bool isGdprRegion, bool isFirstRun, string source)
    {
        (_isConsentRequired, _lastKnownUserConsent) = (isGdprRegion, hasConsent);
        if (isFirstRun)
        {
            PlayerPrefsKVR.SetInt(CompletedKey, 1);
            PlayerPrefsKVR.Save();
        }
        Log($"{source}: consent {hasConsent}, must be asked {isGdprRegion}, adverts {CanRequestAds}");
    }

    /// <summary>False when it doesn't start in time.</summary>
    async Task<bool> EnsureSdkInitializedAsync(CancellationToken token)
    {
        if (mediation is null)
        {
            LogError($"Nobody can be asked: {NotInstalled}.");
            return false;
        }
        if (mediation.IsStarted)
            return true;
        bool isStarted = false;
        mediation.Started += Start;
        OnConsentUiDisplayed.Raise();
        try
        {
            if (await WaitFor(() => isStarted || mediation.IsStarted, null, token))
                return true;
            LogError("The ad network has not started. Let the adverts start before the question.");
            return false;
        }
        finally
        {
            mediation.Started -= Start;
            OnConsentUiClosed.Raise();
        }

        void Start(bool hasConsent, bool isGdprRegion) => isStarted = true;
    }

    async Task EnsureCmpForGdprWithoutConsentAsync(string source, CancellationToken token)
    {
        if (!_isConsentRequired || CanRequestAds)
            return;
        LogWarning($"{source}: he must be asked and has not agreed. The form opens.");
        OnConsentUiDisplayed.Raise();
        try
        {
            await ShowCmpForExistingUserAsync(token);
        }
        finally
        {
            OnConsentUiClosed.Raise();
        }
        if (!TryResolveCurrentSdkState(source + " refresh", isFirstRun: false))
            _lastKnownUserConsent = mediation is { HasUserConsent: true };
    }

    /// <summary>However long he reads: the time only counts while there is nothing to be read.</summary>
    async Task<bool> ShowCmpForExistingUserAsync(CancellationToken token)
    {
        if (mediation is null)
            return false;
        bool? result = null;
        mediation.ShowForm(error => result = InterpretCmpCompletion(error));
        if (
            await WaitFor(
                () => result is not null,
                static () => KVR_DataUsage.Instance.OrNull() is { IsConsentUiDisplayed: true },
                token
            )
        )
            return result!.Value;
        LogWarning($"The form did not come within {TimeoutSeconds} s. What is known so far counts.");
        return false;
    }

    bool InterpretCmpCompletion(string? error)
    {
        bool isNotRequired = string.Equals(error, "FormNotRequired", StringComparison.OrdinalIgnoreCase);
        _isConsentRequired = !isNotRequired;
        _lastKnownUserConsent = isNotRequired || mediation is { HasUserConsent: true };
        if (error is not null)
            LogWarning($"The form ended with {error}.");
        return error is null || isNotRequired;
    }

    public override void ShowPrivacyOptions() =>
        ShowPrivacyOptions(
            (success, error) =>
            {
                if (!success)
                    LogWarning($"Privacy options did not complete successfully: {error}");
            }
        );

    internal void ShowPrivacyOptions(Action<bool, string?> onComplete)
    {
        if (mediation is null)
            onComplete.Raise(false, NotInstalled);
        else if (Interlocked.CompareExchange(ref _isPrivacyOptionsInProgress, 1, 0) == 1)
        {
            LogWarning("Privacy options request ignored because another request is already in progress.");
            onComplete.Raise(false, "privacy options already in progress");
        }
        else
            _ = ShowOptionsNow(onComplete);
    }

    async Task ShowOptionsNow(Action<bool, string?> onComplete)
    {
        OnConsentUiDisplayed.Raise();
        try
        {
            if (!await EnsureSdkInitializedAsync(CancellationToken.None))
            {
                onComplete.Raise(false, "the ad network did not start");
                return;
            }
            bool isShown = await ShowCmpForExistingUserAsync(CancellationToken.None);
            if (!isShown)
                LogWarning(
                    "Privacy options did not complete (timeout/unavailable). Keeping gameplay unblocked with current consent state."
                );
            onComplete.Raise(isShown, isShown ? null : "CMP failed/unavailable");
        }
        catch (Exception e)
        {
            LogError($"The privacy options cannot be shown: {e.Message}");
            onComplete.Raise(false, e.Message);
        }
        finally
        {
            Interlocked.Exchange(ref _isPrivacyOptionsInProgress, 0);
            OnConsentUiClosed.Raise();
        }
    }
}
