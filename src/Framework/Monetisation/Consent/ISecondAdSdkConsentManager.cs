namespace Duskline.Framework;

/// <summary>
/// What a second ad network's own question to the player looks like from here. The game ships none; whoever adds
/// one names its class in <see cref="KVR_SecondAdSdkConsentProvider"/> and gives that a static 'Instance'.
/// </summary>
public interface ISecondAdSdkConsentManager
{
    /// <summary>One of <see cref="KVR_SecondAdSdkConsentProvider.ConsentStatus"/>.</summary>
    int Status { get; }

    event Action? InfoUpdateSucceeded;

    /// <summary>With the cause.</summary>
    event Action<string>? InfoUpdateFailed;

    /// <summary>With what shows the form, or null.</summary>
    event Action<Action?>? FormLoadSucceeded;

    /// <summary>With the cause.</summary>
    event Action<string>? FormLoadFailed;

    /// <summary>With an error, or null.</summary>
    event Action<string?>? FormDismissed;

    void RequestInfoUpdate(string appKey, bool isUnderAgeToConsent);

    void LoadAndShowFormIfRequired();

    /// <summary>Answered by <see cref="FormLoadSucceeded"/> or <see cref="FormLoadFailed"/>.</summary>
    void LoadForm();
}
