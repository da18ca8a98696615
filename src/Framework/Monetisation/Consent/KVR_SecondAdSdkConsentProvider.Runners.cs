namespace Duskline.Framework;

/// <summary>Each follows one question to its end, and listens to nobody afterwards.</summary>
public sealed partial class KVR_SecondAdSdkConsentProvider
{
    /// <summary>At the start: first what is known of the player, then the form if he must be asked.</summary>
    sealed class ConsentFlowRunner(
        ISecondAdSdkConsentManager manager,
        KVR_SecondAdSdkConsentProvider provider
    )
    {
        bool? outcome;

        /// <summary>He may be reading: that takes as long as it takes.</summary>
        bool isFormUp;

        /// <summary>False as well when nothing is heard in time.</summary>
        public async Task<bool> RunAsync(string appKey, bool isUnderAgeToConsent, CancellationToken token)
        {
            Subscribe();
            try
            {
                manager.RequestInfoUpdate(appKey, isUnderAgeToConsent);
                if (!await WaitFor(() => outcome is not null, () => isFormUp, token))
                    provider.LogError($"No answer within {TimeoutSeconds} s. Adverts stay off.");
            }
            catch (Exception e)
            {
                provider.LogError($"The question failed: {e.Message}");
            }
            finally
            {
                Unsubscribe();
                if (isFormUp)
                    provider.OnConsentUiClosed.Raise();
            }
            return outcome == true;
        }

        void Subscribe()
        {
            manager.InfoUpdateSucceeded += InfoUpdateSucceeded;
            manager.InfoUpdateFailed += InfoUpdateFailed;
            manager.FormLoadFailed += FormLoadFailed;
            manager.FormDismissed += FormDismissed;
        }

        void Unsubscribe()
        {
            manager.InfoUpdateSucceeded -= InfoUpdateSucceeded;
            manager.InfoUpdateFailed -= InfoUpdateFailed;
            manager.FormLoadFailed -= FormLoadFailed;
            manager.FormDismissed -= FormDismissed;
        }

        /// <summary>The first outcome counts.</summary>
        void Complete(bool result) => outcome ??= result;

        bool MayShowAds => GetConsentStatus(manager) is ConsentStatus.NotRequired or ConsentStatus.Obtained;

        void InfoUpdateSucceeded()
        {
            provider.Log($"Consent info update succeeded. Status: {GetConsentStatus(manager)}");
            if (MayShowAds)
            {
                Complete(true);
                return;
            }
            try
            {
                isFormUp = true;
                provider.OnConsentUiDisplayed.Raise();
                manager.LoadAndShowFormIfRequired();
            }
            catch (Exception e)
            {
                provider.LogError($"The form cannot be shown: {e.Message}");
                Complete(false);
            }
        }

        void InfoUpdateFailed(string cause)
        {
            provider.LogError($"Consent info update failed. Cause: {cause}");
            Complete(false);
        }

        void FormLoadFailed(string cause)
        {
            provider.LogError($"Consent form load failed. Cause: {cause}");
            Complete(false);
        }

        void FormDismissed(string? error)
        {
            if (error is null)
                provider.Log("Consent form dismissed.");
            else
                provider.LogWarning($"Consent form dismissed with error: {error}");
            provider.Log($"Consent status after dismissal: {GetConsentStatus(manager)}");
            Complete(MayShowAds);
        }
    }

    /// <summary>From the settings: the same form again. What it changes counts from the next start on.</summary>
    sealed class PrivacyOptionsRunner(
        ISecondAdSdkConsentManager manager,
        KVR_SecondAdSdkConsentProvider provider
    )
    {
        public void Show()
        {
            manager.FormLoadSucceeded += FormLoadSucceeded;
            manager.FormLoadFailed += FormLoadFailed;
            manager.FormDismissed += FormDismissed;
            Try(manager.LoadForm);
        }

        void Unsubscribe()
        {
            manager.FormLoadSucceeded -= FormLoadSucceeded;
            manager.FormLoadFailed -= FormLoadFailed;
            manager.FormDismissed -= FormDismissed;
        }

        void Try(Action show)
        {
            try
            {
                show();
            }
            catch (Exception e)
            {
                provider.LogError($"Failed to show consent form: {e.Message}");
                Unsubscribe();
            }
        }

        void FormLoadSucceeded(Action? show)
        {
            if (show is not null)
                Try(show);
            else
            {
                provider.LogError("The consent form was loaded, but there is none.");
                Unsubscribe();
            }
        }

        void FormLoadFailed(string cause)
        {
            provider.LogError($"Consent form load failed. Cause: {cause}");
            Unsubscribe();
        }

        void FormDismissed(string? error)
        {
            provider.Log("Consent form dismissed (privacy options).");
            Unsubscribe();
        }
    }
}
